import type { Place } from '../../markdown/paste/place';

/** What takes the place of a stretch of the text. */
interface Replacement extends Place {
  readonly text: string;
}

const BLOCK_PREFIX = /^(?:#{1,6}\s|>\s|- \[[ x]\]\s|- |\* |\d+\.\s)/;
const BLOCK_START = /^(?:```|\||> )/;
const BLANK_LINE = '\n\n';
/** At one place only: each press of Backspace asks for it. */
const IMAGE_LINK = /!\[[^\]]*\]\([^)]+\)/y;

/** Gives the line at the caret a block prefix, or takes it away when it has that very one. */
export function switchLinePrefix(text: string, caret: number, prefix: string): Replacement {
  const start = findLineStart(text, caret);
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
  const before = text.slice(findLineStart(text, start), start).trim() ? BLANK_LINE : '';
  // Whatever comes in the next line would be one more row.
  return { before, after: mark.startsWith('|') ? '\n' : gapAfter(text, end) };
}

/** What is pasted or dropped, likewise apart from its line where it begins or ends with a block. */
export function setApart(inserted: string, text: string, place: Place): string {
  const lastLine = inserted.slice(inserted.lastIndexOf('\n') + 1);
  const after = BLOCK_START.test(lastLine) ? gapAfter(text, place.end) : '';
  return findBlockGap(text, place, inserted).before + inserted + after;
}

function gapAfter(text: string, end: number): string {
  const lineEnd = text.indexOf('\n', end);
  return text.slice(end, lineEnd === -1 ? undefined : lineEnd).trim() ? BLANK_LINE : '';
}

/** The picture beside the caret that one press deletes, with a line of its own if it has one. */
export function findImageToDelete(
  text: string,
  caret: number,
  key: 'Backspace' | 'Delete',
): Place | undefined {
  // Between two pictures Backspace means the first, and Delete the one that begins there.
  const image = findImageAt(text, key === 'Backspace' ? caret - 1 : caret);
  if (!image || image.end < caret) return undefined;
  const { start, end } = image;
  const isAlone = (start === 0 || text[start - 1] === '\n') && (end === text.length || text[end] === '\n');
  if (!isAlone) return image;
  // The lines around it stay apart by one break. Between two blank lines one of them goes, too.
  const isInGap = text.slice(start - 2, start) === '\n\n' && text.slice(end, end + 2) === '\n\n';
  return {
    start: Math.max(0, start - 1),
    end: start === 0 || isInGap ? Math.min(end + 1, text.length) : end,
  };
}

/** The last picture that begins at the position or before it. Its words may go over several lines. */
function findImageAt(text: string, position: number): Place | undefined {
  const start = position < 0 ? -1 : text.lastIndexOf('![', position);
  if (start === -1) return undefined;
  IMAGE_LINK.lastIndex = start;
  const link = IMAGE_LINK.exec(text);
  return link ? { start, end: start + link[0].length } : undefined;
}

function findLineStart(text: string, position: number): number {
  // Asked to look before the text, `lastIndexOf` looks at its first character.
  return position === 0 ? 0 : text.lastIndexOf('\n', position - 1) + 1;
}
