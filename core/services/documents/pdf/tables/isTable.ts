import type { Line } from '../pageLines';
import { isNumber } from './isNumber';
import type { Cell, Row } from './rows';

/** The dots that lead to a page's number. */
const LEADERS = /(?:[.．·…] ?){3}/;
/** Begins the cells of forms, and what is signed. */
export const LABEL = /^[^\d:：]{2,20}[:：]/;
/** The answers to choose from in an exam. */
const CHOICE = /^[(（]?[B-D][.．、)）]/;
const WORD = /\p{L}{3}|\p{Script=Han}/u;
const YEAR = /^(?:19|20)\d\d$/;

/** In heights, how exactly cells stand below each other, and how far apart some of a row do. */
const EXACT = 0.35;
const WIDE = 1.5;
/** In gaps between other rows, how far the heads stand above the first. */
const SET_OFF = 1.1;

/** Whether rows are surely a table: there is much else whose words stand below each other. */
export function isTable(rows: readonly Row[]): boolean {
  const texts = rows.map(({ cells }) => cells.map(textOf));
  const [heads = [], ...body] = texts;
  const filled = texts.flat().filter(Boolean);
  const columns = heads.map((_, index) => body.map((row) => row[index] ?? '').filter(Boolean));
  if (!isInColumns(rows) || isOther(rows, filled) || !areHeads(heads, columns)) return false;

  // The numbers of rows tell nothing: lines of code and of laws have them, too.
  const hasNumbers = columns.some((column) => ofNumbers(column) && !countsUp(column));
  if (heads.length === 2) return body.length > 2 && ofNumbers(columns[1]);
  if (body.length < 2) return body.length === 1 && heads.length > 3 && hasNumbers;
  const isFull = filled.length > texts.length * heads.length * 0.8;
  return hasNumbers || (body.length > 2 && isFull && (!heads[0] || isSetOff(rows)));
}

function isInColumns([heads, ...body]: readonly Row[]): boolean {
  const columns = (heads?.cells ?? []).map((_, index) => body.flatMap(({ cells }) => cells[index] ?? []));
  const isStretched = !isMany([heads, ...body], (row) => row !== undefined && hasWideGap(row), 0.5);
  return !isStretched && columns.every(isStraight) && (heads?.cells ?? []).every(isStraight);
}

/** Only the column of the rows' names can be without a head. */
function areHeads(heads: readonly string[], columns: readonly (readonly string[])[]): boolean {
  const isNamed = heads.slice(1).every(Boolean) && heads.filter(Boolean).length > 1;
  return (
    isNamed &&
    heads.some((text) => WORD.test(text)) &&
    heads.every((text, index) => isHead(text, columns[index]))
  );
}

/** How many of the last rows tell what a column holds: a table can go over hundreds of pages. */
const TELLING = 100;

/** Whether rows of the next page go on with a table: the same columns have numbers. */
export function goesOn(rows: readonly Row[], table: readonly Row['cells'][]): boolean {
  const [before, after] = [table.slice(1).slice(-TELLING), rows.map(({ cells }) => cells)].map((all) =>
    (table[0] ?? []).map((_, index) => all.map((cells) => textOf(cells[index] ?? [])).filter(Boolean)),
  );
  const isAlike = (column: readonly string[], index: number) =>
    column.length === 0 || ofNumbers(column) === ofNumbers(before?.[index]);
  return Boolean(after?.every(isAlike) && after.some(ofNumbers)) && !isOther(rows, after?.flat() ?? []);
}

/** The words of a sentence stand closer. */
function hasWideGap({ cells }: Row): boolean {
  const filled = cells.filter((cell) => cell.length > 0);
  return filled.some((cell, index) => {
    const end = Math.max(...(filled[index - 1] ?? []).map(({ endX }) => endX));
    return index > 0 && cell.every(({ x, height }) => x - end > height * WIDE);
  });
}

function textOf(cell: Cell): string {
  return cell.map(({ text }) => text).join(' ');
}

