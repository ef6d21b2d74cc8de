import { fetchTodos } from '../../api/todos';
import { claimWords } from '../../utils/relayWords';
import { useWindowStore } from '../layout/useWindowStore';
import { changeTodoForm, editTodo, openTodoCreation, refreshTodoLists } from '../layout/windowTodos';
import { openView } from '../views';

export function startTodo(): void {
  openView('todo');
  openTodoCreation();
}

/** Until this window has the keyboard, the user types for the todo in another one, which offers the words at this place. */
export async function startTodoFrom(place: string): Promise<void> {
  startTodo();
  const waiting = useWindowStore.getState().todoForm?.content ?? '';
  const { words } = await claimWords(place);
  const typed = await words;
  const { todoForm } = useWindowStore.getState();
  if (!todoForm) return;
  // By now the user may be typing on here, behind what had waited in the dialog.
  const { content } = todoForm;
  const start = content.startsWith(waiting) ? waiting.length : 0;
  changeTodoForm({ ...todoForm, content: content.slice(0, start) + typed + content.slice(start) });
}

export async function showTodo(id: unknown): Promise<void> {
  openView('todo');
  refreshTodoLists();
  const todos = await fetchTodos({ includeCompleted: true });
  const todo = todos.find((candidate) => String(candidate.id) === String(id));
  if (todo) editTodo(todo);
}
