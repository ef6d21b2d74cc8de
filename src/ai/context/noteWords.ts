import type { PageNote } from '../../../common/types/notes/note';
import { isWhiteboardNote, parseWhiteboardContent } from '../../utils/whiteboards/whiteboardContent';

/** A note that changes gets a new record, so nothing here grows stale. */
const lowered = new WeakMap<PageNote, { readonly title: string; readonly content: string }>();

export function loweredText(note: PageNote) {
  const known = lowered.get(note);
  if (known) return known;
  const text = { title: (note.title ?? '').toLowerCase(), content: noteWords(note).toLowerCase() };
  lowered.set(note, text);
  return text;
}

/** What the user wrote. By the field names in their stored form, all whiteboards would resemble each other. */
export function noteWords(note: PageNote): string {
  if (!isWhiteboardNote(note)) return note.content ?? '';
  try {
    const { elements } = parseWhiteboardContent(note.content);
    return elements.flatMap(({ text, isDeleted }) => (text && !isDeleted ? [text] : [])).join('\n');
  } catch {
    return ''; // a damaged board is found by its title and tags
  }
}
