import type { PageNote } from '../../../common/types/notes/note';

/** How windows name a note to each other in which the user goes on. */
export function placeOf(noteId: PageNote['id']): string {
  return `note-${noteId}`;
}
