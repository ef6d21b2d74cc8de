import type { PageNote } from '../../common/types/notes/note';
import { useStore } from './useStore';

/** Selects a note that the page holds, and turns to the notes. */
export function showNoteInList(id: PageNote['id']): void {
  const { setCurrentView, setNoteTrashOpen, setSelectedNoteId } = useStore.getState();
  setCurrentView('notes');
  setNoteTrashOpen(false); // It would stand in the place of the note.
  setSelectedNoteId(id);
}
