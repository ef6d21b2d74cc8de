import type { PageNote } from '../../../common/types/notes/note';

/** How windows name a new note to each other. */
export function placeOf(noteId: PageNote['id']): string {
  return `note-${noteId}`;
}
