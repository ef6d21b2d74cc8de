import { isDeepStrictEqual } from 'node:util';
import type { TodoRecord } from '../../../common/types/todos/todo';

/** The todos as a run found them. The user works on meanwhile, and the download must not undo that. */
export class TodosAtStart {
  private readonly todos: Map<number, TodoRecord>;

  constructor(todos: readonly TodoRecord[]) {
    this.todos = new Map(todos.map((todo) => [todo.id, todo]));
  }

  /** For a todo of which the calendar still has an older state. */
  protect(todoId: number): void {
    this.todos.delete(todoId);
  }

  /** Whole rows are compared, because their change times count seconds only. */
  mayOverwrite(todo: TodoRecord): boolean {
    return isDeepStrictEqual(this.todos.get(todo.id), todo);
  }
}
