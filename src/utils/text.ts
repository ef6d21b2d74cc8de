import { startOfText } from '../../common/cutText';

/** One line that ends in "..." when it had to be cut. */
export function truncateText(text: string | null | undefined, max = 32): string {
  const line = (text ?? '').replace(/\s+/g, ' ').trim();
  return line.length > max ? `${startOfText(line, max)}...` : line;
}
