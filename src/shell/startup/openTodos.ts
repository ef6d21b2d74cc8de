import { fetchTodos } from '../../api/todos';
import { NEW_TODO } from '../../todos/form/todoFormValues';
import { catchWords, keepForNext } from '../../ui/latePanel/EarlyWords';
import { closePopups } from '../../utils/dom/closePopups';
import { findDialog } from '../../utils/dom/findFocusTrap';
import { putCaretAtEnd } from '../../utils/dom/putCaretAtEnd';
import { editTodo, findTodoUnderWay, openTodoCreation, refreshTodoLists } from '../layout/windowTodos';
import { openView } from '../views';

export function startTodo(): void {
  const formerTodo = findTodoUnderWay();
  if (formerTodo) return void startNextTodo(formerTodo);
  closePopups(); // They would keep the keyboard.
  showTodos();
  // The key works in the dialog, too.
  const field = document.querySelector<HTMLInputElement>(`[name="${NEW_TODO}"]`);
  field?.focus();
  putCaretAtEnd(field);
  openTodoCreation();
}

function startNextTodo(formerTodo: Promise<unknown>): Promise<void> {
  return catchWords(async (words) => {
    await formerTodo;
    keepForNext(await words.take());
    openTodoCreation();
  });
}

export async function showTodo(id: unknown): Promise<void> {
  showTodos();
  refreshTodoLists();
  const todos = await fetchTodos({ includeCompleted: true });
  const todo = todos.find((candidate) => String(candidate.id) === String(id));
  if (todo) editTodo(todo);
}

/** An open dialog would go with its view, and all that was typed in it. The todo's own opens above it. */
function showTodos(): void {
  if (!findDialog()) openView('todo');
}
