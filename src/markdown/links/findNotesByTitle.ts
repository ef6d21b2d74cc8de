import type { PageNote } from '../../../common/types/notes/note';
import { readAllNotes } from '../../store/main/notes/AllNotes';
import { useStore } from '../../store/useStore';
import { isSameTitle } from './findWikiTarget';

/** Looks through all notes, whatever the list shows. Those found join it: the editor saves into notes that the page holds. */
export async function findNotesByTitle(title: string): Promise<readonly PageNote[]> {
  const found = (await readAllNotes()).filter((note) => isSameTitle(note.title, title));
  useStore.getState().holdNotes(found);
  return found;
}
