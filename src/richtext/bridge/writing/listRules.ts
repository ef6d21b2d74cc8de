import type { Node } from '@tiptap/pm/model';
import { isEmptyParagraph } from '../isEmptyParagraph';

export interface WrittenBlock {
  readonly node: Node;
  readonly text: string;
}

/** A picture and the text that touches it are read as one paragraph, in which these could find a partner. */
const REACHES_OUT = /==|\+\+|\{|\[\[|^\\\n|\\$/;

export function isList(node: Node | undefined): boolean {
  return node?.type.name.endsWith('List') ?? false;
}

/** Pasted HTML may name a start that Markdown can't write. */
export function firstNumber({ attrs: { start } }: Node): number {
  return Number.isInteger(start) && start >= 0 && start < 900_000_000 ? start : 1;
}

/** The bullet of a written list, or the sign behind its numbers. */
export function readListSign(text: string): string | undefined {
  const [, bullet, sign] = /^ {0,3}(?:([-+*])|\d+([.)]))(?:\s|$)/.exec(text) ?? [];
  return bullet ?? sign;
}

/** Two lists with the same sign, one below the other, are one list to Markdown. */
export function chooseListSign(list: Node, taken: readonly (string | undefined)[]): string {
  const [usual = '-', ...others] = list.type.name === 'orderedList' ? ['.', ')'] : ['-', '*', '+'];
  return [usual, ...others].find((sign) => !taken.includes(sign)) ?? usual;
}

/** Tasks and other items of one tight list, which the editor holds as two lists. */
export function isOneMixedList(above: Node, below: Node): boolean {
  const isRun = ({ type, attrs }: Node) => /^(?:bullet|task)List$/.test(type.name) && attrs.tight;
  return above.type !== below.type && isRun(above) && isRun(below);
}

/** Whether two blocks of an item stay two without a blank line between them. */
export function mayTouch(upper: WrittenBlock, lower: WrittenBlock): boolean {
  const [above, below] = [upper.node, lower.node];
  if (isText(above) && isText(below)) {
    return (
      !(above.isTextblock && below.isTextblock) && ![upper, lower].some(({ text }) => REACHES_OUT.test(text))
    );
  }
  const isClosed = /^(?:heading|codeBlock|blockMath|horizontalRule)$/.test(above.type.name);
  const isOpen =
    isText(above) || isList(above) || (above.type.name === 'blockquote' && above.type !== below.type);
  // A formula ends no list or quote above it.
  const isFormula = below.type.name === 'blockMath';
  return isClosed || (isOpen && interruptsText(below) && (!isFormula || isText(above)));
}

/**
 * A line that begins with a tag may draw all that follows into a block of HTML. The link to a list of todos shows that list only
 * where it is alone in its paragraph.
 */
function isText({ type, firstChild }: Node): boolean {
  if (type.name === 'paragraph') return firstChild?.type.name !== 'verbatimInline';
  return /^(?:image|whiteboardEmbed|widgetEmbed)$/.test(type.name);
}

function interruptsText(node: Node): boolean {
  if (!isList(node))
    return /^(?:heading|codeBlock|blockMath|blockquote|horizontalRule)$/.test(node.type.name);
  const first = node.child(0).children.find((block) => !isEmptyParagraph(block));
  const hasFirstLine = node.type.name === 'taskList' || (first !== undefined && first.type.name !== 'table');
  return hasFirstLine && firstNumber(node) === 1;
}
