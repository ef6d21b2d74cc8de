import type { Place } from '../../markdown/paste/place';
import { escapeRegExp } from '../../utils/escapeRegExp';
import { isInCodeOrMath } from './isInCodeOrMath';
import { switchPrefix } from './linePrefixes';

/** What takes the place of a stretch of the text. */
interface Replacement extends Place {
  readonly text: string;
}

const BLOCK_PREFIX = /^(?:#{1,6}\s|>\s|- \[[ x]\]\s|- |\* |\d+\.\s)/;
const BLOCK_START = /^(?:```|:::|\||> )/;
const LIST_ITEM = /^\s*(?:[-+*]|\d+[.)])\s/;
const BLANK_LINE = '\n\n';
/** At one place only: each press of Backspace asks for it. */
const IMAGE_LINK = /!\[[^\]]*\]\([^)]+\)/y;

/** Gives the selected lines a block prefix, or takes it away when all have it. */
export function switchLinePrefix(text: string, selection: Place, prefix: string): Replacement {
  const lines = prefix === '> ' ? findWholeLines(text, selection) : findLines(text, selection);
  const above = text.slice(findLineStart(text, Math.max(0, lines.start - 1)), lines.start).trimEnd();
  const [, below = ''] = text.slice(lines.end).split('\n', 2);
  return { ...lines, text: switchPrefix(text.slice(lines.start, lines.end), prefix, above, below) };
}

/** With the whole table where the selection has a part of it: its rows would be none by themselves. */
export function findWholeLines(text: string, selection: Place): Place {
  const { start, end } = findLines(text, selection);
  const [above = ''] = /(?:(?<![^\n])\|.*\n)*$/.exec(text.slice(0, start)) ?? [];
  const [below = ''] = /^(?:\n\|.*)*/.exec(text.slice(end)) ?? [];
  return {
    start: isInTable(text, start) ? start - above.length : start,
    end: isInTable(text, end) ? end + below.length : end,
  };
}

export function isInTable(text: string, position: number): boolean {
  return text[findLineStart(text, position)] === '|';
}

/** Behind the table in which the position is: a block would part that. */
export function leaveTable(text: string, position: number): number {
  return isInTable(text, position) ? findWholeLines(text, { start: position, end: position }).end : position;
}

/** Where words go that come behind the selection: behind the last bar of a row they would be in no cell. */
export function leaveSelection(text: string, { start, end }: Place): number {
  return isInTable(text, end) ? start + text.slice(start, end).replace(/\s*(?<!\\)\|\s*$/, '').length : end;
}

/** All of the lines that the selection touches. One at whose very start it ends is not meant. */
export function findLines(text: string, { start, end }: Place): Place {
  const lineEnd = text.indexOf('\n', end > start ? end - 1 : end);
  return { start: findLineStart(text, start), end: lineEnd === -1 ? text.length : lineEnd };
}

/** Whether one stands behind the last word between two such marks. Of three stars, two are bold and one is italic. */
export function isAtClosingMark(text: string, caret: number, mark: string): boolean {
  const runs = new RegExp(`${escapeRegExp(mark.charAt(0))}+`, 'g');
  const listMarks = (stretch: string) =>
    (stretch.match(runs) ?? []).filter((run) => run.length === mark.length || run === '***');
  const line = text.slice(findLineStart(text, caret), caret).replace(BLOCK_PREFIX, '');
  const [next = ''] = text.slice(caret).match(new RegExp(`^${runs.source}`)) ?? [];
  return listMarks(line).length % 2 === 1 && listMarks(next).length === 1;
}

export function isBlockMark(mark: string): boolean {
  return BLOCK_START.test(mark);
}

/** The breaks that keep a code block, table or callout apart from what else stands in the line of the selection. */
export function findBlockGap(text: string, { start, end }: Place, mark: string) {
  // A formula that begins right below a table would be one more row.
  if (!isBlockMark(mark))
    return { before: isInTable(text, start) && /^\n(?!\n)/.test(mark) ? '\n' : '', after: '' };
  const before = text.slice(findLineStart(text, start), start).trim() ? BLANK_LINE : '';
  // Whatever comes in the next line would be one more row.
  return { before, after: mark.startsWith('|') ? '\n' : gapAfter(text, end) };
}

/** What is pasted or dropped, likewise apart from its line where it begins or ends with a block. */
export function setApart(inserted: string, text: string, place: Place): string {
  if (isInCodeOrMath(text, place)) return inserted;
  const lastLine = inserted.slice(inserted.lastIndexOf('\n') + 1);
  const after = BLOCK_START.test(lastLine) ? gapAfter(text, place.end) : gapBelow(inserted, text, place);
  return (findBlockGap(text, place, inserted).before || gapAbove(inserted, text, place)) + inserted + after;
}

/** Several lines before another one don't draw that into their last paragraph. */
function gapBelow(inserted: string, text: string, { start, end }: Place): string {
  const [line = ''] = text.slice(end).split('\n', 1);
  const isBefore = start === end && findLineStart(text, start) === start && line.trim() !== '';
  // Whole lines bring their last break along.
  return isBefore && /\n.+$/.test(inserted)
    ? gapBetween(inserted.slice(inserted.lastIndexOf('\n') + 1), line)
    : '';
}

/** Nor does a line take in the heading or the item with which they begin. */
function gapAbove(inserted: string, text: string, { start, end }: Place): string {
  const line = text.slice(findLineStart(text, start), start);
  const isBehind = start === end && /^(?:\n|$)/.test(text.slice(end, end + 1)) && line.trim() !== '';
  return isBehind && inserted.includes('\n') && BLOCK_PREFIX.test(inserted) ? gapBetween(line, inserted) : '';
}

function gapBetween(above: string, below: string): string {
  return LIST_ITEM.test(above) && LIST_ITEM.test(below) ? '\n' : BLANK_LINE;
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
