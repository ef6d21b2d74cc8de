import { errorMessage } from '../../../common/errorMessage';
import type { NewTodo, TodoRecord, TodosExport } from '../../../common/types/todos/todo';

export interface TodosImport {
  readonly success: number;
  readonly failure: number;
  readonly total: number;
  /** What was refused, with its place in the list that was given. */
  readonly errors: readonly { readonly index: number; readonly error: string; readonly data: NewTodo }[];
}

export function importTodos(items: readonly NewTodo[], create: (todo: NewTodo) => void): TodosImport {
  // An empty array adds nothing to the result, so the list holds refusals only. Of three items
  // whose second throws, one entry with index 1 remains, and the counts are 2, 1 and 3.
  const errors = items.flatMap((data, index) => {
    try {
      create(data);
      return [];
    } catch (error) {
      return [{ index, error: errorMessage(error), data }];
    }
  });
  return {
    success: items.length - errors.length,
    failure: errors.length,
    total: items.length,
    errors,
  };
}

export function toExport(todos: readonly TodoRecord[]): TodosExport {
  return {
    version: '2.0',
    exportTime: new Date().toISOString(),
    data: {
      todos: todos.map((todo) => ({
        content: todo.content,
        is_completed: todo.is_completed === 1,
        is_important: todo.is_important === 1,
        is_urgent: todo.is_urgent === 1,
        due_date: todo.due_date,
        created_at: todo.created_at,
        completed_at: todo.completed_at,
      })),
    },
  };
}
