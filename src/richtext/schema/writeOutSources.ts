import { Fragment, type Node } from '@tiptap/pm/model';
import type { Transaction } from '@tiptap/pm/state';
import { textAttribute } from './attributes';
import { plainText } from './plainText';

/** Code holds nothing but text. What else stands in the chosen lines, as formulas and the targets of links do, would go. */
export function writeOutSources(tr: Transaction): void {
  const { doc, selection, steps } = tr;
  const before = steps.length;
  doc.nodesBetween(selection.from, selection.to, (block, position) => {
    if (!block.isTextblock) return;
    block.forEach((node, offset, index) => {
      const from = tr.mapping.slice(before).map(position + 1 + offset);
      if (node.isText) {
        const target = findLink(node);
        if (!target || target === node.text) return;
        // Of one link, a word in bold is a text of its own.
        if (findLink(block.maybeChild(index + 1)) !== target)
          tr.insertText(`](${target})`, from + node.nodeSize);
        if (findLink(block.maybeChild(index - 1)) !== target) tr.insertText('[', from);
      } else if (node.type.name !== 'hardBreak') {
        const source = plainText(Fragment.from(node));
        if (source) tr.replaceWith(from, from + node.nodeSize, doc.type.schema.text(source));
      }
    });
  });
}

function findLink(node: Node | null): string | undefined {
  const link = node?.marks.find(({ type }) => type.name === 'link');
  return link && textAttribute(link, 'href');
}
