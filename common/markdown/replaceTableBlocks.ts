/*
 * Walks the lines once, copies those outside table blocks and puts a single entry in place of each
 * closed block, so the result may have fewer entries than the input, some with line breaks in
 * them.
 */
import { parseTableBlockJson, TABLE_BLOCK_END, TABLE_BLOCK_START, type TableRows } from './tableBlocks';

/** `replace` is given the lines of each table block, and its rows. */
export function replaceTableBlocks(
  lines: readonly string[],
  replace: (block: string, rows: TableRows) => string,
): readonly string[] {
  const replaced: string[] = [];
  for (let at = 0; at < lines.length; at++) {
    const line = lines[at] ?? '';
    if (line.trim() !== TABLE_BLOCK_START) {
      replaced.push(line);
      continue;
    }
    let end = at + 1;
    while (end < lines.length && lines[end]?.trim() !== TABLE_BLOCK_END) end++;
    // Without a closing line the rest is copied as it stands, even if it holds further opening
    // lines.
    if (end === lines.length) return replaced.concat(lines.slice(at));
    const block = lines.slice(at, end + 1);
    const rows = parseTableBlockJson(block.slice(1, -1).join('\n'));
    const text = block.join('\n');
    replaced.push(rows ? replace(text, rows) : text);
    at = end;
  }
  return replaced;
}
