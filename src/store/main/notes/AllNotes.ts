import type { PageNote } from '../../../../common/types/notes/note';
import { ALL_NOTES, getAllNotesApi } from '../../../api/notes';
import { toPageNote } from './noteList';

/**
 * Every note outside the trash, in any window and whatever its list shows. Cheap to ask again. Components have
 * `useAllNotes`.
 */
export function readAllNotes(): Promise<readonly PageNote[]> {
  return allNotes.fetch();
}

/** All notes as the core has them. After the first time it sends only those that have changed. */
export class AllNotes {
  private version = '';
  private notesById: ReadonlyMap<PageNote['id'], PageNote> = new Map();

  async fetch(): Promise<readonly PageNote[]> {
    const answer = await getAllNotesApi({ limit: ALL_NOTES, since: this.version });
    const changed = answer.notes.map(toPageNote);
    if (!answer.listed) return changed;

    const known = new Map([...this.notesById, ...changed.map((note) => [note.id, note] as const)]);
    const notes = answer.listed.ids.map((id) => known.get(id)).filter((note) => note !== undefined);
    this.notesById = new Map(notes.map((note) => [note.id, note]));
    this.version = answer.listed.version;
    return notes;
  }
}

const allNotes = new AllNotes();
