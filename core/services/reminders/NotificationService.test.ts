import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { dueDay } from '../../../common/dueDay';
import { describeInTimeZones } from '../../../common/testTimeZones';
import type { TodoColumns, TodoRecord } from '../../../common/types/todos/todo';
import { ChangeLogDAO } from '../../dao/ChangeLogDAO';
import { TagDAO } from '../../dao/TagDAO';
import { TodoDAO } from '../../dao/TodoDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { TagService } from '../tags/TagService';
import { TodoService } from '../todos/TodoService';
import { NotificationService } from './NotificationService';

const manager = useTestDatabase();
const stored = new TodoDAO(manager, new ChangeLogDAO(manager, { getDeviceId: () => 'this-device' }));
const todos = new TodoService(stored, new TagService(new TagDAO(manager)));

let reminders: NotificationService;
let shown: string[];
let card: TodoRecord;
const windowManager = {
  showTodoReminder: async (todo: TodoRecord) => {
    // Both lines run before any await, so the title is in shown as soon as checkDueTodos returns.
    // The card keeps the day it was shown for, which a test can answer later.
    shown.push(todo.content);
    card = todo;
  },
};

beforeEach(() => {
  // setTimeout stays real, so that a test can wait with it for a rejected promise while the clock
  // stands still.
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'] });
  vi.spyOn(console, 'log').mockImplementation(() => {});
  shown = [];
  reminders = new NotificationService();
  todos.setNotificationService(reminders);
  reminders.setWindowManager(windowManager);
});
afterEach(() => {
  reminders.removeAllListeners();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * Date counts months from 0, so onDay(8, 9) is 9:00 local time on 8 May 2026.
 */
const onDay = (day: number, hour: number, minute = 0) => new Date(2026, 4, day, hour, minute);
/**
 * A Date is stored as a UTC moment and a string as it stands, which allows whole days and local
 * times without a zone.
 */
const add = (content: string, due: Date | string, fields: TodoColumns = {}) =>
  stored.create({ content, due_date: typeof due === 'string' ? due : due.toISOString(), ...fields });

/** What a check at that moment reminds of. */
function checkAt(moment: Date): string[] {
  vi.setSystemTime(moment);
  shown = [];
  reminders.checkDueTodos();
  return shown;
}

describeInTimeZones('Reminders', () => {
  it('come once, an hour ahead of a time and from midnight on for a whole day', () => {
    add('at 23:30', onDay(8, 23, 30));
    add('next day at 00:30', '2026-05-09T00:30:00');
    add('next day', '2026-05-09');
    add('next day at 01:15', onDay(9, 1, 15));

    expect(checkAt(onDay(8, 8))).toEqual([]);
    expect(checkAt(onDay(8, 22, 29))).toEqual([]);
    expect(checkAt(onDay(8, 22, 30))).toEqual(['at 23:30']);
    expect(checkAt(onDay(8, 23, 45))).toEqual(['next day at 00:30']);
    expect(checkAt(onDay(9, 0, 0))).toEqual(['next day']);
    expect(checkAt(onDay(9, 0, 45))).toEqual(['next day at 01:15']);
    expect(checkAt(onDay(9, 12))).toEqual([]);
    // All four are still due at noon. The check before was silent only because they had been
    // reminded of.
    expect(todos.getDueTodosForNotification()).toHaveLength(4);
  });

  it('leave out what nobody can see', () => {
    vi.setSystemTime(onDay(8, 10));
    const parent = add('parent', '2026-06-01');
    const trashed = add('trashed', onDay(8, 10, 20), { is_deleted: 1 });
    add('subtask', onDay(8, 10, 20), { parent_todo_id: parent.sync_id });
    add('subtask without a time', '2026-05-08', { parent_todo_id: parent.sync_id });
    add('subtask in the trash', onDay(8, 10, 20), { parent_todo_id: trashed.sync_id });
    add('done', onDay(8, 10, 20), { is_completed: 1 });
    // A subtask comes in through findSoon, which needs a time of day, so the one without a time is
    // left out.
    expect(checkAt(onDay(8, 10))).toEqual(['subtask']);
  });

  it('hold until a todo is done, deleted or put off, also for a subtask whose time has passed', () => {
    vi.setSystemTime(onDay(8, 10));
    const due = onDay(8, 9);
    const parent = add('parent', '2026-06-01');
    const [subtask, done, trashed, later, soon] = [
      add('subtask', due, { parent_todo_id: parent.sync_id }),
      add('done', due, { is_completed: 1 }),
      add('trashed', due, { is_deleted: 1 }),
      add('put off', onDay(8, 12)),
      add('put off a little', onDay(8, 10, 30)),
    ];
    const held = [subtask, done, trashed, later, soon].filter(({ id }) => todos.findRemindedTodo(id));
    // The subtask from 9:00 is held because it is looked up by its id. At 10:00 the limit is
    // 11:00, so 10:30 still counts as near and 12:00 as put off.
    expect(held).toEqual([subtask, soon]);
  });

  // The last column lists the days of May with a reminder. In the second row, 9 May 2026 is 363
  // days after the start, which is 121 steps of 3. In the fourth, 8 May is 18 weeks after 2
  // January, an even number, so the week of the 12th and 15 May are skipped.
  it.each<[TodoColumns, Date | string, readonly number[]]>([
    [{ repeat_type: 'daily' }, onDay(8, 9), [8, 9, 10, 11, 12, 13, 14, 15]],
    [{ repeat_type: 'daily', repeat_interval: 3 }, '2025-05-11', [9, 12, 15]],
    [{ repeat_type: 'weekly', repeat_days: '2,5' }, '2026-05-08T23:30:00', [8, 12, 15]],
    [{ repeat_type: 'weekly', repeat_days: '2,5', repeat_interval: 2 }, '2026-01-02', [8]],
    [{ repeat_type: 'monthly' }, onDay(8, 3), [8]],
  ])('come on each day of a todo that nobody completes: %j from %s', (fields, due, days) => {
    vi.setSystemTime(onDay(7, 23, 59));
    add('Pill', due, fields);
    checkAt(onDay(7, 23, 59));
    const remindedOn = new Set<number>();
    for (let hour = 0; hour < 8 * 24; hour++) {
      // Hours above 23 roll over into the following days: hour 24 is 00:30 on the 9th.
      const moment = onDay(8, hour, 30);
      if (checkAt(moment).length > 0) remindedOn.add(moment.getDate());
    }
    expect([...remindedOn]).toEqual(days);
  });

  it('come again on the next day of a daily todo, completed just before midnight', () => {
    const { id } = add('Pill', '2026-05-08T00:05:00', { repeat_type: 'daily' });
    expect(checkAt(onDay(8, 23, 59))).toEqual(['Pill']);
    todos.toggleTodoComplete(id);
    expect(checkAt(onDay(9, 0, 0))).toEqual(['Pill']);
    expect(checkAt(onDay(9, 0, 1))).toEqual([]);
  });

  it('come and can be answered before midnight for the next day, also when today is done', () => {
    const { id } = add('Pill', '2026-05-08T00:30:00', { repeat_type: 'daily' });
    vi.setSystemTime(onDay(8, 0, 10));
    todos.toggleTodoComplete(id);
    expect(todos.findRemindedTodo(id)).toBeUndefined();
    // 23:40 and an hour is 00:40, past 00:30 on the 9th. So the card already names the 9th, and
    // answering it leads on to the 10th.
    expect(checkAt(onDay(8, 23, 40))).toEqual(['Pill']);
    expect(todos.completeRemindedTodo(card)).toMatchObject({
      due_date: '2026-05-10T00:30:00',
      completions: '["2026-05-08","2026-05-09"]',
    });
    expect(todos.findRemindedTodo(id)).toBeUndefined();
    expect(checkAt(onDay(9, 0, 30))).toEqual([]);
    expect(checkAt(onDay(9, 23, 40))).toEqual(['Pill']);
  });

  // The 8th is a Friday.
  it.each<[string, TodoColumns, string, Date, string, readonly string[]]>([
    ['in the morning', {}, '2026-05-07T20:00:00', onDay(8, 10), '2026-05-08T20:00:00', []],
    ['before the time', {}, '2026-05-07T08:00:00', onDay(8, 7, 30), '2026-05-08T08:00:00', ['Pill']],
    ['after the time', {}, '2026-05-07T08:00:00', onDay(8, 9), '2026-05-08T08:00:00', ['Pill']],
    ['days later', {}, '2026-05-07T20:00:00', onDay(12, 10), '2026-05-12T20:00:00', []],
    [
      'days later, when it was missed before',
      { repeat_interval: 2 },
      '2026-04-01T20:00:00',
      onDay(12, 10),
      '2026-05-13T20:00:00',
      [],
    ],
    [
      'days later, of a weekly todo',
      { repeat_type: 'weekly', repeat_days: '4' },
      '2026-05-07',
      onDay(12, 10),
      '2026-05-14',
      [],
    ],
    ['a day later, of a birthday', { repeat_type: 'yearly' }, '2026-05-07', onDay(8, 10), '2027-05-07', []],
  ])('name the day that is done when they are answered %s', (_, fields, due, answered, next, reminded) => {
    // The fields come last, so that a row can replace the daily repeat.
    const { id } = add('Pill', due, { repeat_type: 'daily', ...fields });
    expect(checkAt(onDay(7, 22))).toEqual(['Pill']);
    // The card names the day, not the row: every second day from 1 April reaches 7 May after 36
    // days, and that day must be the one completed.
    const day = dueDay(card.due_date);
    vi.setSystemTime(answered);
    expect(todos.completeRemindedTodo(card)).toMatchObject({
      due_date: next,
      completions: JSON.stringify([day]),
    });
    // The same card answered twice must not complete the following day too.
    expect(todos.completeRemindedTodo(card)).toBeUndefined();
    expect(todos.getTodoById(id)?.due_date).toBe(next);
    // The next day counts as new once it is near: 08:00 on the 8th is shown at 07:30 and at 09:00,
    // but 20:00 is not shown at 10:00.
    expect(checkAt(answered)).toEqual(reminded);
  });

  // New York and Berlin change their clocks on these days.
  it.each([
    [3, 8],
    [3, 29],
    [10, 25],
    [11, 1],
  ])('come once each day across %s/%s', (month, day) => {
    const at = (days: number, hour: number, minute = 0) =>
      new Date(2026, month - 1, day + days, hour, minute);
    vi.setSystemTime(at(-1, 0));
    const { id } = add('Late shift', at(-1, 2, 30), { repeat_type: 'daily' });

    const moments: Date[] = [];
    // Steps in elapsed time, so an hour that the clock skips or repeats is walked through as it
    // really passes.
    for (let time = at(-1, 0).getTime(); time < at(2, 0).getTime(); time += 15 * 60_000) {
      if (checkAt(new Date(time)).length > 0) moments.push(new Date(time));
      if (new Date(time).getHours() === 12 && new Date(time).getMinutes() === 0) todos.toggleTodoComplete(id);
    }
    // Takes the hour off the timestamp, not off the clock. New York skips 02:30 on 8 March, Date
    // makes it 03:30, and 60 minutes earlier is 01:30.
    const anHourAhead = (days: number) => new Date(at(days, 2, 30).getTime() - 60 * 60_000);
    expect(moments).toEqual([anHourAhead(-1), anHourAhead(0), anHourAhead(1)]);
  });
});

describe('A todo that was reminded of', () => {
  const TIME = onDay(8, 10);
  let id: number;
  beforeEach(() => {
    id = add('Call', onDay(8, 9)).id;
    expect(checkAt(TIME)).toEqual(['Call']);
  });

  it('is forgotten when it is no longer due, even as the only one', () => {
    todos.toggleTodoComplete(id);
    expect(checkAt(TIME)).toEqual([]);
    expect(reminders.getStatus().notifiedCount).toBe(0);
    todos.toggleTodoComplete(id);
    expect(checkAt(TIME)).toEqual(['Call']);
  });

  // What is missing, 0 or not a number becomes 10 minutes, numeric text is converted, and anything
  // below 1 is raised to 1.
  it.each([
    [10, 10],
    [undefined, 10],
    [0, 10],
    ['soon', 10],
    ['5', 5],
    [0.5, 1],
    [-5, 1],
  ])('rests when it is put off for %s minutes', (given, minutes) => {
    reminders.snoozeTodo(id, given);
    const end = TIME.getTime() + minutes * 60_000;
    // It still rests one millisecond before the end and no longer at the end itself. The reminder
    // shown then is remembered, so a minute later all is quiet.
    expect(checkAt(new Date(end - 1))).toEqual([]);
    expect(checkAt(new Date(end))).toEqual(['Call']);
    expect(checkAt(new Date(end + 60_000))).toEqual([]);
  });

  it('is not reminded of anew where the same day begins later', () => {
    add('All day', '2026-05-07');
    expect(checkAt(TIME)).toEqual(['All day']);
    vi.stubEnv('TZ', 'America/New_York');
    // Kept for later, so that a failing assertion can't leave the time zone changed.
    const shownThere = checkAt(TIME);
    vi.unstubAllEnvs();
    expect(shownThere).toEqual([]);
  });

  it('is reminded of anew when the history is reset', () => {
    reminders.resetNotificationHistory();
    expect(checkAt(TIME)).toEqual(['Call']);
  });
});

it('shows what became due before there was a window manager, each todo once', () => {
  vi.setSystemTime(onDay(8, 10));
  reminders.setWindowManager(null);
  const first = add('First', '2026-05-07');
  add('Second', onDay(8, 9));
  expect(checkAt(onDay(8, 10))).toEqual([]);
  // First is waiting already, so this call must not queue it twice.
  reminders.showTodoNotification(first);
  reminders.setWindowManager(windowManager);
  expect(shown).toEqual(['Second', 'First']);
  reminders.setWindowManager(windowManager);
  expect(shown).toHaveLength(2);
});

it('checks at once and every minute, until it is turned off', () => {
  vi.setSystemTime(onDay(8, 10));
  const check = vi.fn();
  reminders.on('check-due-todos', check);
  reminders.start();
  expect(check).toHaveBeenCalledTimes(1);
  vi.advanceTimersByTime(120_000);
  expect(check).toHaveBeenCalledTimes(3);

  reminders.setCheckInterval(1000);
  vi.advanceTimersByTime(2000);
  // The new interval starts the service again: one check at once and two more in 2 seconds make 6.
  expect(check).toHaveBeenCalledTimes(6);
  expect(reminders.getStatus()).toEqual({
    isEnabled: true,
    isRunning: true,
    checkInterval: 1000,
    notifiedCount: 0,
  });

  reminders.setEnabled(false);
  vi.advanceTimersByTime(2000);
  reminders.checkDueTodos();
  reminders.handleDueTodos([add('Call', '2026-05-08')]);
  expect(check).toHaveBeenCalledTimes(6);
  expect(shown).toEqual([]);
  reminders.setEnabled(true);
  expect(shown).toEqual(['Call']);
  reminders.stop();
  expect(reminders.getStatus().isRunning).toBe(false);
});

it('goes on when a check or a window fails', async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
  const failure = new Error('no window');
  reminders.setWindowManager({ showTodoReminder: () => Promise.reject(failure) });
  add('Call', '2026-05-08');
  checkAt(onDay(8, 10));
  // The rejection is logged only after checkAt has returned, so the test lets pending promises run
  // first.
  await new Promise((resolve) => setTimeout(resolve));
  expect(logged).toHaveBeenCalledWith('显示待办提醒窗口时出错:', failure);

  manager.close();
  checkAt(onDay(8, 10));
  expect(logged).toHaveBeenLastCalledWith('检查到期待办事项时出错:', new Error('数据库未初始化'));
});

describeInTimeZones('The text of a reminder', () => {
  beforeEach(() => void vi.setSystemTime(onDay(8, 10)));

  // A whole day that is today is not overdue at 10:00, though its midnight has passed.
  it.each<[TodoColumns, string]>([
    [{ is_important: 1, is_urgent: 1, due_date: '2026-05-07' }, '🔴 Call (已逾期 - 昨天)'],
    [{ is_important: 1, due_date: '2026-05-08' }, '🟡 Call (截止时间: 今天)'],
    [{ is_urgent: 1, due_date: '2026-05-09T09:05:00' }, '🟠 Call (截止时间: 明天 09:05)'],
    [{}, 'Call'],
  ])('for %j is "%s"', (fields, text) => {
    expect(reminders.formatNotificationBody(stored.create({ content: 'Call', ...fields }))).toBe(text);
  });

  it('names the days around today by the calendar', () => {
    // In New York this day has 23 hours.
    vi.setSystemTime(new Date(2026, 2, 8, 0, 30));
    expect(reminders.formatDateTime(new Date(2026, 2, 9, 14, 5))).toBe('明天 14:05');
    // Two days ahead gets no word of its own but the date.
    expect(reminders.formatDateTime(new Date(2026, 2, 10, 9))).toBe('03/10 09:00');
  });
});
