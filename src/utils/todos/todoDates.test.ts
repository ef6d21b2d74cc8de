import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { describeInTimeZones } from '../../../common/testTimeZones';
import {
  type DatedTodo,
  isRepeatNotStarted,
  isTodoCompleted,
  isTodoDoneOnDay,
  isTodoDueToday,
  isTodoOverdue,
  parseCompletionDates,
  todoDueDayLabel,
} from './todoDates';

const YESTERDAY = '2026-03-06';
const TODAY = '2026-03-07';
const TOMORROW = '2026-03-08';

describeInTimeZones('the dates of todos', () => {
  beforeEach(() => {
    vi.useFakeTimers({ now: new Date(2026, 2, 7, 12) });
  });
  afterEach(() => {
    vi.useRealTimers();
  });

  it('takes a time of day for the day that the user has then', () => {
    const late = { due_date: new Date(2026, 2, 7, 23, 30).toISOString() };
    // Half past midnight has passed at noon, so this one is overdue and still due today. A date
    // alone isn't overdue while its day lasts.
    const early = { due_date: new Date(2026, 2, 7, 0, 30).toISOString() };
    for (const todo of [late, early, { due_date: TODAY }]) {
      expect(isTodoDueToday(todo)).toBe(true);
      // As the core counts them.
      expect(isTodoOverdue(todo)).toBe(todo === early);
    }
    expect(isTodoOverdue({ due_date: new Date(2026, 2, 6, 23, 30).toISOString() })).toBe(true);
    expect(isTodoOverdue({ due_date: YESTERDAY, is_completed: 1 })).toBe(false);
  });

  it('names the due day', () => {
    expect(todoDueDayLabel({ due_date: new Date(2026, 2, 7, 9, 5).toISOString() })).toBe('今天 09:05');
    expect(todoDueDayLabel({ due_date: TOMORROW })).toBe('明天');
    // The label leaves out the year, so a day one year ahead reads like one in this year.
    expect(todoDueDayLabel({ due_date: '2027-03-07' })).toBe('3/7');
    expect(todoDueDayLabel({ due_date: '2026-02-30' })).toBe('');
    expect(todoDueDayLabel({})).toBe('');
  });

  it.each<[DatedTodo, boolean]>([
    [{ is_completed: 1 }, true],
    [{ completed: true }, true],
    [{ repeat_type: 'daily', due_date: TODAY, completions: `["${TODAY}"]` }, true],
    [{ repeat_type: 'daily', due_date: TODAY, completions: `["${YESTERDAY}"]`, is_completed: 1 }, false],
    [{ repeat_type: 'daily', due_date: TOMORROW, completions: [TODAY] }, false],
    // The core has no day to tick off here and marks the todo itself.
    [{ repeat_type: 'daily', due_date: null, completions: '[]', is_completed: 1 }, true],
  ])('tells whether %j is done', (todo, isDone) => {
    expect(isTodoCompleted(todo)).toBe(isDone);
  });

  it('shows a repeating todo on the days on which it was done', () => {
    const todo = { repeat_type: 'daily', due_date: TOMORROW, completions: `["${YESTERDAY}"]` };
    expect(isRepeatNotStarted(todo)).toBe(true);
    expect(isTodoDoneOnDay(todo, new Date(2026, 2, 6))).toBe(true);
    expect(isTodoDoneOnDay(todo, new Date(2026, 2, 8))).toBe(false);
  });
});

// "{" fails to parse and is caught, while the object parses but is no list.
it.each([null, '', '{', '{"a":1}', 5])('finds no completions in %j', (stored) => {
  expect(parseCompletionDates(stored)).toEqual([]);
});
