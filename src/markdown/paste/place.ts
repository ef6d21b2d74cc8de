/** Where in a text something will go. What is selected there gives way to it. */
export interface Place {
  readonly start: number;
  readonly end: number;
}

/**
 * Finds the place again after an edit, for a text that takes a while to come. A selection that the edit has touched no
 * longer gives way: the user has written in it.
 */
export function movePlace(place: Place, before: string, after: string): Place {
  const { start, end } = place;
  const { from, to, growth } = findEdit(before, after);
  if (end <= from) return place;
  if (start >= to) return { start: start + growth, end: end + growth };
  const position = start <= from ? start : to + growth;
  return { start: position, end: position };
}

/** Compared as a whole first: this runs for each key, also in a text of a million characters. */
const BLOCK = 4096;

/** The stretch of `before` that was replaced, and by how much it grew. */
export function findEdit(before: string, after: string) {
  const shorter = Math.min(before.length, after.length);
  let from = 0;
  while (from + BLOCK <= shorter && after.startsWith(before.slice(from, from + BLOCK), from)) from += BLOCK;
  while (from < shorter && before[from] === after[from]) from += 1;
  let kept = 0;
  const lastBlock = () => before.slice(before.length - kept - BLOCK, before.length - kept);
  while (kept + BLOCK <= shorter - from && after.endsWith(lastBlock(), after.length - kept)) kept += BLOCK;
  while (kept < shorter - from && before.at(-1 - kept) === after.at(-1 - kept)) kept += 1;
  return { from, to: before.length - kept, growth: after.length - before.length };
}

export function insertAt({ start, end }: Place, text: string, inserted: string): string {
  return text.slice(0, start) + inserted + text.slice(end);
}