function ofNumbers(column: readonly string[] = []): boolean {
  return column.length > 0 && isMany(column, isNumber, 0.7);
}

function countsUp(column: readonly string[]): boolean {
  const numbers = column.map((text) => Number.parseInt(text, 10));
  const steps = numbers.slice(1).map((number, index) => number - (numbers[index] ?? 0));
  return steps.length > 0 && steps.every((step) => step > 0 && step < 4);
}

function isOther(rows: readonly Row[], texts: readonly string[]): boolean {
  const lines = rows.flatMap(({ bands }) => bands.flatMap((band) => band.lines));
  return (
    isCode(lines) ||
    texts.some((text) => LEADERS.test(text)) ||
    texts.filter((text) => CHOICE.test(text)).length > 1 ||
    isMany(texts, (text) => LABEL.test(text), 0.2) ||
    isMany(texts, (text) => text.includes('='), 0.2)
  );
}

/**
 * Its lines can have numbers in another font. In a cell, a name can have a font of one width, and digits alone tell
 * nothing: they are as wide in any font.
 */
function isCode(lines: readonly Line[]): boolean {
  const pieces = lines.flatMap((line) => line.pieces);
  const count = (some: typeof pieces) =>
    some.reduce((sum, { str }) => sum + str.replace(/\P{L}/gu, '').length, 0);
  return (
    lines.some(({ letterWidth, text }) => letterWidth !== undefined && /[a-z].* /i.test(text)) ||
    count(pieces.filter(({ isFixed }) => isFixed)) > count(pieces) / 2
  );
}

function isMany<Item>(items: readonly Item[], test: (item: Item) => boolean, share: number): boolean {
  return items.filter(test).length > items.length * share;
}

/** A head is no number, but can be a year or another date. */
function isHead(text: string, column: readonly string[] = []): boolean {
  const hasLetters = (one: string) => /\p{L}/u.test(one);
  const isLikeRows = ofNumbers(column) && isMany(column, hasLetters, 0.3);
  return !isNumber(text) || YEAR.test(text) || (hasLetters(text) && !isLikeRows);
}

/** Among words alone, heads have another font, or stand further above the rows. */
function isSetOff([heads, first, ...others]: readonly Row[]): boolean {
  const fontsOf = (row?: Row) =>
    (row?.bands ?? []).flatMap(({ lines }) =>
      lines.flatMap(({ pieces }) => pieces.map(({ fontName }) => fontName)),
    );
  const fonts = new Set(fontsOf(first));
  const gapAbove = (row?: Row, above?: Row) => (above?.bands.at(-1)?.bottom ?? 0) - (row?.bands[0]?.top ?? 0);
  const gaps = others.map((row, index) => gapAbove(row, others[index - 1] ?? first));
  return (
    fontsOf(heads).every((font) => font !== undefined && !fonts.has(font)) ||
    gapAbove(first, heads) > Math.max(...gaps) * SET_OFF
  );
}

/** Whether most lines begin or end at one place, or have their middle there. Words can stand left, and numbers right. */
function isStraight(lines: Cell): boolean {
  const near = (line: Line, place: number, other: number) => Math.abs(place - other) < line.height * EXACT;
  const middleOf = ({ x, endX }: Line) => (x + endX) / 2;
  const [left = [], right = [], middle = []] = [({ x }: Line) => x, ({ endX }: Line) => endX, middleOf].map(
    (placeOf) => lines.map(placeOf).sort((a, b) => a - b),
  );
  const median = (places: readonly number[]) => places[Math.floor(places.length / 2)] ?? 0;
  const tests: readonly ((line: Line) => boolean)[] = [
    (line) => near(line, line.x, median(left)),
    (line) => near(line, line.endX, median(right)),
    (line) => near(line, middleOf(line), median(middle)),
    (line) =>
      lines.length > 3 && (near(line, line.x, left[0] ?? 0) || near(line, line.endX, right.at(-1) ?? 0)),
  ];
  return lines.length === 0 || tests.some((test) => isMany(lines, test, 0.75));
}
