import { findBridge } from '../../api/bridge';
import { fetchTodos } from '../../api/todos';
import { claimWords } from '../../utils/relayWords';
import { hearPageKeys } from '../../utils/shortcuts/hearPageKeys';
import { useWindowStore } from '../layout/useWindowStore';
import { changeTodoForm, editTodo, openTodoCreation, refreshTodoLists } from '../layout/windowTodos';
import { createNoteInWindow } from '../toolbar/jotNote';
import { openView } from '../views';
import { startNote } from './openNotes';

/** What the tray, the system-wide keys and the reminders ask for. */
const HEARERS: Readonly<Record<string, (payload: unknown) => void>> = {
  'create-new-note': () => void startNote(),
  'create-new-todo': startTodo,
  'quick-input': () => void createNoteInWindow(),
  'open-settings': () => openView('settings'),
  'todo:focus': (id) => {
    showTodo(id).catch((error) => console.error('聚焦待办失败:', error));
  },
};

/** Answers how to end it. */
export function followLegacyEvents(): () => void {
  // Pressed in this window, the keys are heard without the core.
  const endKeys = hearPageKeys({
    'new-note': startNote,
    'new-todo': startTodo,
    'quick-input': createNoteInWindow,
  });
  const legacyIpc = findBridge()?.legacyIpc;
  for (const [event, hear] of Object.entries(HEARERS)) {
    legacyIpc?.on(event, (_event, payload) => hear(payload));
  }
  return () => {
    endKeys();
    // Nobody else in this page hears these.
    for (const event of Object.keys(HEARERS)) legacyIpc?.removeAllListeners(event);
  };
}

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

async function showTodo(id: unknown): Promise<void> {
  openView('todo');
  refreshTodoLists();
  const todos = await fetchTodos({ includeCompleted: true });
  const todo = todos.find((candidate) => String(candidate.id) === String(id));
  if (todo) editTodo(todo);
}
