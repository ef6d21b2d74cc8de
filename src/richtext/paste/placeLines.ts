import { Fragment, type Node, type ResolvedPos, Slice } from '@tiptap/pm/model';
import { Selection, TextSelection, type Transaction } from '@tiptap/pm/state';
import { restOfList } from '../blocks/selectedBlocks';
import { findBox } from '../blocks/takeBoxes';
import { isEmptyParagraph } from '../bridge/isEmptyParagraph';
import { isList } from '../bridge/writing/listRules';
import { hiddenLength } from '../extensions/calloutDecoration';
import { isInCell, toCellContent } from '../schema/cells';
import { isBreak } from './cutEnds';
import { isLongText } from './isLongText';
import { replaceWords } from './replaceWords';

/** Between lines, or around an empty one that gives its place. */
interface Gap {
  readonly from: number;
  readonly to: number;
}

/** By the text in which the last lines were put: who pastes once more means the place behind them, and not one within their last. */
const ends = new WeakMap<Node, number>();

export function rememberEnd({ doc }: Transaction, end: number): void {
  ends.set(doc, end);
}

/** Where the caret still stands at the end of those lines. */
export function findLastEnd({ doc, pos }: ResolvedPos): number | undefined {
  const end = ends.get(doc);
  return end !== undefined && Selection.near(doc.resolve(end), -1).to === pos ? end : undefined;
}

/** Puts whole lines between those that are there. All of these keep their form, and a list takes in what can be its items. */
export function placeLines(tr: Transaction, copied: Fragment): void {
  const given = replaceWords(tr, copied);
  if (given.size === 0) return;
  const end = tr.selection.empty ? findLastEnd(tr.selection.$to) : undefined;
  const taken = end === undefined ? takeSelected(tr) : goOnWithList(tr.doc, end, given);
  // What was selected can have reached into a table.
  const lines = isInCell(tr.selection.$from) ? toCellContent(given) : given;
  if (taken === undefined && isBehindTag(tr.selection) && lines.firstChild?.type.name === 'paragraph') {
    placeInCallout(tr, lines);
    return;
  }
  const gap = taken === undefined ? openGap(tr, lines) : { from: taken, to: taken };
  const { place, blocks } = findPlace(tr, gap, lines);
  tr.replaceWith(place.from, place.to, blocks);
  ends.set(tr.doc, place.from + blocks.size);
}

/** Behind items of its kind, a list that is pasted once more holds the next ones. */
function goOnWithList(doc: Node, end: number, { firstChild: first }: Fragment): number {
  const { nodeBefore } = doc.resolve(end);
  return first && isList(first) && nodeBefore?.type === first.type ? end - 1 : end;
}

function isBehindTag({ $from }: Selection): boolean {
  const hidden = hiddenLength($from);
  return hidden > 0 && $from.parentOffset <= hidden;
}

/** Its first words stand in the line of its tag. */
function placeInCallout(tr: Transaction, lines: Fragment): void {
  const { $from: $at } = tr.selection;
  const { pos } = $at;
  if ($at.nodeAfter) tr.split(pos);
  tr.replace(pos, pos + 1, new Slice(lines, 1, 0));
  ends.set(tr.doc, pos + lines.size - 1);
}

/** Whole lines go as such. Of others, what is left gives the place. */
function takeSelected(tr: Transaction): number | undefined {
  const taken = tr.selection.empty ? undefined : (takeLines(tr, tr.selection) ?? takeWords(tr));
  if (taken === undefined) partSoftLines(tr);
  return taken;
}

/** With a whole list no line is left of it, and the caret goes into the next one, which can stand outside the quote. */
function takeWords(tr: Transaction): number | undefined {
  const { $from, $to } = tr.selection;
  const done = tr.mapping.maps.length;
  tr.deleteSelection();
  const $place = tr.doc.resolve(tr.mapping.slice(done).map($from.pos, -1));
  const isBetween = !$place.parent.inlineContent && $place.depth <= $from.sharedDepth($to.pos);
  return isBetween ? $place.pos : undefined;
}

