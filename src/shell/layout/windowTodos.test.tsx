import { beforeEach, expect, it, vi } from 'vitest';
import { todoRecord } from '../../../common/testRecords';
import { startFakeCore } from '../../api/fakeCore';
import { usePrefsStore } from '../../store/usePrefsStore';
import { collectToasts, resetWindow } from '../testWindow';
import { useWindowStore } from './useWindowStore';
import { cancelTodoCreation, changeTodoForm, createTodoFromForm, openTodoCreation } from './windowTodos';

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
  openTodoCreation();
  expect(form().due_date).toBe('2025-03-05');
  openTodoCreation({ due_date: '2025-04-01' });
  expect(form().due_date).toBe('2025-04-01');
  vi.useRealTimers();
});

it('gives back what was typed before the dialog was closed', () => {
  openTodoCreation();
  changeTodoForm({ ...form(), content: 'Call' });
  expect(localStorage.getItem('zezar-unfinished-todo')).toContain('"Call"');
  cancelTodoCreation();
  openTodoCreation({ due_date: '2025-04-01' });
  cancelTodoCreation();
  openTodoCreation();
  expect(form().content).toBe('Call');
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

it('stays open with its text when that fails, and says why', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const toasts = collectToasts();
  startFakeCore({ 'todo:create': () => ({ success: false, error: '磁盘已满' }) });
  openTodoCreation({ content: 'Call' });
  await createTodoFromForm(form());
  expect(form().content).toBe('Call');
  expect(toasts).toMatchObject([{ text: '新建待办失败：磁盘已满' }]);
});
