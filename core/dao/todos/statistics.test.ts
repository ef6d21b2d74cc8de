import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { describeInTimeZones } from '../../../common/testTimeZones';
import type { TodoColumns } from '../../../common/types/todos/todo';
import { TodoDAO } from '../TodoDAO';
import { useTestDatabase } from '../testDatabase';
import type { NewTodoColumns } from './todoColumns';

const PARENT = '0b0e7a52-6c1f-4d0e-9d0c-5a4f6a1d2c3b';

const manager = useTestDatabase();
const todos = new TodoDAO(manager);
const add = (fields: Partial<NewTodoColumns>) =>
  todos.create({ content: 'todo', ...fields }, { skipChangeLog: true });

/** A time of April 2026 on the local clock, as the database stores the times of changes. */
const stored = (day: number, hour: number, minute = 0) =>
  new Date(2026, 3, day, hour, minute).toISOString().slice(0, 19).replace('T', ' ');

describeInTimeZones('getStats', () => {
  beforeEach(() => {
    vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 3, 14, 10) });
  });
  afterEach(() => {
    vi.useRealTimers();
  });

  it('knows no rate for a day without work', () => {
    add({ due_date: '2026-04-15' });
    expect(todos.getStats()).toMatchObject({ todayWorkload: 0, todayCompletionRate: null, onTimeRate: 0 });
  });

  it('counts what is due, what is overdue and what was done today', () => {
    add({ due_date: '2026-04-14' });
    add({ due_date: '2026-04-14T22:00:00' });
    add({ due_date: '2026-04-14T09:00:00' }); // of today, but overdue
    add({ due_date: '2026-04-13' });
    add({ due_date: '2026-04-15', repeat_type: 'daily', completions: '["2026-04-13","2026-04-14"]' });
    add({ is_completed: 1, completed_at: stored(14, 0) });
    add({ is_completed: 1, completed_at: stored(13, 23, 59) });
    add({ is_deleted: 1 });
    add({ is_deleted: 1, parent_todo_id: PARENT });
    add({ due_date: '2026-04-13', parent_todo_id: PARENT });
    expect(todos.getStats()).toMatchObject({
      total: 7,
      completed: 2,
      pending: 5,
      dueToday: 2,
      overdue: 2,
      deleted: 2,
      todayCompleted: 2,
      todayWorkload: 6,
      todayCompletionRate: 33,
    });
  });

  it('knows what was done on time', () => {
    const done = (due_date: string, completed_at: string) => add({ is_completed: 1, due_date, completed_at });
    done('2026-04-10', stored(10, 23, 59));
    done('2026-04-10', stored(11, 0, 1));
    done('2026-04-10T12:00:00', stored(10, 12));
    done('2026-04-10T12:00:00', stored(10, 12, 1));
    done(new Date(2026, 3, 10, 12).toISOString(), stored(10, 11, 59));
    add({ is_completed: 1, completed_at: stored(10, 12) });
    expect(todos.getStats()).toMatchObject({ completedOnTime: 3, completedWithDueDate: 5, onTimeRate: 60 });
  });

  it('sums the focus time of what changed lately, by local day', () => {
    add({ focus_time_seconds: 1, updated_at: stored(14, 0) });
    add({ focus_time_seconds: 10, updated_at: stored(13, 23, 59) });
    // A minute more than six days ago: out of the week, but in the month.
    add({ focus_time_seconds: 100, updated_at: stored(8, 9, 59) });
    add({ focus_time_seconds: 1000, updated_at: '2026-03-01 00:00:00' });
    expect(todos.getStats()).toMatchObject({
      todayFocusTime: 1,
      weekFocusTime: 11,
      monthFocusTime: 111,
      totalFocusTime: 1111,
    });
  });
});

describe('getPriorityStats', () => {
  it('counts open todos and subtasks', () => {
    const flags: TodoColumns[] = [
      { is_important: 1, is_urgent: 1 },
      { is_important: 1 },
      { is_urgent: 1 },
      {},
    ];
    flags.forEach((fields, index) => {
      for (let count = 0; count <= index; count++) add({ ...fields, parent_todo_id: count ? PARENT : null });
      add({ ...fields, is_completed: 1 });
      add({ ...fields, is_deleted: 1 });
    });
    expect(todos.getPriorityStats()).toEqual({ urgent: 1, important: 2, normal: 3, low: 4 });
  });
});

describe('getTodoTagStats', () => {
  it('splits at commas alone, and lists the most used first', () => {
    for (const tags of ['work,home', 'work, side project', '2026,__proto__', '']) add({ tags });
    add({ tags: 'gone', is_deleted: 1 });
    expect(todos.getTodoTagStats().map(({ name, usage_count }) => `${name} ${usage_count}`)).toEqual([
      'work 2',
      '2026 1',
      'home 1',
      'side project 1',
      '__proto__ 1',
    ]);
  });
});
