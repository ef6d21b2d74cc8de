import { replaceTableBlocks } from '../../../common/markdown/replaceTableBlocks';
import type { TableCell } from '../../../common/markdown/tableBlocks';
import { withoutFrontMatter } from '../../../common/markdown/withoutFrontMatter';

/** In this order: a callout stands inside a quote, a task behind a bullet. */
const LINE_MARKERS = [
  /^[ \t]*>+[ \t]?/, // quote
  /^[ \t]*\[![\w-]+\][+-]?[ \t]*/, // callout
  /^[ \t]*:{3,}[ \t]*[\w-]*/, // container
  /^[ \t]*[-*+][ \t]+\[[ xX]\][ \t]+/, // task
  /^[ \t]*[-*+][ \t]+/, // bullet
  /^[ \t]*\d+[.)][ \t]+/, // number
  /^[ \t]*#{1,6}[ \t]+/, // heading
] as const;

/**
 * The text of Markdown blocks without their markers, still in lines. Code and formulas leave a word in their place, and the fields of a
 * note nothing.
 */
export function replaceMarkdownBlocks(markdown: string): string {
  const lines = withoutFrontMatter(markdown).replace(/\r\n?/g, '\n').split('\n');
  return replaceTableBlocks(lines, (_block, rows) => rows.map(joinTexts).join('\n'))
    .join('\n')
    .replace(/```.*?(?:```|$)/gs, '\n【代码】\n')
    .replace(/~~~.*?(?:~~~|$)/gs, '\n【代码】\n')
    .replace(/\$\$.*?\$\$/gs, '\n【公式】\n')
    .split('\n')
    .map(readLine)
    .join('\n');
}

/** Of a row in a table with merged cells. */
function joinTexts(row: readonly TableCell[]): string {
  return row.map(({ text }) => text).join('  ');
}

function readLine(line: string): string {
  if (line === '' || isTableSeparator(line)) return '';
  const text = isTableRow(line) ? joinCells(line) : line;
  if (isThematicBreak(text)) return '';
  return LINE_MARKERS.reduce((rest, marker) => rest.replace(marker, ''), text);
}

export function isTableSeparator(line: string): boolean {
  if (!/^[-:| \t]+$/.test(line)) return false;
  const cells = line
    .trim()
    .replace(/^\||\|$/g, '')
    .split('|');
  return cells.length > 1 && cells.every((cell) => /^(?:-{3,}|:-+|:?-+:)$/.test(cell.trim()));
}

export function isTableRow(line: string): boolean {
  const row = line.trim();
  return row.startsWith('|') && row.endsWith('|');
}

function joinCells(row: string): string {
  const cells = row.split('|').map((cell) => cell.trim());
  return cells.filter((cell) => cell !== '').join('  ');
}

/** Three marks or more, which may differ. */
function isThematicBreak(line: string): boolean {
  return /^[-*_ \t]+$/.test(line) && line.replace(/[ \t]+/g, '').length >= 3;
}
