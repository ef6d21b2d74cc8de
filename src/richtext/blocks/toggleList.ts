import { commands, type Range, type RawCommands } from '@tiptap/core';
import { Fragment, type Node, type NodeType, type ResolvedPos } from '@tiptap/pm/model';
import { type Selection, TextSelection, type Transaction } from '@tiptap/pm/state';
import { canJoin } from '@tiptap/pm/transform';
import { isEmptyParagraph } from '../bridge/isEmptyParagraph';
import { isList } from '../bridge/writing/listRules';
import { partLevels } from './partLevels';
import { partLines } from './partLines';
import { findSelectedBlocks, restOfList, type SelectedBlocks, trimBlocks } from './selectedBlocks';
import { takeBoxes } from './takeBoxes';

interface ListKind {
  readonly list: NodeType;
  readonly item: NodeType;
}

/**
 * Makes one list of all that is selected, with its ticks, its links to todos and its levels, or takes the list away where all
 * is one already. The framework's own command knows only lines without a list, and what stands within one item.
 */
export const toggleList: RawCommands['toggleList'] =
  (...kind) =>
  (props) => {
    const isDone = switchList(...kind)(props);
    if (isDone && props.dispatch) takeBoxes(props.state.tr);
    return isDone;
  };

const switchList: RawCommands['toggleList'] = (listName, itemName, keepMarks, attributes) => (props) => {
  const { dispatch, state } = props;
  if (dispatch) partLines(state.tr, 'each');
  // The state follows its transaction when it is asked for that.
  const { tr } = state;
  const { [String(listName)]: list, [String(itemName)]: item } = state.schema.nodes;
  const levels = dispatch && item && item.name !== 'taskItem' ? partLevels(tr.selection) : [];
  if (list && item && levels.length > 1 && levels.every((level) => findTaskList(level) !== undefined))
    return changeLevels(tr, levels, { list, item });
  const tasks = levels.length > 0 ? partTasks(tr) : undefined;
  if (tasks !== undefined && list && item) return changeTasks(tr, tasks, { list, item });
  const found = findListable(tr.selection);
  const { $from, $to } = tr.selection;
  const changesTasks = list?.name !== 'taskList' && found && findMeant(found.blocks, list).every(isTaskList);
  const isParted = dispatch && changesTasks && partAt(tr, $from.sharedDepth($to.pos) + 1);
  const lines = isParted ? findListable(tr.selection) : found;
  const meant = lines && findMeant(lines.blocks, list);
  const isOff = meant?.every(({ type }) => type === list);
  // Items below another one move out to its list.
  const isBelowItem = lines && tr.doc.resolve(lines.from).parent.type.name.endsWith('Item');
  if (!lines?.blocks.some(isList) || !list || !item || (isOff && isBelowItem)) {
    return commands.toggleList(listName, itemName, keepMarks, attributes)(props);
  }
  if (!dispatch) return true;
  if (isOff) replace(tr, lines, takeListsAway(lines, list, tr.selection));
  else {
    joinNeighbours(tr, replace(tr, lines, makeLists(lines.blocks, { list, item })));
  }
  return true;
};

/** Gives the selected tasks of a list one of their own, and answers where that stands. */
function partTasks(tr: Transaction): number | undefined {
  const depth = findTaskList(tr.selection);
  if (depth === undefined) return undefined;
  partAt(tr, depth);
  return tr.selection.$from.before(depth);
}

function findListable(selection: Selection): SelectedBlocks | undefined {
  const selected = findSelectedBlocks(selection);
  return selected && trimBlocks(selected, (block) => isList(block) || isLine(block));
}

/** Parts lists of tasks at both ends of the selection: those beyond it keep their ticks and todos. Answers whether there were any. */
function partAt(tr: Transaction, depth: number): boolean {
  const { $from, $to } = tr.selection;
  const isTask = ($at: ResolvedPos) => $at.depth > depth && isTaskList($at.node(depth));
  const before = tr.steps.length;
  if (isTask($to) && $to.index(depth) < $to.node(depth).childCount - 1) tr.split($to.after(depth + 1));
  if (isTask($from) && $from.index(depth) > 0) tr.split($from.before(depth + 1));
  return tr.steps.length > before;
}

function isTaskList({ type }: Node): boolean {
  return type.name === 'taskList';
}

/** How deep the list lies of which the selection holds nothing but tasks, or words of one. */
function findTaskList({ $from, $to }: Selection): number | undefined {
  const shared = $from.sharedDepth($to.pos);
  const isAt = (depth: number) => depth > 0 && isTaskList($from.node(depth));
  if ($from.node(shared).isTextblock) return isAt(shared - 2) ? shared - 2 : undefined;
  if (isAt(shared)) return shared;
  return isAt(shared - 1) && $from.index(shared) === 0 ? shared - 1 : undefined;
}

/** From the last, so that the positions of the others hold. */
function changeLevels(tr: Transaction, levels: readonly Selection[], kind: ListKind): boolean {
  let behind: number | undefined;
  for (const { from, to } of levels) {
    tr.setSelection(TextSelection.create(tr.doc, from, to));
    const start = partTasks(tr);
    if (start !== undefined) changeTasks(tr, start, kind);
    behind ??= tr.doc.content.size - tr.selection.to;
  }
  const $end = tr.doc.resolve(tr.doc.content.size - (behind ?? 0));
  tr.setSelection(TextSelection.between(tr.selection.$from, $end));
  return true;
}

