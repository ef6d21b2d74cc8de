import { hash } from 'node:crypto';
import type { TodoRecord } from '../../../common/types/todos/todo';
import type { TodoDAO } from '../../dao/TodoDAO';
import type { NewTodoColumns } from '../../dao/todos/todoColumns';
import { formatStoredTime } from '../../utils/time/storedTime';

/** What a calendar's item or event says of the todo that is made of it. */
interface Origin {
  /** By which the calendar knows it. */
  readonly itemId: string;
  readonly syncId: string;
  /** In milliseconds; 0 when it doesn't say. */
  readonly createdAt: number;
  readonly changedAt: number;
}

/** The `sync_id` of a todo that is made of another program's item, on whichever computer. */
export function syncIdFor(itemId: string): string {
  const digits = hash('sha256', `calendar ${itemId}`);
  return digits.replace(/^(.{8})(.{4}).(.{3}).(.{3})(.{12}).*/, '$1-$2-8$3-a$4-$5');
}

/** Each computer makes the same todo: they may exchange their todos in another way later, and notes name them. */
export function createTodo(
  todos: TodoDAO,
  fields: NewTodoColumns,
  { itemId, syncId, createdAt, changedAt }: Origin,
): TodoRecord {
  // Two items can stand for one todo.
  const sync_id = [syncId, syncIdFor(itemId)].find((id) => !todos.findBySyncIdIncludeDeleted(id));
  // Dated now, it would count as later than what another computer has made of it.
  const [created_at, updated_at] = [createdAt, changedAt].map(toStoredTime);
  return todos.create({ ...fields, sync_id, created_at, updated_at });
}

export function toStoredTime(time: number) {
  return time > 0 ? formatStoredTime(new Date(Math.min(time, Date.now()))) : undefined;
}
