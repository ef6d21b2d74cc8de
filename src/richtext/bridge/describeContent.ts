/*
 * Rewrites blocks so that they make sense outside a note. The walk goes from the top down: a node
 * that describeNode has an answer for is replaced whole, and the others are copied with their
 * children described in turn. Tables are split and callouts named last, on content that is already
 * described.
 */
import { Fragment, type Node } from '@tiptap/pm/model';
import { textAttribute } from '../schema/attributes';
import { describeNode } from './describeNode';
import { describeTag } from './describeTag';
import { partCells } from './writing/writeTable';

/** What only a note can show, in words, and the merged cells of tables each by itself. */
export function describeContent(content: Fragment): Fragment {
  return Fragment.fromArray(
    content.content.flatMap((node) => {
      const words = describeNode(node);
      // An empty fragment is an answer too and removes the node. Only undefined lets the checks
      // below run.
      if (words) return words.content;
      if (node.type.name === 'image') return /^https?:/i.test(textAttribute(node, 'src')) ? node : [];
      if (node.isLeaf) return node;
      const described = node.copy(describeContent(node.content));
      if (node.type.name === 'table') return partCells(described);
      return node.type.name === 'blockquote' ? nameCallout(described) : described;
    }),
  );
}

function nameCallout(quote: Node): Node {
  const line = quote.firstChild;
  const [first, next] = line?.children ?? [];
  // Anything but a line break behind the first text counts as a title, so a tag followed by bold
  // words gets the sign without the name.
  const found = first?.text && describeTag(first.text, next !== undefined && next.type.name !== 'hardBreak');
  if (!line || !found) return quote;
  const words = quote.type.schema.text(found.words + first.text.slice(found.tag.length), first.marks);
  return quote.copy(quote.content.replaceChild(0, line.copy(line.content.replaceChild(0, words))));
}
