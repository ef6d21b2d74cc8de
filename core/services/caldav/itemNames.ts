import { hash } from 'node:crypto';
import { PROJECT } from '../../../common/projectAddresses';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { parseTimestamp } from '../sync/storage/times';
import type { CalDAVRun } from './CalDAVRun';
import { type TodoItem, toItemText } from './ItemFormat';

/** Always the same for a todo, so that an older copy of the database leads to the same item. */
export function createUid(todo: TodoRecord): string {
  return `Zezar-todo-${todo.id}-${stampOf(todo)}@${PROJECT.calendarUidSuffix}`;
}

/** The moment at which it was made, and enough digits to tell thousands apart that were imported in one second. */
function stampOf({ sync_id, created_at }: TodoRecord): string {
  const digits = Number.parseInt(hash('sha256', sync_id).slice(0, 12), 16);
  return `${parseTimestamp(created_at)}${String(digits).padStart(15, '0')}`;
}

/** Finds the todos of which the database knows no item, but the calendar has one. */
export class TodosWithoutItem {
  private readonly byStamp: Map<string, TodoRecord>;
  private readonly byId: Map<number, TodoRecord>;

  constructor(todos: readonly TodoRecord[]) {
    this.byStamp = new Map(todos.map((todo) => [stampOf(todo), todo]));
    this.byId = new Map(todos.map((todo) => [todo.id, todo]));
  }

  get size(): number {
    return this.byId.size;
  }

  /** Once for each todo. */
  take({ uid, summary }: TodoItem): TodoRecord | undefined {
    const [, id, stamp] = /^Zezar-todo-(\d+)-(\d+)@/.exec(uid) ?? [];
    // On another computer its row has another number. Earlier editions named the moment at which the item was made.
    const namesake = this.byId.get(Number(id));
    const hasSameTitle = namesake !== undefined && toItemText(namesake.content) === summary;
    const todo = this.byStamp.get(stamp ?? '') ?? (hasSameTitle ? namesake : undefined);
    if (!todo || !this.byId.delete(todo.id)) return undefined;
    this.byStamp.delete(stampOf(todo));
    return todo;
  }
}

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

/** As it stands in an address. The UID may be another program's, and must not lead out of the calendar. */
export function fileNameOf(uid: string): string {
  return `${encodeURIComponent(uid).replaceAll('%40', '@')}.ics`;
}
