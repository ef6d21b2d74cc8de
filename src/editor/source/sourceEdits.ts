import type { Place } from '../paste/place';

/** What takes the place of a stretch of the text. */
export interface Replacement extends Place {
  readonly text: string;
}

const BLOCK_PREFIX = /^(?:#{1,6}\s|>\s|- \[[ x]\]\s|- |\* |\d+\.\s)/;
const BLOCK_START = /^(?:```|\||> )/;
const BLANK_LINE = '\n\n';
/** At one place only: each press of Backspace asks for it. */
const IMAGE_LINK = /!\[[^\]]*\]\([^)]+\)/y;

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

/** The breaks that keep a code block, table or callout apart from what else stands in the line of the selection. */
export function findBlockGap(text: string, { start, end }: Place, mark: string) {
  if (!BLOCK_START.test(mark)) return { before: '', after: '' };
  const lineEnd = text.indexOf('\n', end);
  const isTextBefore = text.slice(text.lastIndexOf('\n', start - 1) + 1, start).trim() !== '';
  const isTextAfter = text.slice(end, lineEnd === -1 ? undefined : lineEnd).trim() !== '';
  return { before: isTextBefore ? BLANK_LINE : '', after: isTextAfter ? BLANK_LINE : '' };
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
