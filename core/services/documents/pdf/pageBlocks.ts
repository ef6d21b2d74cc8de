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
  const flush = () => {
    if (paragraph) blocks.push(escapeLine(paragraph));
    paragraph = '';
    previous = undefined;
  };
  for (const line of lines) {
    if (line.height >= bodyHeight * LEAST.heading && line.text.length <= LONGEST_HEADING) {
      flush();
      blocks.push(`${line.height >= bodyHeight * LEAST.title ? '#' : '##'} ${escapeInline(line.text)}`);
      continue;
    }
    if (previous && startsParagraph(line, previous, bodyHeight)) flush();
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

function joinLines(paragraph: string, line: string): string {
  if (!paragraph) return line;
  if (paragraph.endsWith('-') && /^[a-z]/.test(line)) return paragraph.slice(0, -1) + line;
  return CJK.test(paragraph.slice(-1) + line.charAt(0)) ? paragraph + line : `${paragraph} ${line}`;
}
