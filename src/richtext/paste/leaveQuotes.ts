import { Fragment, type Node, type ResolvedPos, Slice } from '@tiptap/pm/model';
import { isList } from '../bridge/writing/listRules';
import { readCalloutTag } from '../extensions/calloutDecoration';
import { withoutLineBelow } from './cutEnds';
import { findLastEnd } from './placeLines';

/** An item can't begin with a list. Behind its words the view has put those of a page into quotes. */
export function leaveMadeQuotes(slice: Slice, $at: ResolvedPos): Slice {
  const isMade = (node: Node) => isQuote(node) && node.children.every(isList);
  const { content } = slice.content;
  if (!isList($at.node(-2)) || !content.some(isMade)) return slice;
  const blocks = content.flatMap((node) => (isMade(node) ? node.children : node));
  return Slice.maxOpen(Fragment.from(blocks), false);
}

/** Lines that were copied out of a quote come with it. In another one, or at another place of it, they are lines of that. */
export function leaveOwnQuote(slice: Slice, $from: ResolvedPos, $to: ResolvedPos): Slice {
  const { content, openStart, openEnd } = slice;
  const quote = content.firstChild;
  const isAlone = withoutLineBelow(content).childCount === 1;
  if (!quote || !isQuote(quote) || !isAlone || readCalloutTag(quote) || !isInQuote($from, $to)) return slice;
  const below = content.cut(quote.nodeSize);
  return new Slice(
    quote.content.append(below),
    Math.max(0, openStart - 1),
    below.size > 0 ? openEnd : Math.max(0, openEnd - 1),
  );
}

function isInQuote($from: ResolvedPos, $to: ResolvedPos): boolean {
  const end = findLastEnd($to);
  const last = end === undefined ? null : $to.doc.resolve(end).nodeBefore;
  // Pasted once more, they go behind the quote in which they have come.
  if (last && isQuote(last)) return false;
  for (let depth = $from.sharedDepth($to.pos); depth > 0; depth--)
    if (isQuote($from.node(depth))) return true;
  return false;
}

function isQuote({ type }: Node): boolean {
  return type.name === 'blockquote';
}
