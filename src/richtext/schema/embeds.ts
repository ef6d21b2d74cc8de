/*
 * Builds embed nodes with one factory: each is a block without content that travels through HTML
 * as a div, with its data in attributes and a label computed from the node as its words.
 */
import { mergeAttributes, Node } from '@tiptap/core';
import type { Node as DocumentNode } from '@tiptap/pm/model';
import { htmlAttribute, textAttribute } from './attributes';

export const WhiteboardEmbed = createEmbedNode('whiteboardEmbed', 'whiteboard-embed');

export const WidgetEmbed = createEmbedNode('widgetEmbed', 'widget-embed').extend({
  // Without the attributes of the parent, a widget would lose its reference.
  addAttributes() {
    return { ...this.parent?.(), ...htmlAttribute('title', 'data-title') };
  },
});

/** What the card of an embed says, and the text of its stored link. */
export function embedLabel(node: DocumentNode): string {
  if (node.type.name === 'whiteboardEmbed') return '关联画布';
  // Brackets could break the text of a link, so a[b]c becomes "a b c" here and "abc" for a widget.
  if (node.type.name === 'todoListEmbed')
    return textAttribute(node, 'title').replace(/[\\[\]\r\n]/g, ' ') || '未命名';
  return textAttribute(node, 'title').replace(/[[\]]/g, '') || '组件';
}

function createEmbedNode(name: string, type: string): Node {
  return Node.create({
    name,
    priority: 1000,
    group: 'block',
    atom: true,
    draggable: true,
    addAttributes: () => htmlAttribute('reference', 'data-reference'),
    parseHTML: () => [{ tag: `div[data-type="${type}"][data-reference]` }],
    renderHTML: ({ node, HTMLAttributes }) => [
      'div',
      mergeAttributes(HTMLAttributes, { 'data-type': type, class: 'embed-card' }),
      embedLabel(node),
    ],
  });
}
