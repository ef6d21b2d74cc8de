import { beforeEach, expect, it, vi } from 'vitest';
import { errorMessage } from '../../../common/errorMessage';
import { todoRecord } from '../../../common/testRecords';
import type { ResultEnvelope } from '../../../common/types/result';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { startFakeCore } from '../../api/fakeCore';
import { usePrefsStore } from '../../store/usePrefsStore';
import type { TodoFormValues } from '../../todos/form/todoFormValues';
import { collectToasts, resetWindow } from '../testWindow';
import { findLeftDraft, findOpenDraft, useWindowStore } from './useWindowStore';
import {
  changeTodoDraft,
  continueTodo,
  createTodoFromDraft,
  dropTodoDraft,
  leaveTodoCreation,
  openTodoCreation,
} from './windowTodos';

beforeEach(() => {
  resetWindow();
  // The second argument replaces the whole state instead of merging, so no preference of one test
  // reaches the next.
  usePrefsStore.setState(usePrefsStore.getInitialState(), true);
});

/**
 * Reads the store anew on each call, because a draft is replaced when it changes. It throws when
 * no dialog is open, so a test that wrongly expects one fails here with a clear message.
 */
const draft = () => {
  const open = findOpenDraft(useWindowStore.getState());
  if (!open) throw new Error('The dialog is closed');
  return open;
};
const form = () => draft().values;
/**
 * A change hands over the whole form, so the typed fields are laid over the current ones.
 */
const type = (typed: Partial<TodoFormValues>) => changeTodoDraft(draft().id, { ...form(), ...typed });
/**
 * The second argument answers with whichever draft is open when it is called, not with the one
 * that was open when the creation began.
 */
const create = () => createTodoFromDraft(draft().id, async () => form());
const offered = () => findLeftDraft(useWindowStore.getState());
const isClosed = () => !findOpenDraft(useWindowStore.getState());

it('begins with the day that the user prefers, or the one that was asked for', () => {
  // Months count from 0, so this is 5 March, half an hour before midnight. West of Greenwich it is
  // already 6 March in UTC, and the expected date is the local one.
  vi.useFakeTimers({ now: new Date(2025, 2, 5, 23, 30) });
  openTodoCreation();
  expect(form().due_date).toBe('');
  usePrefsStore.setState({ todoDefaultDue: 'today' });
  // Dropped before the next opening, since opening again can keep the draft that is already there,
  // as the next test shows.
  dropTodoDraft(draft().id);
  openTodoCreation();
  expect(form().due_date).toBe('2025-03-05');
  dropTodoDraft(draft().id);
  openTodoCreation({ due_date: '2025-04-01' });
  expect(form().due_date).toBe('2025-04-01');
  vi.useRealTimers();
});

it('offers a todo that was left as a whole, and begins the next one without its details', () => {
  const stored = () => localStorage.getItem('zezar-todo-drafts');
  openTodoCreation();
  type({ content: 'Call mum', description: 'about the party', tags: 'family' });
  // Opening while the dialog is open keeps the text, which is already in localStorage at this
  // point.
  openTodoCreation();
  expect([form().content, stored()]).toEqual(['Call mum', expect.stringContaining('party')]);
  leaveTodoCreation();
  // After leaving, the same call begins an empty form that has only the requested day.
  openTodoCreation({ due_date: '2025-04-01' });
  expect(form()).toMatchObject({ content: '', description: '', tags: '', due_date: '2025-04-01' });
  type({ content: 'Milk' });

  // The two drafts change places: the call is open again and the milk is offered. The empty due
  // date shows that the day belonged to the other draft.
  continueTodo(offered()?.id ?? '');
  expect(form()).toMatchObject({ content: 'Call mum', description: 'about the party', due_date: '' });
  expect(offered()?.values.content).toBe('Milk');
  dropTodoDraft(draft().id);
  expect(isClosed()).toBe(true);
  // Only the dropped draft leaves the storage, and the one left behind remains there.
  expect(stored()).not.toContain('party');
  expect(stored()).toContain('Milk');
});

it('stores a todo whose dialog was left meanwhile, without what is typed next', async () => {
  // Collects the resolve function of each request, so the test can answer the milk and the eggs
  // one by one.
  const answers: ((answer: ResultEnvelope<TodoRecord>) => void)[] = [];
  const core = startFakeCore({ 'todo:create': () => new Promise((resolve) => answers.push(resolve)) });
  openTodoCreation({ content: 'milk' });
  const milk = create();
  // The request doesn't have to go out in the same tick as the call, so the test waits until it
  // has arrived.
  await vi.waitFor(() => expect(answers).toHaveLength(1));
  leaveTodoCreation();
  openTodoCreation();
  type({ content: 'eggs' });
  expect(offered(), 'it is on its way').toBeUndefined();
  answers[0]?.({ success: true, data: todoRecord({ id: 1 }) });
  await milk;
  // The answer for the milk must neither close nor change the dialog that now holds the eggs.
  expect(form().content).toBe('eggs');
  const eggs = create();
  await vi.waitFor(() => expect(answers).toHaveLength(2));
  leaveTodoCreation();
  vi.spyOn(console, 'error').mockReturnValue();
  answers[1]?.({ success: false, error: '无效' });
  await eggs;
  // Once storing has failed, the draft is no longer on its way and can be offered again.
  expect(offered()?.values.content).toBe('eggs');
  expect(core.asked('todo:create')).toMatchObject([[{ content: 'milk' }], [{ content: 'eggs' }]]);
  expect(core.asked('todo:update')).toEqual([]);
});

