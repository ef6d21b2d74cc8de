import { errorMessage } from '../../../common/errorMessage';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { createTodo } from '../../api/todos';
import { repeatWhileFull } from '../../store/saving/repeatWhileFull';
import { refreshTodoCache } from '../../store/todos/todoCache';
import { formValuesToTodo, type TodoFormValues } from '../../todos/form/todoFormValues';
import { reportResult } from '../../ui/notify/notify';
import { debugLogger } from '../../utils/debugLogger';
import { makeTodoForm } from './todoForm';
import { findUnfinishedTodo, useWindowStore } from './useWindowStore';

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
  useWindowStore.setState({ todoForm: null });
}

/** What was typed is there again when the dialog is opened the next time. */
export function leaveTodoCreation(): void {
  useWindowStore.setState((state) => ({ todoForm: null, unfinishedTodo: findUnfinishedTodo(state) }));
}

/** After a failure the dialog stays open with what was entered. */
export async function createTodoFromForm(form: TodoFormValues): Promise<void> {
  const failure = await createTodoOf(form);
  if (!failure) return;
  reportResult({ success: false, error: failure }, '新建待办');
  const { todoForm } = useWindowStore.getState();
  const isWanted = () => todoForm !== null && useWindowStore.getState().todoForm === todoForm;
  repeatWhileFull('todo', { failure, isWanted, send: () => createTodoOf(form) });
}

/** Answers why there is none. */
async function createTodoOf(form: TodoFormValues): Promise<string | undefined> {
  const todo = formValuesToTodo(form);
  debugLogger.log('[App] 创建待办事项:', form.due_date, form.due_time, todo.due_date);
  try {
    await createTodo(todo);
  } catch (error) {
    console.error('创建待办事项失败:', error);
    return errorMessage(error) || '未知原因';
  }
  useWindowStore.setState({ todoForm: null });
  refreshTodosAndCalendar();
  debugLogger.log('[App] 待办事项创建成功');
  return undefined;
}
