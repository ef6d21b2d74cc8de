import type { Database } from 'better-sqlite3';
import type { NoteRecord } from '../../../common/types/notes/note';
import type { ClipKind } from '../../../common/types/plugins/clip';
import { prepareOnce } from '../prepareOnce';

/** The number may come as text. */
export type NoteId = number | string;

export function findNote(db: Database, id: NoteId): NoteRecord | null {
  return prepareOnce<NoteRecord>(db, 'SELECT * FROM notes WHERE id = ?').get(id) ?? null;
}

export function findLiveNote(db: Database, id: NoteId): NoteRecord | null {
  return prepareOnce<NoteRecord>(db, 'SELECT * FROM notes WHERE id = ? AND is_deleted = 0').get(id) ?? null;
}

export function findNoteBySyncId(db: Database, syncId: string): NoteRecord | null {
  return prepareOnce<NoteRecord>(db, 'SELECT * FROM notes WHERE sync_id = ?').get(syncId) ?? null;
}

export function findLiveNoteBySyncId(db: Database, syncId: string): NoteRecord | null {
  const note = findNoteBySyncId(db, syncId);
  return note?.is_deleted === 0 ? note : null;
}

export function isInAnyText(db: Database, words: string): boolean {
  return prepareOnce(db, 'SELECT 1 FROM notes WHERE instr(content, ?) LIMIT 1').get(words) !== undefined;
}

export type ClippedNote = Pick<NoteRecord, 'id' | 'sync_id' | 'title'>;

/** A selection is not its page, and doesn't count. One `meta` that is no JSON would fail the whole statement. */
export function findLiveNoteByClipKey(db: Database, urlKey: string, kind?: ClipKind): ClippedNote | null {
  const other: ClipKind = kind === 'article' ? 'bookmark' : 'selection';
  const sql = `SELECT id, sync_id, title FROM notes
    WHERE is_deleted = 0 AND iif(
      json_valid(meta),
      json_extract(meta, '$.source.urlKey') = ? AND
        ifnull(json_extract(meta, '$.source.kind'), '') NOT IN ('selection', ?),
      FALSE)
    ORDER BY updated_at DESC, id DESC LIMIT 1`;
  return prepareOnce<ClippedNote>(db, sql).get(urlKey, other) ?? null;
}

const ENOUGH_TEXT = 1_000_000;

/** In the order of the ids, until the texts are long enough for one answer. Null stands for a note that is gone. */
export function findSomeLiveNotes(db: Database, ids: readonly NoteId[]): (NoteRecord | null)[] {
  const found: (NoteRecord | null)[] = [];
  let length = 0;
  for (const id of ids) {
    if (length > ENOUGH_TEXT) break;
    const note = findLiveNote(db, id);
    length += note?.content.length ?? 0;
    found.push(note);
  }
  return found;
}
