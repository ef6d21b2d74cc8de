import { errorMessage } from '../../../common/errorMessage';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { createTodo, updateTodo } from '../../api/todos';
import { untilUserPauses } from '../../store/followUser';
import { sendAgain } from '../../store/saving/sendAgain';
import { refreshTodoCache } from '../../store/todos/todoCache';
import { changesToTodo, formValuesToTodo, type TodoFormValues } from '../../todos/form/todoFormValues';
import { reportResult } from '../../ui/notify/notify';
import { debugLogger } from '../../utils/debugLogger';
import { makeTodoForm } from './todoForm';
import { findUnfinishedTodo, useWindowStore } from './useWindowStore';

/** Longer than between two letters. */
const WORD_PAUSE_MS = 800;

/** The todo of the open dialog, which waits for what was typed on while it was being stored. */
let created: { readonly id: number; readonly form: TodoFormValues } | undefined;

/** Under way from the user's yes on. */
let storing: Promise<unknown> | undefined;

export function editTodo(editedTodo: TodoRecord): void {
  useWindowStore.setState({ editedTodo });
}

export function closeTodo(): void {
  useWindowStore.setState({ editedTodo: null });
}

/** Lets the lists show what has changed. */
export function refreshTodoLists(): void {
  useWindowStore.setState(({ todoRefreshCount }) => ({ todoRefreshCount: todoRefreshCount + 1 }));
}

export function refreshTodosAndCalendar(): void {
  refreshTodoLists();
  useWindowStore.setState(({ calendarRefreshCount }) => ({ calendarRefreshCount: calendarRefreshCount + 1 }));
}

/** For whoever has changed a todo. */
export function announceTodoChange(): void {
  void refreshTodoCache();
  refreshTodosAndCalendar();
}

export function openTodoCreation(presets?: Partial<TodoFormValues>): void {
  useWindowStore.setState((state) => {
    if (state.todoForm) return state; // Its shortcut works in the dialog, too, where the user may be writing.
    return { todoForm: makeTodoForm({ ...state.unfinishedTodo, ...presets }), unfinishedTodo: null };
  });
}

/** The description reports its last keys when it goes, and that must not open the dialog again. */
export function changeTodoForm(todoForm: TodoFormValues): void {
  useWindowStore.setState((state) => (state.todoForm ? { todoForm } : state));
}

export function cancelTodoCreation(): void {
  created = undefined;
  useWindowStore.setState({ todoForm: null });
}

/** What was typed is there again when the dialog is opened the next time. */
export function leaveTodoCreation(): void {
  created = undefined;
  useWindowStore.setState((state) => ({ todoForm: null, unfinishedTodo: findUnfinishedTodo(state) }));
}

/** After a failure the dialog stays open with what was entered. `readOn` tells what stands in it later. */
export async function createTodoFromForm(form: TodoFormValues, readOn = readForm): Promise<void> {
  const send = () => storeForm(form, readOn);
  const isStored = send();
  storing = isStored;
  const failure = await isStored;
  storing = undefined;
  if (!failure) return;
  reportResult({ success: false, error: failure }, '新建待办');
  const { todoForm } = useWindowStore.getState();
  const isWanted = () => todoForm !== null && useWindowStore.getState().todoForm === todoForm;
  sendAgain('todo', { failure, isWanted, send });
}

/** The todo of the open dialog is being stored: what the user types for the next one has to wait until then. */
export const findTodoUnderWay = (): Promise<unknown> | undefined => storing;

const readForm = async () => useWindowStore.getState().todoForm;

/** Answers why it isn't all stored. */
async function storeForm(form: TodoFormValues, readOn: typeof readForm): Promise<string | undefined> {
  const todo = formValuesToTodo(form);
  debugLogger.log('[App] 创建待办事项:', form.due_date, form.due_time, todo.due_date);
  try {
    let stored = created ?? { id: (await createTodo(todo)).id, form };
    for (;;) {
      created = stored;
      const now = await readOn();
      const changes = now && changesToTodo(now, stored.form);
      if (!now?.content.trim() || !changes) break;
      await updateTodo(stored.id, changes);
      stored = { id: stored.id, form: now };
      await untilUserPauses(WORD_PAUSE_MS); // or the dialog would go in the middle of a word
    }
  } catch (error) {
    console.error('创建待办事项失败:', error);
    return errorMessage(error) || '未知原因';
  }
  cancelTodoCreation();
  refreshTodosAndCalendar();
  debugLogger.log('[App] 待办事项创建成功');
  return undefined;
}
