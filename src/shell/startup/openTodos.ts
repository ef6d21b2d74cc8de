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
  const { words } = await claimWords(place);
  const typed = await words;
  const { todoForm } = useWindowStore.getState();
  if (todoForm) changeTodoForm({ ...todoForm, content: typed + todoForm.content });
}

export async function showTodo(id: unknown): Promise<void> {
  openView('todo');
  refreshTodoLists();
  const todos = await fetchTodos({ includeCompleted: true });
  const todo = todos.find((candidate) => String(candidate.id) === String(id));
  if (todo) editTodo(todo);
}
