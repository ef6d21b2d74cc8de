import type { NewNote } from '../../../common/types/notes/note';
import { EarlyWords } from '../../editor/note/earlyWords';
import { useStore } from '../../store/useStore';
import { reportResult } from '../../ui/notify/notify';
import { openView } from '../views';

/** Shows the selected note, wherever the window is. */
export function showSelectedNote(): void {
  useStore.getState().setNoteTrashOpen(false); // The trash would stand in the place of the note.
  openView('notes');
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
