import type { Range } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';
import type { PluginSpec, Transaction } from '@tiptap/pm/state';
import { Mapping, StepMap } from '@tiptap/pm/transform';
import { type Decoration, DecorationSet } from '@tiptap/pm/view';
import { changedRange, nodesAround } from './changedRange';

/** What it answers lies on the block or inside it. */
type Decorate = (block: Node, position: number) => readonly Decoration[];

/** The state of a plugin that dresses the blocks of one type. After a change only the blocks in it are looked at. */
export function blockDecorations(
  type: string,
  decorate: Decorate,
): NonNullable<PluginSpec<DecorationSet>['state']> {
  const collect = (doc: Node, { from, to }: Range) => {
    const found: (readonly Decoration[])[] = [];
    doc.nodesBetween(from, to, (node, position) => {
      if (node.type.name === type) found.push(decorate(node, position));
      return !node.isTextblock;
    });
    return found.flat();
  };
  return {
    init: (_config, { doc }) => DecorationSet.create(doc, collect(doc, { from: 0, to: doc.content.size })),
    apply(tr, known) {
      if (!tr.docChanged) return known;
      const range = touchedBlocks(tr, type);
      if (!range) return known.map(tr.mapping, tr.doc);
      // As if the blocks had been replaced: `remove` would compare each decoration with all others.
      const size = range.to - range.from;
      const mapping = new Mapping([...tr.mapping.maps, new StepMap([range.from, size, size])]);
      return known.map(mapping, tr.doc).add(tr.doc, collect(tr.doc, range));
    },
  };
}

/** Text blocks count whole too: one may have taken in the text of a dressed block. */
function touchedBlocks(tr: Transaction, type: string): Range | undefined {
  // The steps don't tell of changed attributes, and a comparison not of content that was replaced by its equal.
  const ranges = [tr.changedRange(), changedRange(tr.before, tr.doc)].flatMap((range) => range ?? []);
  if (ranges.length === 0) return undefined;
  let from = Math.min(...ranges.map((range) => range.from));
  let to = Math.max(...ranges.map((range) => range.to));
  nodesAround(tr.doc, { from, to }, (node, position) => {
    if (node.type.name !== type && !node.isTextblock) return true;
    from = Math.min(from, position);
    to = Math.max(to, position + node.nodeSize);
    return false;
  });
  return { from, to: Math.min(to, tr.doc.content.size) };
}
