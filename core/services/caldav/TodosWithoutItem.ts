import type { TodoRecord } from '../../../common/types/todos/todo';
import { toItemText } from '../calendars/itemText';
import type { TodoItem } from './ItemFormat';
import { readUid, stampOf } from './itemNames';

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
  take({ uid, summary }: Pick<TodoItem, 'uid'> & Partial<TodoItem>): TodoRecord | undefined {
    const name = readUid(uid);
    // On another computer its row has another number.
    const namesake = name && this.byId.get(name.id);
    const hasSameTitle = namesake !== undefined && toItemText(namesake.content) === summary;
    const todo = this.byStamp.get(name?.stamp ?? '') ?? (hasSameTitle ? namesake : undefined);
    if (!todo || !this.byId.delete(todo.id)) return undefined;
    this.byStamp.delete(stampOf(todo));
    return todo;
  }
}
