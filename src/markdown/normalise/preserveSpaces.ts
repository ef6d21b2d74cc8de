import type { FindBlock } from '../../../common/markdown/HiddenPieces';
import { findTrailingBlanks, NO_BREAK_SPACE } from './blanks';
import { isListItem, ListFollower } from './ListFollower';
import { restoreMarkup } from './restoreMarkup';

const FENCE = /^ {0,3}(?:```|~~~)/;
const CODE_INDENT = /^(?: {4}|\t)/;
const QUOTE_MARKS = /^(?:[ \t]*> ?)*/;
const ONLY_BLANKS = /^[ \t]+$/;
/** Rules, underlines, the second line of a table; items, headings and quotes without text. */
const ONLY_MARKS = /^[ \t]*(?:(?:[-+*_=|:>#]|\d{1,9}[.)])\s*)+$/;
const DEFINITION = /^[ \t]*\[[^^\]][^\]]*\]:/;
/** Headings, table rows, containers and HTML: with text before them they are text themselves. */
const BLOCK_START = /^[ \t]*(?:>|#{1,6}(?:\s|$)|\||:::|<[a-z/!])/i;
/** The marks of quotes and list items. The gap behind a list's marker decides what belongs to the item. */
const CONTAINER_MARKS = /^(?:[ \t]*(?:> ?|(?:[-+*]|\d{1,9}[.)])[ \t]+))*/;
const HEADING_START = /^[ \t]*#{1,6}[ \t]+/;
const HEADING_END = /(?<![ \t])[ \t]+#+[ \t]*$/;

/**
 * Markdown swallows blanks at the edges of a line, and shows several as one. No-break spaces take their place where they
 * are text. Those that belong to markup stay.
 */
export function preserveSpaces(text: string, findBlock: FindBlock = () => undefined): string {
  const lines = text.split('\n');
  const list = new ListFollower();
  let isInFence = false;

  const isMarkup = (line = '') =>
    Boolean(findBlock(line)) || isListItem(line) || ONLY_MARKS.test(line) || BLOCK_START.test(line);
  // Elsewhere it must stay a blank line: as text it would draw the next line into the list or quote before it, or make a
  // heading of the text before a rule.
  const isLineOfText = (at: number) =>
    list.indent === 0 && !isMarkup(lines[at - 1]) && !isMarkup(lines[at + 1]);

  const preserved = lines
    .map((line, at) => {
      const block = findBlock(line);
      const isFence = FENCE.test(line);
      if (isFence) isInFence = !isInFence;
      list.follow(withoutQuoteMarks(block?.text ?? line));
      if (block || isFence || isInFence || CODE_INDENT.test(line)) return line;
      if (ONLY_BLANKS.test(line)) return isLineOfText(at) ? keep(line) : line;
      return preserveInLine(line, list.indent > 0);
    })
    .join('\n');
  return restoreMarkup(preserved, text);
}

function preserveInLine(line: string, isInList: boolean): string {
  if (ONLY_MARKS.test(line) || DEFINITION.test(line)) return line;
  const [marks = ''] = CONTAINER_MARKS.exec(line) ?? [];
  const text = line.slice(marks.length);
  if (CODE_INDENT.test(text)) return line;

  const [hashes] = HEADING_START.exec(text) ?? [];
  if (hashes) return marks + hashes + preserveInHeading(text.slice(hashes.length));
  const start = text.search(/[^ \t]|$/);
  const indent = text.slice(0, start);
  return (
    marks + (isInList || BLOCK_START.test(text) ? indent : keep(indent)) + preserveInWords(text.slice(start))
  );
}

function preserveInHeading(text: string): string {
  const [hashes = ''] = HEADING_END.exec(text) ?? [];
  return preserveInWords(text.slice(0, text.length - hashes.length)) + hashes;
}

function preserveInWords(text: string): string {
  const end = findTrailingBlanks(text);
  return (
    text.slice(0, end).replace(/ {2,}/g, (blanks) => ` ${keep(blanks.slice(1))}`) + keep(text.slice(end))
  );
}

/** A quote inside a list keeps its indentation. */
function withoutQuoteMarks(line: string): string {
  return line.replace(QUOTE_MARKS, (marks) => marks.replace(/>.*/s, ''));
}

function keep(blanks: string): string {
  return blanks.replaceAll(' ', NO_BREAK_SPACE);
}
