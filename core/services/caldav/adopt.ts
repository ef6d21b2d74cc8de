import type { TodoRecord } from '../../../common/types/todos/todo';
import type { CalDAVRun } from './CalDAVRun';
import type { TodoItem } from './ItemFormat';
import { uidFromAddress } from './itemNames';

/**
 * Of an item that the database doesn't know: the todo for which it was made, which belongs to it from now on. It can lie in the
 * trash, and stays there.
 */
export function adoptItem(
  { mappings, todos, withoutItem }: CalDAVRun,
  item: TodoItem | undefined,
): TodoRecord | undefined {
  if (!item || mappings.todoOf(item.uid) !== undefined) return undefined;
  const todo = todos.findBySyncIdIncludeDeleted(item.syncId) ?? withoutItem.take(item);
  if (!todo || mappings.itemOf(todo.id) !== undefined) return undefined;
  mappings.add(todo.id, item.uid);
  return todo;
}

/** Items that other computers have made, for todos that this one has got in another way since. */
export function adoptAddresses(run: CalDAVRun, urls: readonly string[]): void {
  const { calendarUrl, mappings, records, withoutItem } = run;
  const adopted = urls.filter((url) => {
    const uid = uidFromAddress(url);
    const todo = uid && mappings.todoOf(uid) === undefined ? withoutItem.take({ uid }) : undefined;
    if (!uid || !todo) return false;
    mappings.add(todo.id, uid);
    records.setAddress(uid, calendarUrl, new URL(url, calendarUrl).href);
    return true;
  });
  if (adopted.length === 0) return;
  // The server tells of each change only once.
  mappings.save();
  records.save();
}
