import type { PageNote } from '../../../common/types/notes/note';
import { getNoteByIdApi } from '../../api/notes';
import { EarlyWords, placeOf } from '../../editor/note/earlyWords';
import { makeNoteFor } from '../../editor/note/makeNoteFor';
import { toPageNote } from '../../store/main/notes/noteList';
import { useStore } from '../../store/useStore';
import { reportResult } from '../../ui/notify/notify';
import { findFocusTrap } from '../../utils/dom/findFocusTrap';
import { createNoteInWindow } from '../toolbar/jotNote';
import { openView } from '../views';

/** Shows the selected note, wherever the window is. */
export function showSelectedNote(): void {
  useStore.getState().setNoteTrashOpen(false); // The trash would stand in the place of the note.
  openView('notes');
}

/** For a key, which works in a dialog, too. That stays with all that stands in it, and the note gets a window of its own. */
export function startNote(): Promise<void> {
  return findFocusTrap() ? createNoteInWindow() : createAndShowNote();
}

/** The user types in it at once. */
export async function createAndShowNote(): Promise<void> {
  const words = new EarlyWords();
  const noteId = await makeNoteFor(words);
  if (noteId === undefined) return;
  showNote(noteId);
  words.belongTo(noteId);
}

export async function createAndShowWhiteboard(): Promise<void> {
  const { createNote } = useStore.getState();
  const answer = await createNote({ note_type: 'whiteboard', selectAfterCreate: false });
  reportResult(answer, '新建笔记');
  if (answer.success) showNote(answer.data.id);
}

/** For a note that another window has just made. Until this one has the keyboard, the user types for it there. */
export async function showNewNote(noteId: PageNote['id']): Promise<void> {
  const { holdNotes } = useStore.getState();
  const words = new EarlyWords();
  void words.follow(placeOf(noteId), { isSure: true });
  try {
    holdNotes([toPageNote(await getNoteByIdApi(noteId))]);
  } catch (error) {
    console.error('打开笔记失败:', error);
    words.giveUp(noteId);
    return;
  }
  showNote(noteId);
  words.belongTo(noteId);
}

function showNote(noteId: PageNote['id']): void {
  useStore.getState().setSelectedNoteId(noteId);
  showSelectedNote();
}
