import type { NoteRecord } from '../../../common/types/notes/note';
import { findBridge } from '../../api/bridge';
import { followUser } from '../../store/followUser';
import { readAllNotes } from '../../store/main/notes/AllNotes';
import { showNoteInList } from '../../store/showNoteInList';
import { useStore } from '../../store/useStore';
import { afterDialogs } from '../../ui/notify/closeOrAsk';

type NamedNote = Pick<NoteRecord, 'id' | 'sync_id'>;

/** Shows the note that a link names by its `sync_id` or `id`. Answers whether there is one. */
export async function openNote(reference: string): Promise<boolean> {
  const hasGoneOn = followUser();
  const isNamed = ({ id, sync_id }: NamedNote) => sync_id === reference || String(id) === reference;
  const id = useStore.getState().notes.find(isNamed)?.id ?? (await fetchNote(isNamed));
  if (id === undefined) return false;

  const createNoteWindow = findBridge()?.createNoteWindow;
  if (isNoteWindow() && createNoteWindow) {
    await createNoteWindow(id);
    return true;
  }
  if (!hasGoneOn()) afterDialogs(() => showNoteInList(id));
  return true;
}

export function isNoteWindow(): boolean {
  return new URLSearchParams(location.search).get('type') === 'note';
}

/** The page may hold only the notes that a search has found, and a note window holds none but its own. */
async function fetchNote(isNamed: (note: NamedNote) => boolean): Promise<NoteRecord['id'] | undefined> {
  const note = (await readAllNotes()).find(isNamed);
  // The editor shows only notes that the page holds.
  if (note) useStore.getState().holdNotes([note]);
  return note?.id;
}
