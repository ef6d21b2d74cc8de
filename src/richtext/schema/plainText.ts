import type { Fragment, Node } from '@tiptap/pm/model';
import { textAttribute } from './attributes';

/** For places that hold nothing but text: blocks stand on lines of their own, formulas and HTML as their source. */
export function plainText(content: Fragment): string {
  return content.textBetween(0, content.size, '\n', leafText);
}

function leafText(node: Node): string {
  switch (node.type.name) {
    case 'hardBreak':
      return '\n';
    case 'inlineMath':
    case 'blockMath':
      return `$${textAttribute(node, 'latex')}$`;
    case 'image':
      return textAttribute(node, 'alt');
    default:
      return textAttribute(node, 'source');
  }
}
