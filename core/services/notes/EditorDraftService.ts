import { errorMessage } from '../../../common/errorMessage';
import type { EditorDraft } from '../../../common/types/notes/note';
import type { Done } from '../../../common/types/result';
import { getInstance } from '../../dao/DatabaseManager';
import { NoteDAO } from '../../dao/NoteDAO';
import { EditorDraftTable, type StoredDraft } from '../../dao/notes/EditorDraftTable';
import type { UnsentWordsFile } from '../unsentWords/UnsentWordsFile';
import { areFields, type DraftFields, isSaved, readDraftFields, toRecoveredNote } from './draftCopy';

/**
 * Keeps what stands in an editor until the regular save has gone through. What a crash leaves behind becomes a note of
 * its own at the next start.
 */
export class EditorDraftService {
  private readonly drafts: EditorDraftTable;
  private readonly notes: NoteDAO;
  /** The latest revision that was put aside, by the draft's key. */
  private readonly revisionsAside = new Map<string, number>();

  constructor(
    private readonly manager = getInstance(),
    /** Has the drafts while another program holds the database, which can take long. */
    private readonly aside?: UnsentWordsFile,
  ) {
    this.drafts = new EditorDraftTable(manager);
    this.notes = new NoteDAO(manager);
  }

  stage(draft: EditorDraft): Done | Promise<Done> {
    if (!isValid(draft)) throw new Error('草稿数据无效');
    const { key, noteId, revision, updates } = draft;
    const { content } = updates;
    const isScene = typeof content === 'object' && content !== null;
    const stored = {
      draft_key: key,
      note_id: String(noteId),
      revision,
      payload: JSON.stringify(isScene ? { ...updates, content: JSON.stringify(content) } : updates),
    };
    if (this.aside && this.manager.isHeld()) return this.putAside(stored, this.aside);
    this.drafts.put(stored);
    return { success: true };
  }

  /** Leaves a draft of a later revision: it was staged while the save was running. */
  clear({ key, revision }: Pick<EditorDraft, 'key' | 'revision'>): Done {
    this.drafts.delete({ draft_key: key, revision });
    if (revision >= (this.revisionsAside.get(key) ?? Number.POSITIVE_INFINITY)) {
      this.revisionsAside.delete(key);
      this.emptyAside(key, revision);
    }
    return { success: true };
  }

  /** Answers how many notes it made. A draft that can't be recovered stays for a later start and never stops this one. */
  recover(): number {
    this.takeBack();
    return this.readDrafts().filter((draft) => this.recoverDraft(draft)).length;
  }

  private async putAside(draft: StoredDraft, aside: UnsentWordsFile): Promise<Done> {
    const { draft_key: key, revision } = draft;
    this.revisionsAside.set(key, revision);
    await aside.keep({ key, text: JSON.stringify(draft), at: revision });
    return { success: true };
  }

  private emptyAside(key: string, revision: number): void {
    this.aside
      ?.keep({ key, text: '', at: revision })
      .catch((error) => console.warn('草稿副本清理失败:', errorMessage(error)));
  }

  /** What an earlier run has put aside. */
  private takeBack(): void {
    for (const { key, text, at } of this.aside?.getFormer() ?? []) {
      if (text === '') continue;
      try {
        this.drafts.put(JSON.parse(text));
        this.emptyAside(key, at);
      } catch (error) {
        console.error('草稿副本无法取回，保留到下次启动:', errorMessage(error));
      }
    }
  }

  private readDrafts(): readonly StoredDraft[] {
    try {
      return this.drafts.readAll();
    } catch (error) {
      console.error('读取草稿失败，不阻止应用启动:', errorMessage(error));
      return [];
    }
  }

  private recoverDraft(draft: StoredDraft): boolean {
    const fields = orKeep(draft, '保留无法解析的草稿供恢复，不阻止应用启动:', () =>
      readDraftFields(draft.payload),
    );
    if (!fields) return false;
    const copyUnsaved = this.manager.transaction(() => this.copyUnsaved(draft, fields));
    return orKeep(draft, '草稿恢复失败，保留到下次启动:', copyUnsaved) ?? false;
  }

  private copyUnsaved(draft: StoredDraft, fields: DraftFields): boolean {
    const note = this.notes.findByIdIncludeDeleted(Number(draft.note_id));
    const isUnsaved = !note || !isSaved(fields, note);
    if (isUnsaved) this.notes.create(toRecoveredNote(fields, note));
    this.drafts.delete(draft);
    return isUnsaved;
  }
}

function isValid({ key, noteId, revision, updates }: EditorDraft): boolean {
  const isNamed = typeof key === 'string' && key !== '' && Boolean(noteId);
  return isNamed && Number.isSafeInteger(revision) && areFields(updates);
}

/** Null when the work failed. The draft then stays in its place. */
function orKeep<Result>(draft: StoredDraft, message: string, work: () => Result): Result | null {
  try {
    return work();
  } catch (error) {
    console.error(message, draft.draft_key, errorMessage(error));
    return null;
  }
}
