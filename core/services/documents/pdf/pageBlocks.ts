import { escapeInline, escapeLine } from '../textUtils';
import type { Line } from './pageLines';
import { CJK } from './textPiece';

/** In heights of the body text; the gap in heights of the line above it. */
const LEAST = { title: 1.8, heading: 1.35, gap: 1.8, indent: 1.5 } as const;
const LONGEST_HEADING = 80;

/** The height of most of the text. */
export function findBodyHeight(lines: readonly Line[]): number {
  const heights = lines.map(({ height }) => height).sort((a, b) => a - b);
  return heights[Math.floor(heights.length / 2)] ?? 0;
}

/** The headings and paragraphs of one page, as Markdown. */
export function pageBlocks(lines: readonly Line[], bodyHeight: number): string[] {
  const blocks: string[] = [];
  let paragraph = '';
  let previous: Line | undefined;
  const edges = findEdges(lines);
  const flush = () => {
    if (paragraph) blocks.push(escapeLine(paragraph));
    paragraph = '';
    previous = undefined;
  };
  for (const [index, line] of lines.entries()) {
    if (line.height >= bodyHeight * LEAST.heading && line.text.length <= LONGEST_HEADING) {
      flush();
      blocks.push(`${line.height >= bodyHeight * LEAST.title ? '#' : '##'} ${escapeInline(line.text)}`);
      continue;
    }
    const isNew = previous && startsParagraph(line, previous, bodyHeight);
    if (isNew || isNextItem(line, paragraph) || endsEarly(previous, line, edges[index])) flush();
    paragraph = joinLines(paragraph, line.text);
    previous = line;
  }
  flush();
  return blocks;
}

function startsParagraph(line: Line, previous: Line, bodyHeight: number): boolean {
  const isApart = Math.abs(previous.y - line.y) > previous.height * LEAST.gap;
  return isApart || line.x - previous.x > bodyHeight * LEAST.indent;
}

const ITEM = /^\(?(\d{1,2})[.)、]/;
const BULLET = /^[•▪◦‣●○■]/;

function isNextItem({ text }: Line, paragraph: string): boolean {
  const number = Number(ITEM.exec(text)?.[1]);
  // Any other number may well be a part of the sentence.
  return BULLET.test(text) || number === 1 || number === Number(ITEM.exec(paragraph)?.[1]) + 1;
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

/** How much of a page a line is sure to have, whatever the lines around it take. */
const LEAST_WIDTH = 0.4;

/** For each line, how far the text around it reaches to the right. A page may have columns. */
function findEdges(lines: readonly Line[]): number[] {
  const pageWidth = Math.max(...lines.map(({ endX }) => endX)) - Math.min(...lines.map(({ x }) => x));
  const edges: number[] = [];
  let start = 0;
  for (const [index, line] of lines.entries()) {
    const next = lines[index + 1];
    if (next && Math.abs(line.y - next.y) <= line.height * LEAST.gap) continue;
    const block = lines.slice(start, index + 1);
    const edge = findEdge(block);
    edges.push(...block.map(({ x }) => Math.max(edge, x + pageWidth * LEAST_WIDTH)));
    start = index + 1;
  }
  return edges;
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
