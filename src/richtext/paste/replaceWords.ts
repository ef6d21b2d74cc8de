import { Fragment } from '@tiptap/pm/model';
import { TextSelection, type Transaction } from '@tiptap/pm/state';
import { isList } from '../bridge/writing/listRules';

/**
 * Where all words of an item are selected, the first line takes only their place: the item keeps its tick, its todo and what stands
 * below it. Answers the other lines.
 */
export function replaceWords(tr: Transaction, lines: Fragment): Fragment {
  const { $from, $to, empty, from, to } = tr.selection;
  const areAll = !empty && $from.parentOffset === 0 && $from.sameParent($to) && to === $from.end();
  const isOfItem = $from.depth > 2 && isList($from.node(-2)) && $from.index(-1) === 0;
  const first = lines.firstChild;
  const copied = first && isList(first) ? first.firstChild : undefined;
  const [line, ...below] = copied?.children ?? lines.content;
  if (!areAll || !isOfItem || !first || line?.type.name !== 'paragraph') return lines;

  const item = $from.node(-1);
  if (copied?.type === item.type) {
    // A todo that was cut would have no line any more.
    if (copied.attrs.todoRef && !item.attrs.todoRef) tr.setNodeMarkup($from.before(-1), null, copied.attrs);
  } else if (copied && item.type.name !== 'taskItem') return lines;
  tr.replaceWith(from, to, line.content);
  tr.setSelection(TextSelection.create(tr.doc, from + line.content.size));
  if (!copied) return lines.cut(first.nodeSize);

  putBelow(tr, Fragment.from(below));
  const others = first.content.cut(copied.nodeSize);
  return Fragment.from(others.size > 0 ? first.copy(others) : null).append(lines.cut(first.nodeSize));
}

/** In front of what the item at the caret holds already. */
function putBelow(tr: Transaction, blocks: Fragment): void {
  const place = tr.selection.$from.after();
  if (blocks.size === 0) return;
  tr.insert(place, blocks);
  const { nodeBefore, nodeAfter, pos } = tr.doc.resolve(place + blocks.size);
  if (nodeBefore && isList(nodeBefore) && nodeBefore.type === nodeAfter?.type) tr.join(pos);
}
