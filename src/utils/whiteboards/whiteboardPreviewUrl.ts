import type { StoredTime } from '../../../common/types/stored';
import { type ItemReference, itemRef } from '../links/itemLinks';

interface PreviewedNote extends ItemReference {
  readonly updated_at?: StoredTime | null;
}

/** The name of the note's picture, without its ending. */
export function whiteboardPreviewId(note: ItemReference): string {
  return itemRef(note).trim();
}

/** The core ignores the query: it only keeps the browser from showing the picture from before a change. */
export function whiteboardPreviewUrl(note: PreviewedNote, fallbackTime?: number): string {
  const id = whiteboardPreviewId(note);
  const time = note.updated_at || fallbackTime || Date.now();
  return id && `app://images/whiteboard-preview/${id}.png?t=${encodeURIComponent(time)}`;
}
