/*
 * Decides which notes can be picked, in what order, and by which words they are shown and found.
 * The list is filtered and sorted first and then narrowed by the query; an untitled note is
 * searched by the same name and description that its row shows.
 */
import { inOneLine } from '../../../common/cutText';
import { findByWords } from '../../../common/searchWords';
import type { PageNote } from '../../../common/types/notes/note';
import { cachedNotePreview } from '../../utils/previews/cachedNotePreview';
import { parseStoredTime } from '../../utils/time/storedTimes';
import { isWhiteboardNote } from '../../utils/whiteboards/whiteboardContent';

const PREVIEW_LENGTH = 100;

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
  // Ids are compared as strings, so 7 and '7' are the same note. Each time is parsed once before
  // sorting, and a note whose time is missing or unreadable counts as 0 and goes to the end. The
  // filters make new arrays, so sorting leaves the caller's list as it was.
  return notes
    .filter((note) => !note.is_deleted && !note.deleted_at && String(note.id) !== String(excludeId))
    .filter((note) => isWhiteboardNote(note) === whiteboards)
    .map((note) => ({ note, time: parseStoredTime(note.updated_at)?.getTime() ?? 0 }))
    .sort((one, other) => other.time - one.time)
    .map(({ note }) => note);
}

/** A note without a title is told by its text, so that is searched. */
export function filterByTitle(notes: readonly PageNote[], query: string): readonly PageNote[] {
  return findByWords(
    notes,
    query,
    (note) => note.title?.trim() || `${nameNote(note)}\n${describeNote(note)}`,
  );
}

export function nameNote({ title }: PageNote): string {
  return inOneLine(title ?? '') || '未命名';
}

export function describeNote(note: PageNote): string {
  if (isWhiteboardNote(note)) return '关联画布';
  const preview = cachedNotePreview(note);
  // A preview without text and one with an empty text both end in the fallback.
  return ('text' in preview && preview.text.slice(0, PREVIEW_LENGTH)) || '空笔记';
}
