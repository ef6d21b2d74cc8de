import type { NewNote, PageNote } from '../../../common/types/notes/note';
import { getNoteByIdApi } from '../../api/notes';
import { EarlyWords } from '../../editor/note/earlyWords';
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

export async function createAndShowNote(note?: NewNote): Promise<void> {
  const { createNote, setSelectedNoteId } = useStore.getState();
  const words = note ? undefined : new EarlyWords();
  const answer = await createNote({ ...note, selectAfterCreate: false });
  reportResult(answer, '新建笔记');
  if (!answer.success) {
    words?.giveUp();
    return;
  }
  setSelectedNoteId(answer.data.id);
  showSelectedNote();
  words?.belongTo(answer.data.id);
}

/** For a note that another window has just made. Until this one has the keyboard, the user types for it there. */
export async function showNewNote(noteId: PageNote['id']): Promise<void> {
  const { holdNotes, setSelectedNoteId } = useStore.getState();
  const words = new EarlyWords();
  void words.follow(noteId, { isSure: true });
  try {
    holdNotes([toPageNote(await getNoteByIdApi(noteId))]);
  } catch (error) {
    console.error('打开笔记失败:', error);
    words.giveUp(noteId);
    return;
  }
  setSelectedNoteId(noteId);
  showSelectedNote();
  words.belongTo(noteId);
}
