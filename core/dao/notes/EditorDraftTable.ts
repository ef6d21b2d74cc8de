import type { DatabaseManager } from '../DatabaseManager';
import { StoredTables } from '../StoredTables';
import { ensureDraftTable } from './draftTable';

export interface StoredDraft {
  readonly draft_key: string;
  readonly note_id: string;
  readonly revision: number;
  /** JSON text of the note's fields. */
  readonly payload: string;
}

/** The crash copies of open editors. A request that arrives late loses against a newer one. */
export class EditorDraftTable extends StoredTables {
  constructor(manager?: DatabaseManager) {
    super(manager);
    ensureDraftTable(this.getDB());
  }

  put(draft: StoredDraft): void {
    this.prepare(
      `INSERT INTO editor_drafts (draft_key, note_id, revision, payload, saved_at)
       VALUES (@draft_key, @note_id, @revision, @payload, @saved_at)
       ON CONFLICT (draft_key) DO UPDATE SET
         note_id = excluded.note_id, revision = excluded.revision,
         payload = excluded.payload, saved_at = excluded.saved_at
       WHERE excluded.revision > editor_drafts.revision`,
    ).run({ ...draft, saved_at: Date.now() });
  }

  /** Leaves a draft of a later revision. */
  delete({ draft_key, revision }: Pick<StoredDraft, 'draft_key' | 'revision'>): void {
    this.prepare('DELETE FROM editor_drafts WHERE draft_key = ? AND revision <= ?').run(draft_key, revision);
  }

  /** Oldest first. */
  readAll(): StoredDraft[] {
    return this.prepare<StoredDraft>(
      'SELECT draft_key, note_id, revision, payload FROM editor_drafts ORDER BY saved_at, rowid',
    ).all();
  }
}
