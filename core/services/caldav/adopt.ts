import type { TodoRecord } from '../../../common/types/todos/todo';
import type { CalDAVRun } from './CalDAVRun';
import type { TodoItem } from './ItemFormat';

/** Of an item that the database doesn't know: the todo for which it was made, which belongs to it from now on. */
export function adoptItem(
  { mappings, withoutItem }: CalDAVRun,
  item: TodoItem | undefined,
): TodoRecord | undefined {
  if (!item || mappings.todoOf(item.uid) !== undefined) return undefined;
  const todo = withoutItem.take(item);
  if (!todo || mappings.itemOf(todo.id) !== undefined) return undefined;
  mappings.add(todo.id, item.uid);
  return todo;
}
