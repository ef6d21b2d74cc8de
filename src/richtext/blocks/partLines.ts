import type { Node } from '@tiptap/pm/model';
import { type Selection, TextSelection, type Transaction } from '@tiptap/pm/state';
import { partTag } from './calloutTags';
import { leaveLineBelow } from './leaveLineBelow';

/**
 * Lines that were pasted as text, or begun with Shift+Enter, share a paragraph. What is made of some of them leaves the others
 * alone: `each` that is selected becomes a paragraph of its own, or they do `together`. Answers whether there was anything to part.
 */
export function partLines(tr: Transaction, way: 'each' | 'together'): boolean {
  leaveLineBelow(tr);
  const { selection } = tr;
  let { from, to } = selection;
  const breaks: number[] = [];
  tr.doc.nodesBetween(from, to, (node, position) => {
    if (node.type.name === 'paragraph') breaks.push(...findBreaks(node, position, selection, way));
    // An item is one thing already, and cells hold nothing but words.
    return !/^(?:listItem|taskItem|table)$/.test(node.type.name);
  });
  // From the last, so that the positions of the others hold.
  for (const position of breaks.reverse()) {
    const before = tr.steps.length;
    tr.delete(position, position + 1).split(position);
    const change = tr.mapping.slice(before);
    from = change.map(from, position < selection.from ? 1 : -1);
    to = change.map(to, position < selection.to ? 1 : -1);
  }
  if (breaks.length > 0) {
    tr.setSelection(TextSelection.create(tr.doc, from, to));
    leaveLineBelow(tr);
  }
  return partTag(tr) || breaks.length > 0;
}

function findBreaks(
  paragraph: Node,
  position: number,
  { from, to, empty }: Selection,
  way: string,
): number[] {
  const breaks: number[] = [];
  paragraph.forEach((node, offset) => {
    if (node.type.name === 'hardBreak') breaks.push(position + 1 + offset);
  });
  const first = breaks.filter((one) => one < from).length;
  // A line at whose very start the selection ends is not meant.
  const last = Math.max(first, breaks.filter((one) => one < (empty ? to : to - 1)).length);
  return breaks.filter(
    (_one, index) =>
      index === first - 1 || index === last || (way === 'each' && index >= first && index < last),
  );
}
