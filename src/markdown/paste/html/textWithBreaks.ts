import { isBlockElement } from './blockElements';

/** The text of an element, with `lineBreak` wherever a browser begins a new line. */
export function textWithBreaks(parent: Node, lineBreak: string): string {
  let text = '';
  let isBehindBlock = false;
  for (const child of parent.childNodes) {
    const isBlock = isBlockElement(child);
    const own = textOf(child, lineBreak);
    if (own === '') continue;
    if (text !== '' && (isBlock || isBehindBlock)) text += lineBreak;
    // The last break of a block ends its last line and begins no other.
    text += isBlock && own.endsWith(lineBreak) ? own.slice(0, -lineBreak.length) : own;
    isBehindBlock = isBlock;
  }
  return text;
}

function textOf(node: Node, lineBreak: string): string {
  if (node instanceof Text) return node.data;
  if (!(node instanceof Element)) return '';
  return node.localName === 'br' ? lineBreak : textWithBreaks(node, lineBreak);
}