it('creates the todo at its local time, and lets the lists load it', async () => {
  const core = startFakeCore({ 'todo:create': () => ({ success: true, data: todoRecord({ id: 1 }) }) });
  openTodoCreation({ content: 'Call', due_date: '2025-03-05', due_time: '09:00' });
  await create();
  // Nine o'clock local time as a UTC string. In a zone one hour ahead of UTC that is 08:00.
  const due = new Date(2025, 2, 5, 9).toISOString();
  expect(core.asked('todo:create')).toMatchObject([[{ content: 'Call', due_date: due }]]);
  expect(useWindowStore.getState()).toMatchObject({
    openDraftId: null,
    todoDrafts: [],
    todoRefreshCount: 1,
    calendarRefreshCount: 1,
  });
});

it('gives the todo also what was typed on while it was being stored', async () => {
  const todo = todoRecord({ id: 7 });
  const core = startFakeCore({
    'todo:create': () => {
      // Types while the request is still being answered, so the stored text is already out of date
      // when the record comes back.
      type({ content: 'call mum about the party' });
      return { success: true, data: todo };
    },
    'todo:update': () => ({ success: true, data: todo }),
  });
  openTodoCreation({ content: 'call mum' });
  await create();
  // The update carries only the field that changed, and the dialog closes afterwards.
  expect(core.asked('todo:update')).toEqual([[7, { content: 'call mum about the party' }]]);
  expect(isClosed()).toBe(true);
});

it('does not go in the middle of a word that is typed on', async () => {
  vi.useFakeTimers();
  const todo = todoRecord({ id: 7 });
  const core = startFakeCore({
    'todo:create': () => {
      // Declared further down, which works because this function runs only after the creation has
      // started.
      typeOn('call mum ab');
      return { success: true, data: todo };
    },
    'todo:update': () => ({ success: true, data: todo }),
  });
  const field = document.body.appendChild(document.createElement('input'));
  // Sends a key press as well as the change, so that code watching the keyboard notices the typing
  // too.
  const typeOn = (content: string) => {
    field.dispatchEvent(new KeyboardEvent('keydown', { key: content.slice(-1), bubbles: true }));
    type({ content });
  };
  openTodoCreation({ content: 'call mum' });
  // Not awaited yet, because the clock has to be moved on while it runs.
  const creation = create();
  await vi.advanceTimersByTimeAsync(500);
  typeOn('call mum about');
  await vi.advanceTimersByTimeAsync(2000);
  await creation;
  // Looks at the last update only, so earlier ones may carry less, but the final one must have the
  // full text.
  expect(core.asked('todo:update').at(-1)).toEqual([7, { content: 'call mum about' }]);
  vi.useRealTimers();
});

it('stays open with its text when that fails, and says why', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const toasts = collectToasts();
  startFakeCore({ 'todo:create': () => ({ success: false, error: '磁盘已满' }) });
  openTodoCreation({ content: 'Call' });
  // The creation resolves even though it failed. The failure shows in the draft that is still open
  // and in the message.
  await create();
  expect(form().content).toBe('Call');
  expect(toasts).toMatchObject([{ text: '新建待办失败：磁盘已满' }]);
});

it('creates the todo by itself once a full disk has room again', async () => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockReturnValue();
  collectToasts();
  let isFull = true;
  const core = startFakeCore({
    'todo:create': () =>
      isFull
        ? { success: false, error: errorMessage(new Error('database or disk is full')) }
        : { success: true, data: todoRecord({ id: 1 }) },
  });
  openTodoCreation({ content: 'Call' });
  // Returns after the first failure, and the repeats come later by timer.
  await create();
  await vi.advanceTimersByTimeAsync(11_000);
  expect(form().content).toBe('Call');
  isFull = false;
  await vi.advanceTimersByTimeAsync(11_000);
  expect(isClosed()).toBe(true);
  // The first attempt and three repeats, all within 22 seconds of fake time. The disk has room
  // only after the first 11.
  expect(core.asked('todo:create')).toHaveLength(4);
  vi.useRealTimers();
});
