import type { Range } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';

/** Where a document differs from an earlier one. Blocks that they share are passed over without a look inside. */
export function changedRange(before: Node, after: Node): Range | undefined {
  const start = before.content.findDiffStart(after.content);
  if (start === null) return undefined;
  const ends = before.content.findDiffEnd(after.content) ?? { a: start, b: start };
  // Where text repeats, the search from the end runs past the one from the start.
  const overlap = Math.max(0, start - Math.min(ends.a, ends.b));
  return { from: start - overlap, to: ends.b + overlap };
}

/** Also visits the nodes that only touch the range: a deletion leaves an empty one. */
export function nodesAround(
  doc: Node,
  { from, to }: Range,
  visit: (node: Node, position: number) => boolean,
): void {
  doc.nodesBetween(Math.max(0, from - 1), Math.min(doc.content.size, to + 1), visit);
}
