const KEY = /^[^\s:#-][^:]*:(?:\s|$)/;
/** An item, a comment, the end of a list or record, or what goes on from the line above. */
const OTHER_LINE = /^(?:[-#\]}\s]|$)/;
/** A field that has a value can't have a list as well. */
const LIST_BELOW_VALUE = /^[^\s:#-][^:\n]*:[ \t]+[^\s#].*\n(?:[ \t\r]*\n)*-/m;

/** Whether the lines between two of hyphens are the fields of front matter, not text between two dividers. */
export function holdsFields(block: string): boolean {
  if (!block.trim()) return true;
  if (LIST_BELOW_VALUE.test(block)) return false;
  const lines = block.split('\n');
  const first = lines.find((line) => !line.startsWith('#')) ?? '';
  return KEY.test(first) && lines.every((line) => KEY.test(line) || OTHER_LINE.test(line));
}
