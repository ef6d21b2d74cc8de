import type { NewNote } from '../../../common/types/notes/note';
import { catchEarlyWords } from '../../editor/note/earlyWords';
import { useStore } from '../../store/useStore';
import { reportResult } from '../../ui/notify/notify';
import { rememberFocus } from '../../utils/dom/rememberFocus';
import { openView } from '../views';

/** Shows the selected note, wherever the window is. */
export function showSelectedNote(): void {
  useStore.getState().setNoteTrashOpen(false); // The trash would stand in the place of the note.
  openView('notes');
}

export async function createAndShowNote(note?: NewNote): Promise<void> {
  const { createNote, editorMode } = useStore.getState();
  const giveFocusBack = rememberFocus();
  // The source's text area comes at once.
  if (!note && editorMode !== 'markdown') catchEarlyWords();
  const answer = await createNote(note);
  if (reportResult(answer, '新建笔记')) showSelectedNote();
  else giveFocusBack();
}
