import type { NewNote } from '../../../common/types/notes/note';
import { useStore } from '../../store/useStore';
import { reportResult } from '../../ui/notify/notify';
import { openView } from '../views';

/** Shows the selected note, wherever the window is. */
export function showSelectedNote(): void {
  useStore.getState().setNoteTrashOpen(false); // The trash would stand in the place of the note.
  openView('notes');
}

export async function createAndShowNote(note?: NewNote): Promise<void> {
  const answer = await useStore.getState().createNote(note);
  if (reportResult(answer, '新建笔记')) showSelectedNote();
}
