import { escapeInline } from '../../../../common/markdown/plainText';

type CellValue = string | number | boolean | null | undefined;

/** The first row is the header. Blank rows, and blank columns at the end, are left out. */
export function markdownTable(rows: readonly (readonly CellValue[])[]): string {
  const width = rows.reduce((most, row) => Math.max(most, row.findLastIndex(isFilled) + 1), 0);
  const [head, ...body] = rows.filter((row) => row.some(isFilled));
  if (!head) return '';
  const columns = Array.from({ length: width }, (_, column) => column);
  const writeRow = (row: readonly CellValue[]) =>
    `| ${columns.map((column) => (isFilled(row[column]) ? cellText(row[column]) : ' ')).join(' | ')} |`;
  return [head, columns.map(() => '---'), ...body].map(writeRow).join('\n');
}

/** For cells of plain text, where `List<T>` would else be taken for a tag and lose its end. */
export function plainTextTable(rows: readonly (readonly string[])[]): string {
  return markdownTable(rows.map((row) => row.map(escapeInline)));
}

function isFilled(value: CellValue): boolean {
  return String(value ?? '').trim() !== '';
}

function cellText(value: CellValue): string {
  return String(value)
    .replace(/\r\n?|\n/g, '<br>')
    .replaceAll('|', '\\|')
    .trim();
}