function openGap(tr: Transaction, lines: Fragment): Gap {
  const { $from: $at } = tr.selection;
  if (!$at.parent.isTextblock) return { from: $at.pos, to: $at.pos };
  const depth = findLine($at);
  const [start, end] = [$at.before(depth), $at.after(depth)];
  const isAlone = $at.node(depth) === $at.parent || $at.node(depth).childCount === 1;
  if ($at.parent.content.size === 0 && isAlone) return { from: start, to: end };
  if ($at.parentOffset === 0) return { from: start, to: start };
  // What stands below an item stays with it, and so does what explains its words.
  const explains =
    lines.content.every(isRemark) || ($at.node(depth).type.name === 'taskItem' && isLongText(lines));
  const place = explains ? $at.after() : end;
  if ($at.parentOffset === $at.parent.content.size) return { from: place, to: place };
  tr.split($at.pos, $at.depth - depth + 1);
  const middle = $at.pos + $at.depth - depth + 1;
  return { from: middle, to: middle };
}

/** A quote, a table, a picture or code. */
function isRemark(block: Node): boolean {
  return !isList(block) && !/^(?:paragraph|heading|horizontalRule)$/.test(block.type.name);
}

/** The block that is a line: an item, where it holds the first words of that. */
function findLine($at: ResolvedPos): number {
  return $at.depth > 1 && isList($at.node(-2)) && $at.index(-1) === 0 ? $at.depth - 1 : $at.depth;
}

/** Selected up to the start of the next one, of which nothing is meant. */
function takeLines(tr: Transaction, { $from, $to }: Selection): number | undefined {
  const range = $from.sameParent($to) ? null : $from.blockRange($to);
  if (!range) return undefined;
  const end = $to.before(range.depth + 1);
  if ($from.pos - range.start !== $from.depth - range.depth || $to.pos - end !== $to.depth - range.depth)
    return undefined;
  tr.delete(range.start, end);
  return range.start;
}

function partSoftLines(tr: Transaction): void {
  const { $from: $at } = tr.selection;
  const { nodeBefore, nodeAfter, pos } = $at;
  if (isBreak(nodeBefore)) tr.delete(pos - 1, pos).split(pos - 1);
  else if (isBreak(nodeAfter))
    tr.delete(pos, pos + 1)
      .split(pos)
      .setSelection(TextSelection.create(tr.doc, pos));
}

/** Out of the list, where something comes that is no item of it. */
function findPlace(tr: Transaction, gap: Gap, lines: Fragment): { place: Gap; blocks: Fragment } {
  const $from = tr.doc.resolve(gap.from);
  const { parent: list } = $from;
  if (!isList(list)) return { place: gap, blocks: lines };
  const first = $from.index();
  const last = tr.doc.resolve(gap.to).index();
  const items = toItems(list, lines, first > 0 || gap.to > gap.from);
  if (items) return { place: gap, blocks: items };
  const [start, end] = [$from.before(), $from.after()];
  if (first === 0 && last === list.childCount) return { place: { from: start, to: end }, blocks: lines };
  if (gap.to > gap.from) tr.delete(gap.from, gap.to);
  const rest = tr.doc.resolve(gap.from);
  if (first === 0) return { place: { from: start, to: start }, blocks: lines };
  if (first === rest.parent.childCount) {
    const below = rest.after();
    return { place: { from: below, to: below }, blocks: lines };
  }
  tr.split(gap.from, 1, [{ type: list.type, attrs: restOfList(list, first) }]);
  return { place: { from: gap.from + 1, to: gap.from + 1 }, blocks: lines };
}

/** Tasks stay what they are: other items have no tick and no todo. Nothing where a block can be no item. */
function toItems(list: Node, lines: Fragment, takesText: boolean): Fragment | undefined {
  const type = list.firstChild?.type;
  // It stays together below its first line.
  const text = Fragment.from(lines.content.filter((block) => !isEmptyParagraph(block)));
  if (takesText && type?.name === 'taskItem' && isLongText(lines) && type.validContent(text))
    return Fragment.from(type.create(null, text));
  const items = lines.content.flatMap((block): readonly (Node | undefined)[] => {
    if (block.type.name === 'paragraph' && takesText)
      // Mails part their paragraphs by lines with a single blank.
      return isEmptyParagraph(block) ? [] : [type?.create(null, block)];
    if (!isList(block) || !type) return [undefined];
    if (block.firstChild?.type === type) return block.children;
    if (block.type.name === 'taskList') return [undefined];
    return block.children.map((item) =>
      type.validContent(item.content) ? makeTask(type.create(null, item.content)) : undefined,
    );
  });
  return items.some((item) => !item) ? undefined : Fragment.from(items.filter((item) => item !== undefined));
}

function makeTask(item: Node): Node {
  const box = findBox(item);
  const line = item.firstChild;
  return box && line
    ? item.type.create({ checked: box.isTicked }, item.content.replaceChild(0, line.cut(box.length)))
    : item;
}
