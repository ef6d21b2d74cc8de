import { Fragment, type Node, type NodeType, type ResolvedPos, Slice } from '@tiptap/pm/model';
import { type Selection, TextSelection, type Transaction } from '@tiptap/pm/state';
import { restOfList } from '../blocks/selectedBlocks';
import { findBox } from '../blocks/takeBoxes';
import { isList } from '../bridge/writing/listRules';
import { hiddenLength, readCalloutTag } from '../extensions/calloutDecoration';
import { type CutEnds, isBreak, withoutLineBelow } from './cutEnds';

/** Puts blocks in the place of the selection. */
export function insertLines(tr: Transaction, slice: Slice, cut: CutEnds): void {
  tr.replaceSelection(fitLines(tr, slice, cut) ?? slice);
}

/**
 * Several lines that come in at the edge of another one stay lines of their own: a chapter that is put before a heading must
 * not draw that into its last paragraph. Only a part of a line goes on in the text at the caret, as do paragraphs that are added
 * to one without their last break. Leads the caret to their place, and answers what goes there. Nothing where the slice fits as
 * it is.
 */
export function fitLines(tr: Transaction, slice: Slice, cut: CutEnds): Slice | undefined {
  const { empty, $from: $at } = tr.selection;
  const copied = empty && hiddenLength($at) > 0 ? withoutBox(slice.content) : slice.content;
  const softLines = empty ? fitSoftLines($at, copied, cut) : undefined;
  if (softLines) return new Slice(softLines, 1, 1);
  const content = empty ? asItems($at, partLastBreak(copied)) : copied;
  const fillsLine = empty && $at.parent.content.size === 0 && bringsBreak(content);
  if (fillsLine || makeRoom(tr, content, cut)) return Slice.maxOpen(withoutLineBelow(content), false);
  const { openStart, openEnd } = content === slice.content ? slice : Slice.maxOpen(content, false);
  const words = tr.selection.$from.parentOffset > 0 ? withoutTag(content) : content;
  return words === slice.content ? undefined : new Slice(words, openStart, openEnd);
}

/** What was selected with the start of the line below. Soft lines stay such among others, and a code or a cell takes words only. */
export function findWholeLines({ $from }: Selection, { content }: Slice, cut: CutEnds): Fragment | undefined {
  const parted = partLastBreak(content);
  if (cut.start || cut.end || !bringsBreak(parted) || $from.parent.type.spec.code) return undefined;
  if (parted !== content && fitSoftLines($from, content, cut)) return undefined;
  return withoutLineBelow(parted);
}

/** Whole lines are copied with the start of the next one. */
function bringsBreak(content: Fragment): boolean {
  return !withoutLineBelow(content).eq(content);
}

/** Whole lines of one paragraph stay such in another one. Behind a line they begin below it. Nothing for anything else. */
function fitSoftLines($at: ResolvedPos, content: Fragment, cut: CutEnds): Fragment | undefined {
  const { parent, nodeBefore, nodeAfter } = $at;
  const lines = content.childCount === 1 ? content.firstChild : null;
  if (!isBreak(lines?.lastChild) || lines?.type !== parent.type) return undefined;
  if (isList($at.node(-2)) && !(nodeBefore && nodeAfter)) return undefined;
  const beginsLine = $at.parentOffset <= hiddenLength($at) || isBreak(nodeBefore);
  if ((nodeAfter && !isBreak(nodeAfter)) || (cut.start && !beginsLine)) return content;
  const words = lines.content.cut(0, lines.content.size - 1);
  return Fragment.from(
    lines.copy(beginsLine ? words : lines.content.cut(lines.content.size - 1).append(words)),
  );
}

/** Elsewhere they are paragraphs. */
function partLastBreak(content: Fragment): Fragment {
  const last = content.lastChild;
  if (!last?.isTextblock || !isBreak(last.lastChild)) return content;
  const words = last.cut(0, last.content.size - 1);
  return content.replaceChild(content.childCount - 1, words).addToEnd(last.copy());
}

