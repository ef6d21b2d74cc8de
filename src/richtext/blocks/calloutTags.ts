import type { Transaction } from '@tiptap/pm/state';
import { hiddenLength, readCalloutTag } from '../extensions/calloutDecoration';

/** In a list, a heading or code the tag of a callout would be text. It stays in a line of its own. Answers whether there is one. */
export function partTag(tr: Transaction): boolean {
  const { $from } = tr.selection;
  const hidden = hiddenLength($from);
  if (hidden > 0) tr.split($from.start() + hidden);
  return hidden > 0;
}

/** Lines that the change takes out of a callout leave its tag to those that stay. */
export function withoutTags(tr: Transaction, change: () => boolean): boolean {
  const tags: { readonly start: number; readonly end: number; readonly length: number }[] = [];
  tr.doc.nodesBetween(tr.selection.from, tr.selection.to, (node, position) => {
    const tag = node.type.name === 'blockquote' ? readCalloutTag(node) : undefined;
    if (tag) tags.push({ start: position + 2, end: position + node.nodeSize, length: tag.length });
    return !node.isTextblock;
  });
  const before = tr.steps.length;
  const hasChanged = change();
  const mapping = tr.mapping.slice(before);
  // From the last, so that the positions of the others hold.
  for (const { start, end, length } of tags.reverse()) {
    const $line = tr.doc.resolve(mapping.map(start));
    if (hiddenLength($line) > 0) continue;
    const tag = $line.parent.content.cut(0, length);
    const below = $line.after();
    const rest = tr.doc.nodeAt(below);
    if (rest?.type.name === 'blockquote' && below + rest.nodeSize === mapping.map(end)) {
      const isText = rest.firstChild?.type.name === 'paragraph';
      tr.insert(below + (isText ? 2 : 1), isText ? tag : tr.doc.type.schema.node('paragraph', null, tag));
    }
    tr.delete($line.pos, $line.pos + length);
  }
  return hasChanged;
}
