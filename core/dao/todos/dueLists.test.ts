import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { describeInTimeZones } from '../../../common/testTimeZones';
import type { TodoColumns } from '../../../common/types/todos/todo';
import { TodoDAO } from '../TodoDAO';
import { useTestDatabase } from '../testDatabase';

const manager = useTestDatabase();
const todos = new TodoDAO(manager);
const add = (content: string, due_date: string | null, fields: TodoColumns = {}) =>
  todos.create({ content, due_date, ...fields }, { skipChangeLog: true });
const contents = (list: readonly { readonly content: string }[]) => list.map(({ content }) => content);
/**
 * Months count from 0, so 3 is April. The hour is local, the answer is in UTC.
 */
const utc = (day: number, hour: number, minute = 0) => new Date(2026, 3, day, hour, minute).toISOString();

describeInTimeZones('Due todos', () => {
  beforeEach(() => {
    // The lists ask `new Date()` for today and now, so only `Date` is replaced.
    vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 3, 14, 10) });

    // As they are due, stored in every form and in another order.
    add('tomorrow at 00:01', '2026-04-15T00:01:00');
    add('today at 23:59', '2026-04-14T23:59:00');
    add('today at 22:00', utc(14, 22));
    add('today at 10:30', '2026-04-14 10:30');
    add('today at 09:30', '2026-04-14T09:30:00');
    add('today at 01:00', utc(14, 1));
    add('today', '2026-04-14');
    add('yesterday at 23:59', '2026-04-13T23:59:00');
    add('yesterday at 23:00', utc(13, 23));
    add('yesterday', '2026-04-13');
    const live = add('never', null);

    add('done', utc(14, 1, 30), { is_completed: 1 });
    const deleted = add('deleted', utc(14, 1), { is_deleted: 1 });
    add('subtask', utc(14, 10, 20), { parent_todo_id: live.sync_id });
    // This row is not deleted itself. Only its parent is, and that must be enough to keep it out
    // of the due lists.
    add('subtask that nobody sees', utc(14, 10, 20), { parent_todo_id: deleted.sync_id });
  });
  afterEach(() => {
    vi.useRealTimers();
  });

  it('are listed by day', () => {
    const today = [
      'today',
      'today at 01:00',
      'today at 09:30',
      'today at 10:30',
      'today at 22:00',
      'today at 23:59',
    ];
    expect(contents(todos.findDueToday())).toEqual(today);
    expect(contents(todos.findByDate('2026-04-14'))).toEqual(today);
    expect(contents(todos.findByDate('2026-04-15'))).toEqual(['tomorrow at 00:01']);
    expect(() => todos.findByDate('tomorrow')).toThrow();
  });

  it('are overdue when their day or their moment has passed', () => {
    expect(contents(todos.findOverdue())).toEqual([
      'yesterday',
      'yesterday at 23:00',
      'yesterday at 23:59',
      'today at 01:00',
      'today at 09:30',
    ]);
  });

  it('are due soon, subtasks too, when they have a time', () => {
    expect(contents(todos.findDueBetween(utc(14, 10), utc(14, 10, 30)))).toEqual([
      'subtask',
      'today at 10:30',
    ]);
    // The start is excluded and the end included: 10:20 is not after 10:20, and 10:30 lies past
    // 10:29.
    expect(contents(todos.findDueBetween(utc(14, 10, 20), utc(14, 10, 29)))).toEqual([]);
  });

  it('are sorted by day and time', () => {
    const inOrder = [
      'yesterday',
      'yesterday at 23:00',
      'yesterday at 23:59',
      'today',
      'today at 01:00',
      'done',
      'today at 09:30',
      'today at 10:30',
      'today at 22:00',
      'today at 23:59',
      'tomorrow at 00:01',
      'never',
    ];
    expect(contents(todos.findAll({ sortBy: 'due_date' }))).toEqual(inOrder);
    expect(contents(todos.findAll())).toEqual(inOrder);
    expect(contents(todos.findByDueDate())).toEqual(inOrder);

    const latestFirst = contents(
      todos.findAll({ sortBy: 'due_date', sortOrder: 'DESC', includeCompleted: false }),
    );
    // An exact reversal puts "never" first and "today" behind all the times of its day.
    expect(latestFirst).toEqual(inOrder.filter((content) => content !== 'done').reverse());
  });
});

describeInTimeZones('The hour that comes twice in Berlin', () => {
  it('is sorted by moment, not by the clock', () => {
    // Berlin sets its clock back at 01:00 UTC that day, so 00:50 UTC reads 02:50 and 01:10 UTC
    // reads 02:10. Sorting by the clock would swap them.
    add('02:10 in winter time', '2026-10-25T01:10:00.000Z');
    add('02:50 in summer time', '2026-10-25T00:50:00.000Z');
    expect(contents(todos.findAll())).toEqual(['02:50 in summer time', '02:10 in winter time']);
  });
});