/** Those below them stay tasks as well. */
function changeTasks(tr: Transaction, start: number, kind: ListKind): boolean {
  const { from, to } = tr.selection;
  const list = tr.doc.nodeAt(start);
  if (!list) return false;
  const end = start + list.nodeSize;
  tr.replaceWith(start, end, makeLists([list], kind));
  tr.setSelection(TextSelection.create(tr.doc, from, to));
  joinNeighbours(tr, { from: start, to: end });
  return true;
}

/** Only a task has a tick and a todo: it stays one where other lines were meant. */
function findMeant(blocks: readonly Node[], list: NodeType | undefined): readonly Node[] {
  const filled = blocks.filter((block) => !isEmptyParagraph(block));
  const others = filled.filter((block) => !isTaskList(block));
  return list?.name === 'taskList' || others.length === 0 ? filled : others;
}

function isLine(node: Node): boolean {
  return (node.type.name === 'paragraph' && !isEmptyParagraph(node)) || node.type.name === 'heading';
}

function replace(tr: Transaction, { from, to }: SelectedBlocks, blocks: readonly Node[]): Range {
  tr.replaceWith(from, to, blocks);
  const end = from + Fragment.from(blocks).size;
  tr.setSelection(TextSelection.between(tr.doc.resolve(from), tr.doc.resolve(end)));
  return { from, to: end };
}

/** The items that aren't selected stay in lists of their own. */
function takeListsAway({ from, blocks }: SelectedBlocks, list: NodeType, selection: Selection): Node[] {
  const isSelected = (start: number, { nodeSize }: Node) =>
    selection.from < start + nodeSize && selection.to > start;
  const openList = (list: Node, position: number): Node[] => {
    const opened: Node[] = [];
    let kept: Node[] = [];
    const closeKept = (next: number) => {
      if (kept.length > 0) opened.push(list.type.create(restOfList(list, next - kept.length), kept));
      kept = [];
    };
    list.forEach((item, offset, index) => {
      const start = position + 1 + offset;
      if (!isSelected(start, item)) {
        kept.push(item);
        return;
      }
      const blocks: Node[] = [];
      item.forEach((block, inner) => {
        blocks.push(...(block.type === list.type ? openList(block, start + 1 + inner) : [block]));
      });
      // The item itself was not meant where the selection begins below its words.
      if (selection.from > start + (item.firstChild?.nodeSize ?? 0)) {
        kept.push(item.copy(Fragment.from(blocks)));
        return;
      }
      closeKept(index);
      opened.push(...blocks);
    });
    closeKept(list.childCount);
    return opened;
  };
  let position = from;
  return blocks.flatMap((block) => {
    const start = position;
    position += block.nodeSize;
    return block.type === list ? openList(block, start) : [block];
  });
}

/** Several, where tasks that stay stand between the other lines. */
function makeLists(blocks: readonly Node[], kind: ListKind): Node[] {
  const meant = findMeant(blocks, kind.list);
  const made: Node[] = [];
  let lines: Node[] = [];
  const closeList = () => {
    if (lines.length > 0) made.push(makeList(lines, kind));
    lines = [];
  };
  for (const block of blocks) {
    const isListed = isList(block) ? meant.includes(block) : lines.length > 0 || isLine(block);
    if (isListed) lines.push(block);
    else {
      closeList();
      made.push(block);
    }
  }
  closeList();
  return made;
}

function makeList(blocks: readonly Node[], kind: ListKind): Node {
  const items: Node[] = [];
  for (const block of blocks) {
    if (isList(block)) items.push(...block.children.map((item) => makeItem(item.attrs, item.children, kind)));
    else if (isLine(block)) items.push(makeItem(null, [block], kind));
    // A picture or a table between the lines belongs to the one above it.
    else if (!isEmptyParagraph(block))
      items.push(...items.splice(-1).map((item) => item.copy(item.content.addToEnd(block))));
  }
  const like = blocks.find(({ type }) => type === kind.list) ?? blocks.find(isList);
  return kind.list.create(like?.attrs, items);
}

function makeItem(attrs: Node['attrs'] | null, blocks: readonly Node[], kind: ListKind): Node {
  const { paragraph, taskList } = kind.list.schema.nodes;
  const content = blocks.map((block) =>
    isList(block) && block.type !== taskList ? makeList([block], kind) : block,
  );
  const [first] = content;
  if (paragraph && first && !kind.item.contentMatch.matchType(first.type)) {
    content.splice(0, isLine(first) ? 1 : 0, paragraph.create(null, isLine(first) ? first.content : null));
  }
  return kind.item.create(attrs, content);
}

function joinNeighbours(tr: Transaction, { from, to }: Range): void {
  for (const edge of [to, from]) {
    const { nodeBefore, nodeAfter } = tr.doc.resolve(edge);
    const isOneList = nodeBefore && isList(nodeBefore) && nodeBefore.type === nodeAfter?.type;
    if (isOneList && canJoin(tr.doc, edge)) tr.join(edge);
  }
}
