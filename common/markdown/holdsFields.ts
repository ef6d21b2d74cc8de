const KEY = /^[^\s:#-][^:]*:(?:\s|$)/;
/** An item, a comment, the end of a list or record, or what goes on from the line above. */
const OTHER_LINE = /^(?:[-#\]}\s]|$)/;

/** Whether the lines between two of hyphens are the fields of front matter, not text between two dividers. */
export function holdsFields(block: string): boolean {
  if (!block.trim()) return true;
  const lines = block.split('\n');
  const first = lines.find((line) => !line.startsWith('#')) ?? '';
  return KEY.test(first) && lines.every((line) => KEY.test(line) || OTHER_LINE.test(line));
}
