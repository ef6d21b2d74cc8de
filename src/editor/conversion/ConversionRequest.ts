import { isRecord } from '../../../common/isRecord';
import type { NoteType } from '../../../common/types/notes/note';
import { getNoteByIdApi } from '../../api/notes';
import { toPageNote } from '../../store/main/notes/noteList';
import { useStore } from '../../store/useStore';
import type { NoteEditing } from '../note/NoteEditing';

const OVERTAKEN = '转换期间笔记内容或选择已变化，已取消旧转换结果，请重新发起转换';
const EDITED = '转换期间笔记已修改，已保留新内容，请重新发起转换';

type Snapshot = ReturnType<NoteEditing['readChanges']>;

/** One attempt to give a note the other type. It writes once, and never over newer work. */
export class ConversionRequest {
  private snapshot?: Snapshot;

  constructor(
    readonly editing: NoteEditing,
    readonly noteId: number,
    private readonly target: NoteType,
    /** Ends when another conversion starts or the editor closes. */
    readonly signal: AbortSignal,
  ) {}

  /** What is converted. The note has to be saved first. */
  takeSnapshot(): Snapshot {
    this.snapshot = this.guard();
    return this.snapshot;
  }

  /** Past the save queue: nothing may come between the last look and the write. */
  async write(content: string, wordFailure: (error: string) => string): Promise<void> {
    const { editing, noteId, target } = this;
    this.guard();
    const answer = await editing.notes.updateNote(noteId, { content, note_type: target });
    if (!isRecord(answer) || !answer.success) {
      throw new Error(wordFailure(isRecord(answer) ? String(answer.error ?? '') : ''));
    }
    if (!this.isCurrent()) return;

    editing.takeConverted(target, target === 'markdown' ? content : '');
    // The stored type chooses the editor, and a list that shows what a search has found may lack the note.
    if (!editing.notes.findNote(noteId))
      useStore.getState().holdNotes([toPageNote(await getNoteByIdApi(noteId))]);
  }

  /** Answers the working copy, if it may still be converted. */
  guard(): Snapshot {
    if (!this.isCurrent()) throw new Error(OVERTAKEN);
    const now = this.editing.readChanges();
    // Another window may have converted it while the question was open.
    if (now.note_type === this.target) throw new Error(OVERTAKEN);
    if (this.snapshot && JSON.stringify(now) !== JSON.stringify(this.snapshot)) throw new Error(EDITED);
    return now;
  }

  private isCurrent(): boolean {
    return !this.signal.aborted && this.editing.store.getState().noteId === this.noteId;
  }
}
