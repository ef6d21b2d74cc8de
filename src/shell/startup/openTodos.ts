import { flushSync } from 'react-dom';
import { fetchTodos } from '../../api/todos';
import { NEW_TODO } from '../../todos/form/todoFormValues';
import { catchWords, keepForNext } from '../../ui/latePanel/EarlyWords';
import { typeHomeless } from '../../ui/latePanel/typeInPanel';
import { closePopups } from '../../utils/dom/closePopups';
import { findDialog } from '../../utils/dom/findFocusTrap';
import { putCaretAtEnd } from '../../utils/dom/putCaretAtEnd';
import {
  editTodo,
  findTodoUnderWay,
  leaveTodoCreation,
  openTodoCreation,
  refreshTodoLists,
} from '../layout/windowTodos';
import { openView } from '../views';

export function startTodo(): void {
  const reading = findTodoUnderWay();
  if (reading) void startNextTodo(reading);
  else showNewTodo();
}

/** The former one is still being stored, and goes on without the dialog. */
function startNextTodo(reading: Promise<unknown>): Promise<void> {
  return catchWords(async (words) => {
    await reading;
    keepForNext(await words.takeKeys());
    // When something was wrong in it, it stays, and the keyboard goes there.
    if (findTodoUnderWay()) flushSync(replaceTodo);
    else showNewTodo();
    await typeHomeless();
  });
}

function replaceTodo(): void {
  leaveTodoCreation();
  openTodoCreation();
}

function showNewTodo(): void {
  closePopups(); // They would keep the keyboard.
  showTodos();
  // The key works in the dialog, too.
  const field = document.querySelector<HTMLInputElement>(`[name="${NEW_TODO}"]`);
  field?.focus();
  putCaretAtEnd(field);
  openTodoCreation();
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
