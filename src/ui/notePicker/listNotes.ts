import { findByWords } from '../../../common/searchWords';
import type { PageNote } from '../../../common/types/notes/note';
import { parseStoredTime } from '../../utils/time/storedTimes';
import { isWhiteboardNote } from '../../utils/whiteboards/whiteboardContent';

export interface NoteChoice {
  /** Whiteboards in the place of texts. */
  readonly whiteboards?: boolean;
  readonly excludeId?: PageNote['id'] | string | null;
}

/** The notes that can be picked, the latest change first. */
export function listNotes(
  notes: readonly PageNote[],
  { whiteboards = false, excludeId }: NoteChoice,
): readonly PageNote[] {
  return notes
    .filter((note) => !note.is_deleted && !note.deleted_at && String(note.id) !== String(excludeId))
    .filter((note) => isWhiteboardNote(note) === whiteboards)
    .map((note) => ({ note, time: parseStoredTime(note.updated_at)?.getTime() ?? 0 }))
    .sort((one, other) => other.time - one.time)
    .map(({ note }) => note);
}

export function filterByTitle(notes: readonly PageNote[], query: string): readonly PageNote[] {
  return findByWords(notes, query, ({ title }) => title ?? '');
}
