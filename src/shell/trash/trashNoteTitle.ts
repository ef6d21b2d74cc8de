/*
 * Gives a trashed note a one-line name for messages, with a placeholder chosen by note type when
 * the title leaves no text.
 */
import { inOneLine } from '../../../common/cutText';
import type { PageNote } from '../../../common/types/notes/note';

/** What messages call a note in the trash. */
export function trashNoteTitle(note: Pick<PageNote, 'title' | 'note_type'>): string {
  return inOneLine(note.title ?? '') || untitledName(note);
}

export function untitledName({ note_type }: Pick<PageNote, 'note_type'>): string {
  return note_type === 'whiteboard' ? '未命名画布' : '未命名笔记';
}
