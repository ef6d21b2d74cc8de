import { mergeAttributes, Node } from '@tiptap/core';
import { htmlAttribute, textAttribute } from './attributes';

/** Lines that the editor has no node for: HTML, front matter, link definitions, the edges of a container. */
export const VerbatimBlock = createVerbatimNode('verbatimBlock', 'div', 'verbatim-block');

/** A tag or comment inside a line. */
export const VerbatimInline = createVerbatimNode('verbatimInline', 'span', 'verbatim-inline');

/** It shows its `source` as text, never as HTML, and is stored as it came. */
function createVerbatimNode(name: string, tag: 'div' | 'span', type: string): Node {
  const inline = tag === 'span';
  return Node.create({
    name,
    group: inline ? 'inline' : 'block',
    inline,
    atom: true,
    addAttributes: () => htmlAttribute('source', 'data-source'),
    parseHTML: () => [{ tag: `${tag}[data-type="${type}"][data-source]` }],
    renderHTML: ({ node, HTMLAttributes }) => [
      tag,
      mergeAttributes(HTMLAttributes, { 'data-type': type, class: type, spellcheck: 'false' }),
      textAttribute(node, 'source'),
    ],
    renderText: ({ node }) => textAttribute(node, 'source'),
  });
}
