import { errorMessage } from '../../../common/errorMessage';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { createTodo, updateTodo } from '../../api/todos';
import { untilUserPauses } from '../../store/followUser';
import { makeId } from '../../store/main/makeId';
import { sendAgain } from '../../store/saving/sendAgain';
import { refreshTodoCache } from '../../store/todos/todoCache';
import {
  changesToTodo,
  formValuesToTodo,
  hasWords,
  type TodoDraft,
  type TodoFormValues,
} from '../../todos/form/todoFormValues';
import { reportResult } from '../../ui/notify/notify';
import { debugLogger } from '../../utils/debugLogger';
import { makeTodoForm } from './todoForm';
import { findOpenDraft, useWindowStore } from './useWindowStore';

/** Longer than between two letters. */
const WORD_PAUSE_MS = 800;

type ReadForm = () => Promise<TodoFormValues | undefined>;

/** By draft: todos that are there, but not yet with all that was typed on while they were being stored. */
const created = new Map<TodoDraft['id'], { readonly todoId: number; readonly form: TodoFormValues }>();

let lastReading: Promise<unknown> | undefined;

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
    if (findOpenDraft(state)) return state; // Its shortcut works in the dialog, too, where the user may be writing.
    const draft = { id: makeId(), values: makeTodoForm(presets) };
    return { openDraftId: draft.id, todoDrafts: [draft, ...state.todoDrafts.filter(isWorthKeeping)] };
  });
}

/** The description reports its last keys when it goes, and by then its todo can be among those that were left. */
export function changeTodoDraft(id: TodoDraft['id'], values: TodoFormValues): void {
  useWindowStore.setState(({ todoDrafts }) => ({
    todoDrafts: todoDrafts.map((draft) => (draft.id === id ? { id, values } : draft)),
  }));
}

/** What was typed is offered when the dialog is opened the next time. */
export function leaveTodoCreation(): void {
  useWindowStore.setState(({ todoDrafts }) => ({
    openDraftId: null,
    todoDrafts: todoDrafts.filter(isWorthKeeping),
  }));
}

/** Takes the place of the todo in the open dialog, which is left. */
export function continueTodo(openDraftId: TodoDraft['id']): void {
  leaveTodoCreation();
  useWindowStore.setState({ openDraftId });
}

/** Closes the dialog, too, when the todo stands there. */
export function dropTodoDraft(id: TodoDraft['id']): void {
  created.delete(id);
  useWindowStore.setState(({ todoDrafts, openDraftId }) => ({
    openDraftId: openDraftId === id ? null : openDraftId,
    todoDrafts: todoDrafts.filter((draft) => draft.id !== id),
  }));
}

/**
 * The dialog can be left, or be open for the next todo, before this one is stored. After a failure it stays there, or is
 * offered. `read` answers what stands in the dialog, and nothing while something in it is wrong.
 */
export async function createTodoFromDraft(id: TodoDraft['id'], read: ReadForm): Promise<void> {
  if (isWanted(id)) return;
  const readNow = async () => (isOpen(id) ? read() : findValues(id));
  let form: TodoFormValues | undefined;
  const failure = await whileWanted(id, async () => {
    const reading = read();
    lastReading = reading.catch(() => undefined);
    form = await reading;
    return form && storeDraft(id, form, readNow);
  });
  if (!form || !failure) return;
  reportResult({ success: false, error: failure }, '新建待办');
  const [refused, values] = [form, findValues(id)];
  const send = () => whileWanted(id, () => storeDraft(id, refused, readNow));
  sendAgain(id, { failure, isWanted: () => findValues(id) === values && !isWanted(id), send });
}

/** The next todo can begin once this one was read: the pictures in its description may still be on their way. */
export function findTodoUnderWay(): Promise<unknown> | undefined {
  const { openDraftId } = useWindowStore.getState();
  return openDraftId !== null && isWanted(openDraftId) ? lastReading : undefined;
}

const isWorthKeeping = ({ values }: TodoDraft) => hasWords(values);
const isOpen = (id: TodoDraft['id']) => useWindowStore.getState().openDraftId === id;
const isWanted = (id: TodoDraft['id']) => useWindowStore.getState().wantedDraftIds.includes(id);
const findValues = (id: TodoDraft['id']) =>
  useWindowStore.getState().todoDrafts.find((draft) => draft.id === id)?.values;

async function whileWanted<Answer>(id: TodoDraft['id'], work: () => Promise<Answer>): Promise<Answer> {
  useWindowStore.setState(({ wantedDraftIds }) => ({ wantedDraftIds: [...wantedDraftIds, id] }));
  try {
    return await work();
  } finally {
    useWindowStore.setState(({ wantedDraftIds }) => ({
      wantedDraftIds: wantedDraftIds.filter((other) => other !== id),
    }));
  }
}

/** Answers why it isn't all stored. */
async function storeDraft(
  id: TodoDraft['id'],
  form: TodoFormValues,
  readNow: ReadForm,
): Promise<string | undefined> {
  const todo = formValuesToTodo(form);
  debugLogger.log('[App] 创建待办事项:', form.due_date, form.due_time, todo.due_date);
  try {
    let stored = created.get(id) ?? { todoId: (await createTodo(todo)).id, form };
    for (;;) {
      created.set(id, stored);
      const now = await readNow();
      const changes = now && changesToTodo(now, stored.form);
      if (!changes) break;
      await updateTodo(stored.todoId, changes);
      stored = { todoId: stored.todoId, form: now };
      await untilUserPauses(WORD_PAUSE_MS); // or the dialog would go in the middle of a word
    }
  } catch (error) {
    console.error('创建待办事项失败:', error);
    return errorMessage(error) || '未知原因';
  }
  dropTodoDraft(id);
  refreshTodosAndCalendar();
  debugLogger.log('[App] 待办事项创建成功');
  return undefined;
}
