/*
 * Checks how stored completions are read, joined and trimmed, and how an overdue date moves to
 * today. What depends on the current day runs under a faked clock, shortly after midnight and
 * shortly before it, where a day taken from UTC instead of the local calendar would be wrong in
 * some zones.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { describeInTimeZones } from '../../../common/testTimeZones';
import { RepeatUtils } from './index';

const { adjustOverdueDueDate, gcCompletions, isCompletedForToday, mergeCompletions, parseCompletions } =
  RepeatUtils;

describeInTimeZones('on 8 May', () => {
  // Early and late on a day, its date in UTC is another one.
  const hours = [0, 23];
  // Only `Date` is faked; real timers go on running.
  beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }));
  afterEach(() => void vi.useRealTimers());

  it.each(hours)('an overdue date moves to today (at %s:30)', (hour) => {
    vi.setSystemTime(new Date(2026, 4, 8, hour, 30));
    expect(adjustOverdueDueDate('2026-05-01T09:00:00')).toBe('2026-05-08T09:00:00');
    expect(adjustOverdueDueDate('2026-05-01')).toBe('2026-05-08');
    expect(adjustOverdueDueDate('')).toBe('');
    expect(adjustOverdueDueDate('2026-05-09T09:00:00')).toBe('2026-05-09T09:00:00');
    // A UTC time comes back in local form, overdue or not.
    expect(adjustOverdueDueDate(new Date(2026, 4, 7, 23, 59).toISOString())).toBe('2026-05-08T23:59:00');
    expect(adjustOverdueDueDate(new Date(2026, 4, 8, 0, 1).toISOString())).toBe('2026-05-08T00:01:00');
  });

  it.each(hours)('a repeating todo counts as done by its local day (at %s:30)', (hour) => {
    vi.setSystemTime(new Date(2026, 4, 8, hour, 30));
    expect(isCompletedForToday('["2026-05-07","2026-05-08"]', 'daily')).toBe(true);
    // Both neighbours of today are in the list, so a day that is off by one in either direction
    // would be found and fail here.
    expect(isCompletedForToday('["2026-05-07","2026-05-09"]', 'daily')).toBe(false);
    expect(isCompletedForToday('["2026-05-08"]', 'none')).toBe(false);
  });

  it.each(hours)('completions are kept for 90 days (at %s:30)', (hour) => {
    vi.setSystemTime(new Date(2026, 4, 8, hour, 30));
    // Ninety days before 8 May is 7 February, and that day itself is still kept.
    expect(gcCompletions(['2026-05-08', '2026-02-06', '2026-02-07'])).toEqual(['2026-05-08', '2026-02-07']);
    expect(gcCompletions(null)).toEqual([]);
  });
});

it.each([
  ['["2026-05-08"]', ['2026-05-08']],
  ['{"day":"2026-05-08"}', []],
  ['["2026-05-', []],
  ['', []],
  [null, []],
])('reads the completions %s', (stored, days) => {
  expect(parseCompletions(stored)).toEqual(days);
});

// The list is copied when it is read, so callers may change their result.
it('leaves a list that it was given alone', () => {
  const given = ['2026-05-08'];
  parseCompletions(given).push('2026-05-09');
  expect(given).toEqual(['2026-05-08']);
});

// The day that both have stands once, and the result is sorted though the first list was not.
it('joins the completions of two devices', () => {
  expect(mergeCompletions(['2026-05-02', '2026-05-01'], ['2026-05-01', '2026-05-03'])).toEqual([
    '2026-05-01',
    '2026-05-02',
    '2026-05-03',
  ]);
});
