import { beforeEach, expect, it, vi } from 'vitest';
import { errorMessage } from '../../../common/errorMessage';
import { todoRecord } from '../../../common/testRecords';
import { startFakeCore } from '../../api/fakeCore';
import { usePrefsStore } from '../../store/usePrefsStore';
import { collectToasts, resetWindow } from '../testWindow';
import { useWindowStore } from './useWindowStore';
import {
  cancelTodoCreation,
  changeTodoForm,
  createTodoFromForm,
  leaveTodoCreation,
  openTodoCreation,
} from './windowTodos';

beforeEach(() => {
  resetWindow();
  usePrefsStore.setState(usePrefsStore.getInitialState(), true);
});

const form = () => {
  const { todoForm } = useWindowStore.getState();
  if (!todoForm) throw new Error('The dialog is closed');
  return todoForm;
};

it('begins with the day that the user prefers, or the one that was asked for', () => {
  vi.useFakeTimers({ now: new Date(2025, 2, 5, 23, 30) });
  openTodoCreation();
  expect(form().due_date).toBe('');
  usePrefsStore.setState({ todoDefaultDue: 'today' });
  cancelTodoCreation();
  openTodoCreation();
  expect(form().due_date).toBe('2025-03-05');
  cancelTodoCreation();
  openTodoCreation({ due_date: '2025-04-01' });
  expect(form().due_date).toBe('2025-04-01');
  vi.useRealTimers();
});

it('keeps what is typed when it is left, asked for again, or the program ends, and drops it with 取消', () => {
  const stored = () => localStorage.getItem('zezar-unfinished-todo');
  openTodoCreation();
  changeTodoForm({ ...form(), content: 'Call' });
  openTodoCreation();
  expect([form().content, stored()]).toEqual(['Call', expect.stringContaining('"Call"')]);
  leaveTodoCreation();
  openTodoCreation({ due_date: '2025-04-01' });
  expect(form()).toMatchObject({ content: 'Call', due_date: '2025-04-01' });
  cancelTodoCreation();
  expect(stored()).not.toContain('"Call"');
  openTodoCreation();
  expect(form().content).toBe('');
});

it('creates the todo at its local time, and lets the lists load it', async () => {
  const core = startFakeCore({ 'todo:create': () => ({ success: true, data: todoRecord({ id: 1 }) }) });
  openTodoCreation({ content: 'Call', due_date: '2025-03-05', due_time: '09:00' });
  await createTodoFromForm(form());
  const due = new Date(2025, 2, 5, 9).toISOString();
  expect(core.asked('todo:create')).toMatchObject([[{ content: 'Call', due_date: due }]]);
  expect(useWindowStore.getState()).toMatchObject({
    todoForm: null,
    todoRefreshCount: 1,
    calendarRefreshCount: 1,
  });
});

it('gives the todo also what was typed on while it was being stored', async () => {
  const todo = todoRecord({ id: 7 });
  const core = startFakeCore({
    'todo:create': () => {
      changeTodoForm({ ...form(), content: 'call mum about the party' });
      return { success: true, data: todo };
    },
    'todo:update': () => ({ success: true, data: todo }),
  });
  openTodoCreation({ content: 'call mum' });
  await createTodoFromForm(form());
  expect(core.asked('todo:update')).toEqual([[7, { content: 'call mum about the party' }]]);
  expect(useWindowStore.getState().todoForm).toBeNull();
});

it('does not go in the middle of a word that is typed on', async () => {
  vi.useFakeTimers();
  const todo = todoRecord({ id: 7 });
  const core = startFakeCore({
    'todo:create': () => {
      typeOn('call mum ab');
      return { success: true, data: todo };
    },
    'todo:update': () => ({ success: true, data: todo }),
  });
  const field = document.body.appendChild(document.createElement('input'));
  const typeOn = (content: string) => {
    field.dispatchEvent(new KeyboardEvent('keydown', { key: content.slice(-1), bubbles: true }));
    changeTodoForm({ ...form(), content });
  };
  openTodoCreation({ content: 'call mum' });
  const creation = createTodoFromForm(form());
  await vi.advanceTimersByTimeAsync(500);
  typeOn('call mum about');
  await vi.advanceTimersByTimeAsync(2000);
  await creation;
  expect(core.asked('todo:update').at(-1)).toEqual([7, { content: 'call mum about' }]);
  vi.useRealTimers();
});

it('stays open with its text when that fails, and says why', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const toasts = collectToasts();
  startFakeCore({ 'todo:create': () => ({ success: false, error: '磁盘已满' }) });
  openTodoCreation({ content: 'Call' });
  await createTodoFromForm(form());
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
  await createTodoFromForm(form());
  await vi.advanceTimersByTimeAsync(11_000);
  expect(form().content).toBe('Call');
  isFull = false;
  await vi.advanceTimersByTimeAsync(11_000);
  expect(useWindowStore.getState().todoForm).toBeNull();
  expect(core.asked('todo:create')).toHaveLength(4);
  vi.useRealTimers();
});
