import type { Range } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';

/** Whether what an input rule matched is text alone, and none of it code. Other nodes there would be swallowed. */
export function isPlainRange(doc: Node, { from, to }: Range): boolean {
  if (from < 0 || !doc.resolve(from).sameParent(doc.resolve(to))) return false;
  let isPlain = true;
  doc.nodesBetween(from, to, (node) => {
    if (node.isInline && (!node.isText || node.marks.some(({ type }) => type.spec.code))) isPlain = false;
  });
  return isPlain;
}
