import { type Fragment, type Node, type NodeType, type ResolvedPos, Slice } from '@tiptap/pm/model';
import { TextSelection, type Transaction } from '@tiptap/pm/state';
import { restOfList } from '../blocks/selectedBlocks';
import { isList } from '../bridge/writing/listRules';
import { hiddenLength, readCalloutTag } from '../extensions/calloutDecoration';
import { type CutEnds, withoutLineBelow } from './cutEnds';

/** Puts blocks in the place of the selection. */
export function insertLines(tr: Transaction, slice: Slice, cut: CutEnds): void {
  tr.replaceSelection(fitLines(tr, slice, cut) ?? slice);
}

/**
 * Several lines that come in at the edge of another one stay lines of their own: a chapter that is put before a heading must
 * not draw that into its last paragraph. Only a part of a line goes on in the text at the caret, as do paragraphs that are added
 * to one. Leads the caret to their place, and answers what goes there. Nothing where the slice fits as it is.
 */
export function fitLines(tr: Transaction, slice: Slice, cut: CutEnds): Slice | undefined {
  const { openStart, openEnd } = slice;
  const content = asTasks(tr.selection.$from, slice.content);
  if (makeRoom(tr, content, cut)) return Slice.maxOpen(withoutLineBelow(content), false);
  const words = tr.selection.$from.parentOffset > 0 ? withoutTag(content) : content;
  return words === slice.content ? undefined : new Slice(words, openStart, openEnd);
}

/** A list that goes into an empty task goes on with tasks. Its other items would stand below the first one. */
function asTasks($at: ResolvedPos, content: Fragment): Fragment {
  const { taskList, taskItem } = $at.doc.type.schema.nodes;
  const list = content.firstChild;
  const isEmptyTask = $at.depth > 1 && $at.node(-1).type === taskItem && $at.node(-1).content.size === 2;
  if (!taskList || !taskItem || !isEmptyTask || !list || !isList(list) || list.type === taskList)
    return content;
  if (!list.children.every((item) => taskItem.validContent(item.content))) return content;
  const tasks = list.children.map((item) => taskItem.create(null, item.content));
  return content.replaceChild(0, taskList.create({ tight: list.attrs.tight }, tasks));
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

/** Leads the caret into an empty line where the lines can go, or into an empty item of a list with which they go on. */
function makeRoom(tr: Transaction, { firstChild: first, content }: Fragment, cut: CutEnds): boolean {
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
  if ($at.parentOffset < line.content.size || cut.start || isText) return false;
  addLine(tr, $at, first, 1);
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
  if (isList(list) && first.type === list.type) add(item.type, edge(depth));
  else if (!leavesList) add(paragraph, edge($at.depth));
  else {
    const index = $at.index(depth - 1) + side;
    const isWithin = index > 0 && index < list.childCount;
    if (isWithin) tr.split(edge(depth), 1, [{ type: list.type, attrs: restOfList(list, index) }]);
    add(paragraph, isWithin ? edge(depth) + 1 : edge(depth - 1));
  }
}
