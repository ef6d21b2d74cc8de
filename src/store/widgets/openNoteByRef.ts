import type { PageNote } from '../../../common/types/notes/note';
import { requireBridge } from '../../api/bridge';
import { readAllNotes } from '../main/notes/AllNotes';
import { showNoteInList } from '../showNoteInList';
import { useStore } from '../useStore';

/** Shows the note that a widget names by its sync id or its id. Answers whether there is one. */
export function openNoteByRef(ref: string | number): boolean {
  const note = findNote(useStore.getState().notes, ref);
  if (!note) return false;
  showNoteInList(note.id);
  return true;
}

/** The same from any window, and for a note that its list doesn't hold. */
export async function openNoteInMain(ref: string | number): Promise<boolean> {
  const note = findNote(useStore.getState().notes, ref) ?? findNote(await readAllNotes(), ref);
  if (!note) return false;
  return (await requireBridge().widgets.openInMain({ view: 'notes', noteId: note.id })).success;
}

function findNote(notes: readonly PageNote[], ref: string | number): PageNote | undefined {
  return notes.find(({ id, sync_id }) => sync_id === String(ref) || String(id) === String(ref));
}
