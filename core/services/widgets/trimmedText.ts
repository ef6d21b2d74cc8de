import { startOfText } from '../../../common/cutText';

/** Trimmed, and at most `max` UTF-16 units long. An emoji at the cut goes whole. */
export function trimmedText(text: string, max: number): string {
  return startOfText(text.trim(), max);
}
