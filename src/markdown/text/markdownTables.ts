import { rowsToMarkdownTable } from '../../../common/markdown/rowsToMarkdownTable';

const LINE_BREAK = /\r\n|\r|\n/;

/** What a spreadsheet puts on the clipboard. Trailing empty cells may be missing, so rows differ by one column at most. */
export function isTabSeparatedTable(text: string): boolean {
  if (!text.includes('\t') || isIndented(text)) return false;
  const widths = splitCells(text).map((row) => row.length);
  const [first = 0] = widths;
  return widths.length >= 2 && widths.every((width) => width >= 2 && Math.abs(width - first) <= 1);
}

/** Code that is indented by tabs has them in each of its lines, too. */
function isIndented(text: string): boolean {
  return !/^[^\t\r\n]/m.test(text);
}

export function tabTextToMarkdownTable(text: string): string {
  return rowsToMarkdownTable(splitCells(text));
}

function splitCells(text: string): string[][] {
  const lines = text.split(LINE_BREAK);
  const end = lines.findLastIndex((line) => line !== '') + 1;
  return lines.slice(0, end).map((line) => line.split('\t'));
}
