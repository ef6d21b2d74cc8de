/** The first row is the header. Shorter rows are filled up with empty cells. */
export function rowsToMarkdownTable(rows: readonly (readonly unknown[])[]): string {
  const width = rows.reduce((widest, row) => Math.max(widest, row.length), 0);
  if (width === 0) return '';
  const [header = '', ...body] = rows.map((row) =>
    toLine(Array.from({ length: width }, (_, at) => escapeTableCell(row[at]))),
  );
  return [header, toLine(Array(width).fill('---')), ...body].join('\n');
}

function escapeTableCell(value: unknown): string {
  return String(value ?? '')
    .replaceAll('|', '\\|')
    .replace(/\s+/g, ' ')
    .trim();
}

function toLine(cells: readonly string[]): string {
  return `| ${cells.join(' | ')} |`;
}
