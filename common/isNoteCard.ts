import { fieldsOf } from './isRecord';

export const CARD_KIND = 'note-reference';

/** Whether an element of a whiteboard shows a note. The words in it follow the note, and nobody writes them there. */
export function isNoteCard(element: unknown): boolean {
  return fieldsOf(fieldsOf(element).customData).kind === CARD_KIND;
}
