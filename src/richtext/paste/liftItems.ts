import { Fragment, Slice } from '@tiptap/pm/model';
import { isList } from '../bridge/writing/listRules';

interface Lifted {
  readonly content: Fragment;
  /** How many levels its first and its last words have come up. */
  readonly start: number;
  readonly end: number;
}

/** Items that were copied without the one above them take its place, which begins with no words. */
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
  const list = item?.firstChild;
  const isAlone = content.childCount === 1;
  if (!isList(node) || !item || !list || !isList(list))
    return { content: content.replaceChild(0, node), start: inner.start, end: isAlone ? inner.end : 0 };

  const [below, others] = [item.content.cut(list.nodeSize), node.content.cut(item.nodeSize)];
  const last = list.child(list.childCount - 1);
  const items = list.content.replaceChild(list.childCount - 1, last.copy(last.content.append(below)));
  const isOfOneKind = list.type === node.type;
  const lists = isOfOneKind
    ? [node.copy(items.append(others))]
    : [list.copy(items), ...(others.size > 0 ? [node.copy(others)] : [])];
  const isWhole = below.size === 0 && others.size === 0;
  return {
    content: Fragment.from(lists).append(content.cut(first.nodeSize)),
    start: inner.start + 2,
    end: isAlone ? inner.end + (isWhole ? 2 : 0) : 0,
  };
}
