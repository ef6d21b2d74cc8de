import { Fragment, type Node, Slice } from '@tiptap/pm/model';
import { isList } from '../bridge/writing/listRules';

interface Lifted {
  readonly content: Fragment;
  /** How many levels its first and its last words have come up. */
  readonly start: number;
  readonly end: number;
}

/** Items that were copied without the words above them take the place of the one that held those. */
export function liftItems(slice: Slice): Slice {
  const { content, start, end } = liftFirst(slice.content);
  return start > 0
    ? new Slice(content, Math.max(0, slice.openStart - start), Math.max(0, slice.openEnd - end))
    : slice;
}

function liftFirst(content: Fragment): Lifted {
  const first = content.firstChild;
  if (!first || first.isLeaf || first.isTextblock) return { content, start: 0, end: 0 };
  const inner = liftFirst(first.content);
  const node = first.copy(inner.content);
  const item = node.firstChild;
  const isAlone = content.childCount === 1;
  if (!isList(node) || !item || item.type.validContent(item.content))
    return { content: content.replaceChild(0, node), start: inner.start, end: isAlone ? inner.end : 0 };

  const others = node.content.cut(item.nodeSize);
  const blocks = takeOut(node, item, others);
  // What stands below the list in the item has kept its level.
  const isWhole = others.size === 0 && (item.childCount === 1 || !isList(item.child(0)));
  return {
    content: Fragment.from(blocks).append(content.cut(first.nodeSize)),
    start: inner.start + 2,
    end: isAlone ? inner.end + (isWhole ? 2 : 0) : 0,
  };
}

/** What the first item holds, and the other ones. A task begins with words, and any other item with no list. */
function takeOut(list: Node, item: Node, others: Fragment): readonly Node[] {
  const rest = others.size > 0 ? [list.copy(others)] : [];
  const [inner, ...below] = item.children;
  if (!inner || !isList(inner)) return [...item.children, ...rest];
  const last = inner.child(inner.childCount - 1);
  const items = inner.content.replaceChild(
    inner.childCount - 1,
    last.copy(last.content.append(Fragment.from(below))),
  );
  return inner.type === list.type ? [list.copy(items.append(others))] : [inner.copy(items), ...rest];
}
