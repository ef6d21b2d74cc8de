import { Fragment, Slice } from '@tiptap/pm/model';
import type { Transaction } from '@tiptap/pm/state';
import { canJoin, ReplaceAroundStep } from '@tiptap/pm/transform';

/**
 * Makes a task of the item that begins at the position, with all that stands below it. The items around it stay what
 * they are, in lists of their own. Answers false for an item that can't be one.
 */
export function makeTask(tr: Transaction, position: number, checked: boolean): boolean {
  const $start = tr.doc.resolve(position);
  const [item, list, index] = [$start.node(-1), $start.node(-2), $start.index(-2)];
  const { taskList, taskItem } = tr.doc.type.schema.nodes;
  if (!taskList || !taskItem?.validContent(item.content)) return false;

  const above = index > 0 ? [list.copy()] : [];
  const next = list.attrs.start === undefined ? {} : { start: list.attrs.start + index + 1 };
  const below = index < list.childCount - 1 ? [list.type.create({ ...list.attrs, ...next })] : [];
  const task = taskList.create({ tight: list.attrs.tight }, taskItem.create({ checked }));
  const from = $start.before(above.length > 0 ? -1 : -2);
  const to = $start.after(below.length > 0 ? -1 : -2);
  const around = new Slice(Fragment.from([...above, task, ...below]), above.length, below.length);
  const [begin, end] = [$start.start(-1), $start.end(-1)];
  tr.step(new ReplaceAroundStep(from, to, begin, end, around, above.length + 2));

  const top = from + above.length;
  if (tr.doc.resolve(top).nodeBefore?.type === taskList && canJoin(tr.doc, top)) tr.join(top);
  return true;
}
