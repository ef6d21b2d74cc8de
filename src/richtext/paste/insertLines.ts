import { Fragment, type Node, type ResolvedPos, Slice } from '@tiptap/pm/model';
import type { Selection, Transaction } from '@tiptap/pm/state';
import { leaveSelectedLine } from '../blocks/leaveLineBelow';
import { isList } from '../bridge/writing/listRules';
import { hiddenLength, readCalloutTag } from '../extensions/calloutDecoration';
import { beginsLine, type CutEnds, endsLine, isBreak, withoutLineBelow } from './cutEnds';
import { fitIntoCell } from './fitIntoCell';
import { findLastEnd, placeLines } from './placeLines';

/** Puts blocks in the place of the selection: whole lines between those that are there, and words among others. */
export function insertLines(tr: Transaction, given: Slice, cut: CutEnds): void {
  const slice = fitIntoCell(given, tr.selection.$from);
  if (!fitLines(tr, slice, cut)) tr.replaceSelection(slice);
}

/** Likewise. Answers whether they have gone in, and not where the editor's own way will do. */
export function fitLines(tr: Transaction, slice: Slice, cut: CutEnds): boolean {
  const content = hiddenLength(tr.selection.$from) > 0 ? withoutBox(slice.content) : slice.content;
  const lines = findWholeLines(tr.selection, content, cut);
  const words = lines ? undefined : findWords(tr.selection, slice, content, cut);
  if (lines) placeLines(tr, lines);
  else if (leaveSelectedLine(tr) || words) tr.replaceSelection(words ?? slice);
  else return false;
  return true;
}

/**
 * Whole lines were copied with the start of the next one, or are several that come in at the edge of a line. Paragraphs that were
 * copied without their last break go on in the text at the caret. In code all are text.
 */
function findWholeLines({ $from, $to }: Selection, content: Fragment, cut: CutEnds): Fragment | undefined {
  const line = $from.parent;
  const isBesideCode =
    line.type.spec.code && content.firstChild?.type !== line.type && isAtEdgeOf($from, line);
  if (!line.isTextblock || content.firstChild?.isInline || (line.type.spec.code && !isBesideCode))
    return undefined;
  const parted = partLastBreak(content);
  const lines = withoutLineBelow(parted);
  // What is left of a callout takes in again what was cut from it.
  const first = content.firstChild;
  const kept = first && readCalloutTag(first) ? content : lines;
  const isLeft = hiddenLength($from) > 0 && findLastEnd($from) === undefined;
  if (isLeft && kept.childCount > 1 && first?.type.name === 'blockquote') return undefined;
  if (!lines.eq(parted)) {
    const staySoft = $from.sameParent($to) && parted !== content && fitSoftLines($from, content, cut);
    return cut.start || cut.end || staySoft ? undefined : lines;
  }
  if (countLines(content.content) < 2) return undefined;
  const isText = [line, content.firstChild].every((one) => one?.type.name === 'paragraph');
  const isAtEdge = (beginsLine($from) && !cut.end) || (endsLine($to) && !cut.start && !isText);
  return isAtEdge ? lines : undefined;
}

function isAtEdgeOf({ parentOffset }: ResolvedPos, { content }: Node): boolean {
  return parentOffset === 0 || parentOffset === content.size;
}

/** Nothing where the slice fits as it is. */
function findWords(
  { empty, $from: $at }: Selection,
  slice: Slice,
  copied: Fragment,
  cut: CutEnds,
): Slice | undefined {
  const softLines = empty ? fitSoftLines($at, copied, cut) : undefined;
  if (softLines) return new Slice(softLines, 1, 1);
  const words = $at.parentOffset > 0 ? withoutTag(copied) : copied;
  if (words === slice.content) return undefined;
  const { openStart, openEnd } = copied === slice.content ? slice : Slice.maxOpen(copied, false);
  return new Slice(words, openStart, openEnd);
}

/** Whole lines of one paragraph stay such in another one. Behind a line they begin below it. Nothing for anything else. */
function fitSoftLines($at: ResolvedPos, content: Fragment, cut: CutEnds): Fragment | undefined {
  const { parent, nodeBefore, nodeAfter } = $at;
  const lines = content.childCount === 1 ? content.firstChild : null;
  if (!isBreak(lines?.lastChild) || lines?.type !== parent.type) return undefined;
  if (isList($at.node(-2)) && !(nodeBefore && nodeAfter)) return undefined;
  if (!endsLine($at) || (cut.start && !beginsLine($at))) return content;
  const words = lines.content.cut(0, lines.content.size - 1);
  return Fragment.from(
    lines.copy(beginsLine($at) ? words : lines.content.cut(lines.content.size - 1).append(words)),
  );
}

/** Elsewhere they are paragraphs. */
function partLastBreak(content: Fragment): Fragment {
  const last = content.lastChild;
  if (!last?.isTextblock || !(isBreak(last.lastChild) || isLineOfCode(last))) return content;
  const words = last.cut(0, last.content.size - 1);
  return content.replaceChild(content.childCount - 1, words).addToEnd(last.copy());
}

function isLineOfCode({ type, textContent }: Node): boolean {
  return Boolean(type.spec.code) && /[^\n]\n$/.test(textContent);
}

/** Behind other words, or in a callout, that of a copied callout would be text. */
function withoutTag(content: Fragment): Fragment {
  const quote = content.firstChild;
  const tag = quote?.type.name === 'blockquote' ? readCalloutTag(quote) : undefined;
  const line = quote?.firstChild;
  return tag && line
    ? content.replaceChild(0, quote.copy(quote.content.replaceChild(0, line.cut(tag.length))))
    : content;
}

/** The lines of a callout go into the first one of another. */
function withoutBox(content: Fragment): Fragment {
  const words = withoutTag(content);
  return words !== content && words.childCount === 1 ? words.child(0).content : content;
}

function countLines(nodes: readonly Node[]): number {
  const count = (node: Node): number => {
    if (node.type.spec.code) return node.textContent.split('\n').length;
    if (node.isTextblock) return 1 + node.children.filter(isBreak).length;
    return node.isLeaf ? 1 : countLines(node.children);
  };
  return nodes.reduce((all, node) => all + count(node), 0);
}
