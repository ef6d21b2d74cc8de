import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { todoRecord } from '../../../../common/testRecords';
import type { TodoRecord } from '../../../../common/types/todos/todo';
import type { DesktopWindow } from '../../../shell';
import { createRecordingShell, type RecordingShell } from '../../../shell/recording/RecordingShell';
import { ONE_DISPLAY } from '../../../shell/recording/RecordingThread';
import { ALL_ABILITIES } from '../../../shell/thread/abilities';
import { WindowRegistry } from '../WindowRegistry';
import { type AnsweredReminder, TodoReminders } from './TodoReminders';

let recording: RecordingShell;
let registry: WindowRegistry;
let reminders: TodoReminders;
let answers: AnsweredReminder[];
let onAnswer: () => void;

beforeEach(() => {
  vi.useFakeTimers();
  recording = createRecordingShell('/nowhere');
  registry = new WindowRegistry(recording.shell, Date.now);
  answers = [];
  onAnswer = () => {};
  reminders = new TodoReminders(registry, recording.shell, (answer) => {
    answers.push(answer);
    onAnswer();
  });
});
afterEach(() => vi.useRealTimers());

const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);
const findToast = () => registry.windows.get('todo-reminder');

function getToast(): DesktopWindow {
  const toast = findToast();
  if (!toast) throw new Error('No reminder is shown');
  return toast;
}

/** What the page was told last: the todo, how many wait, how many there are. */
const shown = () => {
  const reminder = recording.pages.pushed.at(-1)?.payload as {
    todo: TodoRecord;
    remainingCount: number;
    totalCount: number;
  };
  return [reminder.todo.id, reminder.remainingCount, reminder.totalCount];
};

const makeTodo = (id: number) => todoRecord({ id, sync_id: `todo-${id}`, due_date: '2024-05-01' });

describe('reminding', () => {
  it('has the system tell of each todo, too, where the reminder may lie behind other windows', async () => {
    const { shell, desktop } = createRecordingShell('/nowhere', { ...ALL_ABILITIES, alwaysOnTop: false });
    registry = new WindowRegistry(shell, Date.now);
    const covered = new TodoReminders(registry, shell, () => {});
    await Promise.all([1, 2, 2].map((id) => covered.show(todoRecord({ id, content: `todo ${id}` }))));
    await wait(0);
    const notices = desktop.calls.flatMap(([name, notice]) => (name === 'showNotification' ? [notice] : []));
    expect(notices).toMatchObject([{ body: 'todo 1' }, { body: 'todo 2' }]);
    await wait(300);
    expect(getToast().isFocused()).toBe(false);
    shell.hear('notificationClicked', { id: 2 });
    await wait(0);
    expect(getToast().isFocused()).toBe(true);
  });

  it('shows one todo after the other and goes after the last answer', async () => {
    const queued = await Promise.all([1, 2, 3, 2].map((id) => reminders.show(makeTodo(id))));
    expect(queued.map((answer) => answer.success && answer.queued)).toEqual([true, true, true, false]);
    expect(shown()).toEqual([1, 2, 3]);
    await wait(300);
    const toast = getToast();
    expect(toast.getPosition()).toEqual([1920 - 360 - 16, 1040 - 156 - 16]);

    reminders.answer({ type: 'complete' });
    expect(shown()).toEqual([2, 1, 2]);
    reminders.answer({ type: 'snooze', minutes: 10 });
    expect(shown()).toEqual([3, 0, 1]);
    reminders.answer({ type: 'dismiss' });
    expect(answers.map(({ type, todo }) => [type, todo.id])).toEqual([
      ['complete', 1],
      ['snooze', 2],
      ['dismiss', 3],
    ]);
    await wait(100);
    expect(toast.isDestroyed()).toBe(false);
    await wait(150);
    expect(toast.isDestroyed()).toBe(true);
    expect(reminders.answer({ type: 'open' })).toEqual({
      success: false,
      error: 'no active todo reminder',
    });
  });

  it('rests on the primary display, also with another one beyond its edge', async () => {
    const beyond = { ...ONE_DISPLAY.bounds, x: ONE_DISPLAY.bounds.width };
    const second = { ...ONE_DISPLAY, id: 'second', bounds: beyond, workArea: beyond };
    recording.shell.hear('displaysChanged', { displays: [ONE_DISPLAY, second] });
    await reminders.show(makeTodo(1));
    await wait(300);
    expect(getToast().getBounds().x).toBe(1920 - 360 - 16);
  });

  it('turns the leaving window back for a todo that falls due meanwhile', async () => {
    await reminders.show(makeTodo(1));
    await wait(300);
    const toast = getToast();
    reminders.answer({ type: 'complete' });
    await wait(100);
    await reminders.show(makeTodo(2));
    await wait(1000);
    expect(findToast()).toBe(toast);
    expect(toast.getBounds().x).toBe(1544);
    expect(shown()).toEqual([2, 0, 1]);
  });

  it('shows todos as they are now, also while an answer changes them, and drops what is settled', async () => {
    for (const id of [1, 2, 3, 4]) await reminders.show(makeTodo(id));
    const stored = new Map([1, 3, 4].map((id) => [id, { ...makeTodo(id), content: 'renamed' }]));
    const reread = () => reminders.reread((id) => stored.get(id));
    reread();
    expect(shown()).toEqual([1, 2, 3]);
    expect(recording.pages.pushed.at(-1)?.payload).toMatchObject({ todo: { content: 'renamed' } });

    stored.delete(1);
    onAnswer = reread;
    reminders.answer({ type: 'complete' });
    expect(shown()).toEqual([3, 1, 2]);
    stored.clear();
    reread();
    await wait(300);
    expect(findToast()).toBeUndefined();
  });

  it('never takes the focus', async () => {
    const main = recording.shell.windows.create({ page: 'index', width: 800, height: 600 });
    await wait(0);
    await reminders.show(makeTodo(1));
    await wait(300);
    expect([getToast().isVisible(), main.isFocused()]).toEqual([true, true]);
  });
});

describe('a reminder whose page', () => {
  it('crashed is shown again at once', async () => {
    await reminders.show(makeTodo(1));
    await reminders.show(makeTodo(2));
    await wait(300);
    const toast = getToast();
    recording.shell.hear('pageCrashed', { id: toast.id });
    await wait(300);
    expect(toast.isDestroyed()).toBe(true);
    const again = getToast();
    expect(again.isVisible()).toBe(true);
    expect(registry.takeStartData(again)).toMatchObject({ data: { todo: { id: 1 }, totalCount: 2 } });
  });

  it('crashed on its way out is gone', async () => {
    await reminders.show(makeTodo(1));
    await wait(300);
    reminders.answer({ type: 'complete' });
    recording.shell.hear('pageCrashed', { id: getToast().id });
    await wait(300);
    expect(findToast()).toBeUndefined();
  });

  it('could not be loaded comes with the next todo', async () => {
    const { openWindow } = recording.desktop;
    recording.desktop.openWindow = async () => {
      throw new Error('no page');
    };
    await expect(reminders.show(makeTodo(1))).rejects.toThrow('no page');
    expect(findToast()).toBeUndefined();

    recording.desktop.openWindow = openWindow;
    expect(await reminders.show(makeTodo(2))).toEqual({ success: true, queued: true });
    expect(shown()).toEqual([1, 1, 2]);
  });
});
