/*
 * Prepares text for the model and the panel by trimming and cutting it, and by turning whiteboards
 * into a description.
 */
import { cutText } from '../../../common/cutText';
import type { PageNote } from '../../../common/types/notes/note';
import { describeWhiteboardContentForAI } from '../../utils/whiteboards/describeCanvasForAI';
import { isWhiteboardNote } from '../../utils/whiteboards/whiteboardContent';

export function clipWithEllipsis(text: string | null | undefined, limit = 1200): string {
  return cutText((text ?? '').trim(), limit);
}

/** A note as the model reads it; a whiteboard is described. A limit of 0 is none. */
export function noteContextText(note: PageNote | null | undefined, limit = 0): string {
  if (!note) return '';
  // Without a limit the text isn't even trimmed.
  const clip = (text: string) => (limit > 0 ? clipWithEllipsis(text, limit) : text);
  if (!isWhiteboardNote(note)) return clip(note.content ?? '');
  // A board that can't be described yields a fixed sentence, so one damaged note doesn't stop the
  // rest.
  try {
    return clip(`画布摘要:\n${describeWhiteboardContentForAI(note.content)}`);
  } catch {
    return '画布摘要：当前画布内容解析失败。';
  }
}
