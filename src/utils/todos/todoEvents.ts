import type { TodoRecord } from '../../../common/types/todos/todo';

declare global {
  interface WindowEventMap {
    'zezar:open-todo': CustomEvent<TodoRecord | null>;
    /** Carries the scope of the list. */
    'zezar:open-todo-list': CustomEvent<string | null>;
  }
}

/** Asks the window to show the dialog of a todo. */
export function requestOpenTodo(todo: TodoRecord): void {
  window.dispatchEvent(new CustomEvent('zezar:open-todo', { detail: todo }));
}

export function requestOpenTodoList(scope: string): void {
  window.dispatchEvent(new CustomEvent('zezar:open-todo-list', { detail: scope }));
}
