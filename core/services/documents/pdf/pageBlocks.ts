import { fenceCode } from '../../../../common/markdown/fenceCode';
import { escapeInline, escapeLine } from '../textUtils';
import type { Line } from './pageLines';
import type { Table } from './tables/rows';
import { writeTable } from './tables/writeTable';
import { CJK } from './textPiece';

/** In heights of the body text; the gap between paragraphs in heights of the line above it, and in usual gaps. */
const LEAST = { title: 1.8, heading: 1.35, gap: 1.8, gapToUsual: 1.1, indent: 1.5 } as const;
const LONGEST_HEADING = 80;
const NAME = /^[\w./:@-]+\)?$/;
/** A drawn tree can begin with Chinese names, too. In `--all` and `#name`, the signs belong to a word that is explained. */
const REMARK = /^(?:#(?!\w)|\/[/*]|--\s|<!|[│├└])/;
/** Texts and remarks within a line of code are in the reader's language. */
const SPOKEN = /(["'`]).*?\1|\s(?:#|\/\/|--)\s.*$/g;

/** The height of most of the text. */
export function findBodyHeight(lines: readonly Line[]): number {
  const heights = lines.map(({ height }) => height).sort((a, b) => a - b);
  return heights[Math.floor(heights.length / 2)] ?? 0;
}

/** How many lines it takes to tell what is usual. */
const LEAST_LINES = 4;

/** In heights: verses, dates and names are shorter, and however well their ends agree, they fill no line. */
const LEAST_FULL = 15;

/** In heights, how far a line of a paragraph lies from the next one; 0 where too few tell. */
export function findLineGap(lines: readonly Line[]): number {
  const gaps = findFullLines(lines).map(({ gap }) => gap);
  return gaps.length < LEAST_LINES ? 0 : findUsual(gaps);
}

/** The same for a document of few lines. Where an indented line breaks off, and the next begins further left, one tells. */
export function findGapOfFew(lines: readonly Line[]): number {
  const sure = findFullLines(lines).filter(
    ({ line, next }) => line.x - next.x > line.height && /[\p{L}\p{N}，、,-]$/u.test(line.text),
  );
  return findUsual(sure.map(({ gap }) => gap));
}

function findFullLines(lines: readonly Line[]) {
  const edge = findEdge(lines);
  return lines.flatMap((line, index) => {
    const { x, y, height, endX, hasCells } = line;
    const next = lines[index + 1];
    // A line that ends earlier may be the last of its paragraph, and one of another height a heading.
    const isFull = !hasCells && endX - x > LEAST_FULL * height && endX + 2 * height > edge;
    const goesOn = isFull && next && next.y < y && Math.abs(next.height - height) < 1;
    return goesOn ? { line, next, gap: (y - next.y) / height } : [];
  });
}

function findUsual(gaps: readonly number[]): number {
  return [...gaps].sort((a, b) => a - b)[Math.floor(gaps.length / 4)] ?? 0;
}

export interface PageOptions {
  /** That of the document's lines, which counts where the page has few. */
  readonly lineGap?: number;
  /** The page's own, with its margins. */
  readonly width?: number;
  /** Whether lines in a font of one width are code. */
  readonly hasCode?: boolean;
  /** Which lines are rows of a table. */
  readonly tables?: ReadonlyMap<Line, Table>;
}

/** A heading or a paragraph as Markdown, or the lines of code or a table, which can go on over the end of the page. */
type Block = string | Line[] | Table;

/** What stands on one page. */
export function pageBlocks(
  lines: readonly Line[],
  bodyHeight: number,
  { lineGap = 0, width = 0, hasCode = false, tables }: PageOptions = {},
): Block[] {
  // Theses and letters of offices leave more between any two lines than others between paragraphs.
  const leastGap = Math.max(LEAST.gap, (findLineGap(lines) || lineGap) * LEAST.gapToUsual);
  const blocks: Block[] = [];
  const code: Line[] = [];
  let paragraph = '';
  let previous: Line | undefined;
  const edges = findEdges(lines, leastGap, width);
  const margin = width - Math.min(...lines.map(({ x }) => x));
  const flush = () => {
    if (paragraph) blocks.push(escapeLine(paragraph));
    if (code.length > 0) blocks.push(code.splice(0));
    paragraph = '';
    previous = undefined;
  };
  for (const [index, line] of lines.entries()) {
    const table = tables?.get(line);
    if (table) {
      flush();
      if (!blocks.includes(table)) blocks.push(table);
      continue;
    }
    const isNew = previous && startsParagraph(line, previous, bodyHeight, leastGap);
    // Below the row of a table, code may be the words of a cell.
    const hasEnded = isNew || (!previous?.hasCells && endsEarly(previous, line, edges[index]));
    // The words of code in a sentence can fill a line, or begin one. Among lines of code, Chinese is a remark.
    const isInSentence =
      (CJK.test(line.text.replace(SPOKEN, '')) && !REMARK.test(line.text)) ||
      (!hasEnded && /[\p{L}\p{N}]$/u.test(paragraph));
    const isHeading = line.height >= bodyHeight * LEAST.heading && line.text.length <= LONGEST_HEADING;
    const isCode = hasCode && line.letterWidth && !isHeading && (code.length > 0 || !isInSentence);
    if (paragraph ? isCode : !isCode) flush();
    if (isCode) {
      code.push(line);
      continue;
    }
    if (isHeading) {
      flush();
      blocks.push(`${line.height >= bodyHeight * LEAST.title ? '#' : '##'} ${escapeInline(line.text)}`);
      continue;
    }
    const isSecond = previous?.text === paragraph && isSecondParagraph(previous, line, lines);
    const isNext = isNextItem(line, paragraph, previous) || isNextRow(line, previous, margin);
    if (isNew || isSecond || isNext || endsEarly(previous, line, edges[index])) flush();
    paragraph = joinLines(paragraph, line.text);
    previous = line;
  }
  flush();
  return blocks;
}

/** Only the end of a page parts code from code, or the rows of a table. */
export function writeBlocks(blocks: readonly Block[]): string[] {
  const whole: Block[] = [];
  for (const block of blocks) {
    const last = whole.at(-1);
    if (Array.isArray(last) && Array.isArray(block)) last.push(...block);
    else if (typeof block === 'string' || block !== last) whole.push(block);
  }
  return whole.map((block) => {
    if (typeof block === 'string') return block;
    return Array.isArray(block) ? writeCode(block) : writeTable(block);
  });
}

/** The place of each line tells how far it is indented, and whether an empty one stands above it. */
function writeCode(lines: readonly Line[]): string {
  const [{ text: name = '' } = {}, ...others] = lines;
  // Tables and addresses have names and links in such a font.
  if (others.length === 0 && NAME.test(name)) return escapeLine(name);
  const edge = Math.min(...lines.map(({ x }) => x));
  const gaps = lines.slice(1).map(({ y }, index) => (lines[index]?.y ?? 0) - y);
  const gap = Math.min(...gaps.filter((one) => one > 0));
  const written = lines.map(({ x, text, letterWidth = 1 }, index) => {
    const above = (gaps[index - 1] ?? 0) > gap * LEAST.gap ? '\n' : '';
    return above + ' '.repeat(Math.round((x - edge) / letterWidth)) + text;
  });
  return fenceCode(written.join('\n'));
}

function startsParagraph(line: Line, previous: Line, bodyHeight: number, leastGap: number): boolean {
  if (line.startsBlock || line.goesOn) return !line.goesOn;
  const isApart = Math.abs(previous.y - line.y) > previous.height * leastGap;
  return isApart || (line.x - previous.x > bodyHeight * LEAST.indent && !hangs(line, previous));
}

/** The lines of an item go on below its words, not below its number or dot. */
function hangs(line: Line, { text, x, endX, height, wordsX }: Line): boolean {
  if (wordsX !== undefined) return Math.abs(line.x - wordsX) < height / 5;
  // The number of a reference is often one piece with its words.
  const number = /^\[\d{1,3}\] /.exec(text)?.[0] ?? '';
  return line.x < x + (number.length * (endX - x)) / text.length + height / 5;
}

/** In Chinese, first lines are indented: a text that goes on would begin further left. */
function isSecondParagraph(first: Line, line: Line, page: readonly Line[]): boolean {
  if (!/[。：；！？]$/.test(first.text) || Math.abs(line.x - first.x) > first.height / 2) return false;
  const isIndent = (width: number) => width > first.height * LEAST.indent && width < first.height * 3;
  return page.some(({ x }) => isIndent(first.x - x));
}

const FIRST = /^\(?1[.)、](?!\d)/;
/** Of an item, a clause of a contract, or a reference. */
const NUMBER = /^[([]?(\d{1,2}(?:\.\d{1,2})+(?=[.)、\s\p{Script=Han}])|\d{1,2}(?=[.)\]、](?!\d)))/u;
const BULLET = /^[•▪◦‣●○■]/;
/** Begins the rows of timetables and careers. */
const MOMENT = /^(?:\d{1,2}[:：]\d\d|\d{4}[-./年]\d|\d{1,2}月\d)/;
/** Begins the rows of forms and of addresses. */
const LABEL = /^[\p{Script=Han}（）()、/ ]{2,10}[:：]/u;
/** Stands below the name at the end of a letter. */
const DATE = /^(?:\d|[〇○零一二三四五六七八九]){4} ?年[\d一二三四五六七八九十月 ]+日$/;

function isNextItem({ text }: Line, paragraph: string, previous?: Line): boolean {
  if (DATE.test(text) || (previous && MOMENT.test(previous.text) && MOMENT.test(text))) return true;
  // Any other number may well be a part of the sentence.
  return BULLET.test(text) || FIRST.test(text) || isNextNumber(numbersOf(text), numbersOf(paragraph));
}

function numbersOf(text: string): number[] {
  return NUMBER.exec(text)?.[1]?.split('.').map(Number) ?? [];
}

/** Behind 2.3 come 2.4, 3 and 2.3.1. */
function isNextNumber(numbers: readonly number[], before: readonly number[]): boolean {
  if (before.length === 0 || numbers.length === 0 || numbers.length > before.length + 1) return false;
  const last = numbers.length - 1;
  return numbers.every((number, index) => number === (before[index] ?? 0) + (index === last ? 1 : 0));
}

/** The longest row of a form is its edge, and would look full. A text that goes on has filled its line up to the margin. */
function isNextRow({ text }: Line, previous: Line | undefined, margin: number): boolean {
  if (!previous || !LABEL.test(previous.text) || !LABEL.test(text)) return false;
  return previous.endX + previous.height * 2 < margin;
}

/** In heights: no line is filled to the last letter. */
const SLACK = 1.5;

/** Whether a line has ended where there was room for the next word: what follows is another item, row or paragraph. */
function endsEarly(previous: Line | undefined, line: Line, edge = 0): boolean {
  if (!previous) return false;
  const firstWord = CJK.test(line.text.charAt(0)) ? 2 : line.text.split(' ', 1)[0]?.length;
  const wordWidth = ((line.endX - line.x) / line.text.length) * (firstWord ?? 1);
  return previous.hasCells || line.hasCells || previous.endX + wordWidth + line.height * SLACK < edge;
}

/** In heights: paragraphs of a column can begin further in. */
const COLUMN_INDENT = 4;

/** How much a line is sure to have of the page's text and of its paper, whatever the lines around it take. */
const LEAST_WIDTH = { text: 0.4, paper: 0.3 } as const;

/** For each line, how far the text around it reaches to the right. A page may have columns. */
function findEdges(lines: readonly Line[], leastGap: number, pageWidth: number): number[] {
  const textWidth = Math.max(...lines.map(({ endX }) => endX)) - Math.min(...lines.map(({ x }) => x));
  const ofPaper = lines.length < LEAST_LINES ? 0 : pageWidth * LEAST_WIDTH.paper;
  const leastWidth = Math.max(textWidth * LEAST_WIDTH.text, ofPaper);
  const edges: number[] = [];
  let start = 0;
  for (const [index, line] of lines.entries()) {
    const next = lines[index + 1];
    if (next && Math.abs(line.y - next.y) <= line.height * leastGap) continue;
    const block = lines.slice(start, index + 1);
    const column = findColumn(block, lines);
    const edge = areVerses(block) ? Number.POSITIVE_INFINITY : findEdge(column ?? block);
    edges.push(...block.map(({ x }) => (column ? edge : Math.max(edge, x + leastWidth))));
    start = index + 1;
  }
  return edges;
}

/** Other lines end in the middle of a sentence now and then. A title may stand close above them. */
function areVerses(block: readonly Line[]): boolean {
  const height = block.at(-1)?.height ?? 0;
  const verses = block.filter((line) => line.height < height + 1);
  return verses.length >= LEAST_LINES && verses.every(({ text }) => /[，。；：！？、…]$/.test(text));
}

/** The lines of a block's column, where the page has several: they can be narrow. Beside the rows of a list stands nothing. */
function findColumn(block: readonly Line[], page: readonly Line[]): readonly Line[] | undefined {
  const [first, last] = [block[0], block.at(-1)];
  if (!first || !last) return undefined;
  const column = page.filter(({ x }) => Math.abs(x - first.x) < first.height * COLUMN_INDENT);
  const edge = findEdge(column);
  const isFull = ({ x, endX, height }: Line) =>
    endX - x > LEAST_FULL * height && Math.abs(edge - endX) < height / 2;
  const hasOthers = page.some(
    ({ x, y, endX }) => y <= first.y && y >= last.y && (x > edge || endX < first.x),
  );
  return hasOthers && column.filter(isFull).length >= LEAST_LINES ? column : undefined;
}

/** The widest lines may have run over it, as long addresses do. Where several end at the same place, that is the edge. */
function findEdge(block: readonly Line[]): number {
  const ends = block.map(({ endX }) => endX).sort((one, other) => other - one);
  const common = ends.find(
    (end, index) => index < ends.length / 4 && end - (ends[index + 1] ?? 0) < (block[0]?.height ?? 0) / 2,
  );
  return common ?? ends[0] ?? 0;
}

function joinLines(paragraph: string, line: string): string {
  if (!paragraph) return line;
  if (paragraph.endsWith('-') && /^[a-z]/.test(line)) return paragraph.slice(0, -1) + line;
  return CJK.test(paragraph.slice(-1) + line.charAt(0)) ? paragraph + line : `${paragraph} ${line}`;
}
