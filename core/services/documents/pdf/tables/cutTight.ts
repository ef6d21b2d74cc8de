import type { Line } from '../pageLines';
import { CJK } from '../textPiece';
import { liesOver, type Span } from './columns';
import { isNumber } from './isNumber';
import { placesWithin } from './placesWithin';

/** Behind a currency, the amount follows. */
const BLANK = /(?<!(?:^| )\p{Sc}) /gu;

/** In heights: how far off an estimated place can be. */
const SLACK = 0.6;

/**
 * The extractor takes cells that nearly touch for words of one text. Where a part lies over several columns, it is cut at
 * the one blank between them that no sentence has: beside a number, or among Chinese. Else it stays whole.
 */
export function cutTight(part: Line, columns: readonly Span[]): Line[] {
  return cut(part, columns, (first, rest) => {
    const isAmongChinese = CJK.test(first.slice(-1)) && CJK.test(rest.charAt(0));
    return isAmongChinese || isNumber(first) || isNumber(rest);
  });
}

/** Heads are words. A line of one part can be the title above them, unless it has a word over each column. */
export function cutHeads(parts: readonly Line[], columns: readonly Span[]): readonly Line[] {
  const heads = parts.flatMap((part) => cut(part, columns, () => true));
  const isWordForEach = heads.length === columns.length && !heads.some(({ text }) => text.includes(' '));
  return parts.length === 1 && !isWordForEach ? parts : heads;
}

/** Whether a blank stands where one column ends and the next begins. */
export function mayBeCut(part: Line, columns: readonly Span[]): boolean {
  const under = columns.filter((column) => liesOver(part, column));
  const blanks = findBlanks(part);
  return under.some((column, index) => blanks.some(isBetween(part, column, under[index + 1])));
}

interface Blank {
  readonly index: number;
  readonly x: number;
}

function findBlanks(part: Line): Blank[] {
  const places = placesWithin(part);
  return Array.from(part.text.matchAll(BLANK), ({ index }) => ({ index, x: places[index] ?? part.endX }));
}

function isBetween({ height }: Line, left: Span, right?: Span): (blank: Blank) => boolean {
  const slack = height * SLACK;
  return ({ x }) => right !== undefined && x > left.endX - slack && x < right.x + slack;
}

function cut(
  part: Line,
  columns: readonly Span[],
  mayPart: (first: string, rest: string) => boolean,
): Line[] {
  if (!part.text.includes(' ')) return [part];
  const under = columns.filter((column) => liesOver(part, column));
  if (under.length < 2) return [part];
  const blanks = findBlanks(part);
  const cells: Line[] = [];
  let start = 0;
  for (const [index, column] of under.entries()) {
    const next = under[index + 1];
    const [blank, other] = blanks.filter(isBetween(part, column, next)).filter((one) => {
      const rest = part.text.slice(one.index + 1);
      const nextText = index + 2 < under.length ? (rest.split(' ', 1)[0] ?? '') : rest;
      return mayPart(part.text.slice(start, one.index), nextText);
    });
    if (next && (!blank || other)) return [part];
    const text = part.text.slice(start, blank?.index);
    // An estimated edge must not widen its column.
    cells.push({ ...part, text, x: start ? column.x : part.x, endX: blank ? column.endX : part.endX });
    start = (blank?.index ?? 0) + 1;
  }
  return cells;
}
