import { findTrailingBlanks, NO_BREAK_SPACE } from './blanks';
import type { FindBlock } from './HiddenPieces';
import { isListItem, ListFollower } from './ListFollower';

const FENCE = /^ {0,3}(?:```|~~~)/;
const CODE_INDENT = /^(?: {4}|\t)/;
const QUOTE_MARKS = /^(?:[ \t]*> ?)*/;
const ONLY_BLANKS = /^[ \t]+$/;
/** Rules, underlines, the second line of a table; items, headings and quotes without text. */
const ONLY_MARKS = /^[ \t]*(?:(?:[-+*_=|:>#]|\d{1,9}[.)])\s*)+$/;
const DEFINITION = /^[ \t]*\[[^\]]+\]:/;
/** Headings, table rows, containers and HTML: with text before them they are text themselves. */
const BLOCK_START = /^[ \t]*(?:>|#{1,6}(?:\s|$)|\||:::|<[a-z/!])/i;
/** Takes addresses and tags whole, so that only blanks between words are left to the last branch. */
const SEVERAL_BLANKS = /\]\(<[^<>]*>|\]\([^()]*\)|<[a-z/][^<>]*>|\[\[[^[\]]*\]\]| {2,}/gi;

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

  return lines
    .map((line, at) => {
      const block = findBlock(line);
      const isFence = FENCE.test(line);
      if (isFence) isInFence = !isInFence;
      list.follow(block?.text ?? withoutQuoteMarks(line));
      if (block || isFence || isInFence || CODE_INDENT.test(line)) return line;
      if (ONLY_BLANKS.test(line)) return isLineOfText(at) ? keep(line) : line;
      return preserveInLine(line, list.indent > 0);
    })
    .join('\n');
}

function preserveInLine(line: string, isInList: boolean): string {
  if (ONLY_MARKS.test(line) || DEFINITION.test(line)) return line;
  const [marks = ''] = QUOTE_MARKS.exec(line) ?? [];
  const text = line.slice(marks.length);
  if (CODE_INDENT.test(text)) return line;

  const start = text.search(/[^ \t]/);
  const end = findTrailingBlanks(text);
  const indent = text.slice(0, start);
  const words = text
    .slice(start, end)
    .replace(SEVERAL_BLANKS, (match) => (match.startsWith(' ') ? ` ${keep(match.slice(1))}` : match));
  return marks + (isInList || BLOCK_START.test(text) ? indent : keep(indent)) + words + keep(text.slice(end));
}

/** A quote inside a list keeps its indentation. */
function withoutQuoteMarks(line: string): string {
  return line.replace(QUOTE_MARKS, (marks) => marks.replace(/>.*/s, ''));
}

function keep(blanks: string): string {
  return blanks.replaceAll(' ', NO_BREAK_SPACE);
}
