import type { Place } from '../paste/place';

/** What takes the place of a stretch of the text. */
export interface Replacement extends Place {
  readonly text: string;
}

const BLOCK_PREFIX = /^(?:#{1,6}\s|>\s|- \[[ x]\]\s|- |\* |\d+\.\s)/;
const IMAGE_LINK = /!\[[^\]]*\]\([^)]+\)/g;

/** Gives the line at the caret a block prefix, or takes it away when it has that very one. */
export function switchLinePrefix(text: string, caret: number, prefix: string): Replacement {
  const start = text.lastIndexOf('\n', caret - 1) + 1;
  const lineEnd = text.indexOf('\n', caret);
  const end = lineEnd === -1 ? text.length : lineEnd;
  const line = text.slice(start, end);
  const present = BLOCK_PREFIX.exec(line)?.[0] ?? '';
  const rest = line.slice(present.length);
  return { start, end, text: present === prefix ? rest : prefix + rest };
}

/** The picture beside the caret that one press deletes, with a line of its own if it has one. */
export function findImageToDelete(
  text: string,
  caret: number,
  key: 'Backspace' | 'Delete',
): Place | undefined {
  // A link stands in one line most of the time, but its words may go over several.
  const from = text.lastIndexOf('![', caret);
  if (from === -1) return undefined;
  IMAGE_LINK.lastIndex = from;
  const link = IMAGE_LINK.exec(text);
  if (!link) return undefined;
  const start = link.index;
  const end = start + link[0].length;
  const isBeside = (start < caret && caret <= end) || (key === 'Delete' && caret === start);
  if (!isBeside) return undefined;
  return {
    start: text[start - 1] === '\n' ? start - 1 : start,
    end: text[end] === '\n' ? end + 1 : end,
  };
}