/** Lines that come among the items of a list go on with it. Tasks stay what they are: other items have no tick and no todo. */
function asItems($at: ResolvedPos, content: Fragment): Fragment {
  const [item, list, first] = [$at.node(-1), $at.node(-2), content.firstChild];
  if (!isList(list) || $at.index(-1) > 0 || !first) return content;
  const makeList = (blocks: readonly Fragment[]) =>
    list.type.create(
      { tight: list.attrs.tight },
      blocks.map((block) => makeItem(item.type, block)),
    );
  if (isList(first)) {
    const items = first.children.map((one) => one.content);
    const becomeTasks = item.type.name === 'taskItem' && first.type !== list.type;
    const canBe = becomeTasks && items.every((one) => item.type.validContent(one));
    return canBe ? content.replaceChild(0, makeList(items)) : content;
  }
  // Before its first item they stand above the list.
  const isAbove = $at.index(-2) === 0 && $at.parentOffset === 0 && $at.parent.content.size > 0;
  const isText = content.content.every(({ type }) => type.name === 'paragraph');
  return isText && !isAbove && bringsBreak(content)
    ? Fragment.from(makeList(content.content.map((line) => Fragment.from(line))))
    : content;
}

function makeItem(type: NodeType, content: Fragment): Node {
  const item = type.create(null, content);
  const box = findBox(item);
  const line = item.firstChild;
  return box && line
    ? type.create({ checked: box.isTicked }, content.replaceChild(0, line.cut(box.length)))
    : item;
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

/** Leads the caret into an empty line where the lines can go, or into an empty item of a list with which they go on. */
function makeRoom(tr: Transaction, lines: Fragment, cut: CutEnds): boolean {
  const { firstChild: first, content } = lines;
  const { empty, $from: $at } = tr.selection;
  const line = $at.parent;
  const hidden = hiddenLength($at);
  if (!empty || !first || !line.isTextblock || line.content.size <= hidden || !hasSeveralLines(content))
    return false;
  const isText = line.type.name === 'paragraph' && first.type === line.type;
  if ($at.parentOffset <= hidden && !cut.end) {
    // The tag of a callout stays in its first line.
    if (hidden > 0) tr.split($at.pos);
    if (hidden > 0 && isText) tr.setSelection(TextSelection.create(tr.doc, $at.pos));
    else addLine(tr, hidden > 0 ? tr.doc.resolve($at.pos + 2) : $at, first, 0);
    return true;
  }
  const endsLine = !$at.nodeAfter || isBreak($at.nodeAfter);
  if (!endsLine || cut.start || (isText && !bringsBreak(lines))) return false;
  if ($at.nodeAfter) tr.delete($at.pos, $at.pos + 1).split($at.pos);
  addLine(tr, tr.doc.resolve($at.pos), first, 1);
  return true;
}

function hasSeveralLines(blocks: readonly Node[]): boolean {
  const count = (node: Node): number => {
    if (node.type.spec.code) return node.textContent.split('\n').length;
    if (node.isTextblock) return 1 + node.children.filter(({ type }) => type.name === 'hardBreak').length;
    return node.isLeaf ? 1 : countAll(node.children);
  };
  const countAll = (nodes: readonly Node[]) => nodes.reduce((all, node) => all + count(node), 0);
  return !blocks[0]?.isInline && countAll(blocks) > 1;
}

/** Before (0) or behind (1) the line at the position. */
function addLine(tr: Transaction, $at: ResolvedPos, first: Node, side: 0 | 1): void {
  const { paragraph } = tr.doc.type.schema.nodes;
  const depth = $at.depth - 1;
  const edge = (of: number) => (side ? $at.after(of) : $at.before(of));
  const add = (type: NodeType | undefined, position: number) => {
    const made = type?.createAndFill();
    if (made) tr.insert(position, made).setSelection(TextSelection.near(tr.doc.resolve(position + 1)));
  };
  const [item, list] = [$at.node(depth), $at.node(Math.max(depth - 1, 0))];
  const isEdge = isList(list) && $at.index(depth) === (side ? item.childCount - 1 : 0);
  // A table or a quote behind the words of an item belongs to that.
  const leavesList = isEdge && (side === 0 || isList(first) || first.type.name === 'heading');
  // Items of a numbered list go on in one with bullets, and the other way round.
  if (isList(list) && isList(first) && first.firstChild?.type === item.type) add(item.type, edge(depth));
  else if (!leavesList) add(paragraph, edge($at.depth));
  else {
    const index = $at.index(depth - 1) + side;
    const isWithin = index > 0 && index < list.childCount;
    if (isWithin) tr.split(edge(depth), 1, [{ type: list.type, attrs: restOfList(list, index) }]);
    add(paragraph, isWithin ? edge(depth) + 1 : edge(depth - 1));
  }
}
