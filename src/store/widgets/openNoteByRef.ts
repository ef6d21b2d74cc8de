import { useStore } from '../useStore';

/** Shows the note that a widget names by its sync id or its id. Answers whether there is one. */
export function openNoteByRef(ref: string | number): boolean {
  const { notes, setCurrentView, setSelectedNoteId } = useStore.getState();
  const note = notes.find(({ id, sync_id }) => sync_id === String(ref) || String(id) === String(ref));
  if (!note) return false;
  setCurrentView('notes');
  setSelectedNoteId(note.id);
  return true;
}
