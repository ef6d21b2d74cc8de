import type { StoredTime } from '../../../common/types/stored';
import type { ItemReference } from '../links/itemLinks';
import { whiteboardPreviewId } from './whiteboardPreviewId';

interface PreviewedNote extends ItemReference {
  readonly updated_at?: StoredTime | null;
}

/** The core ignores the query: it only keeps the browser from showing the picture from before a change. */
export function whiteboardPreviewUrl(note: PreviewedNote, fallbackTime?: number): string {
  const id = whiteboardPreviewId(note);
  const time = note.updated_at || fallbackTime || Date.now();
  return id && `app://images/whiteboard-preview/${id}.png?t=${encodeURIComponent(time)}`;
}
