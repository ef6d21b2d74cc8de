/*
 * Checks the step from one due date to the next for each type of repeat, then the inputs that have
 * none. Expected values are local times without a zone, so the same rows have to hold wherever the
 * tests run.
 */
import { describe, expect, it } from 'vitest';
import { describeInTimeZones } from '../../../common/testTimeZones';
import { RepeatUtils } from './index';

const { calculateNextDueDate, calculateNextWeeklyDate, calculateCustomRepeat } = RepeatUtils;

describeInTimeZones('the next due date', () => {
  // An interval of 0 or null leaves the date where it is. A month later, 31 January would be 31
  // February, which runs over to 3 March and is led back to the 28th; from there the next step
  // gives 28 March, as the 31st is not remembered.
  it.each([
    ['2026-05-08', 'daily', 1, '2026-05-09T00:00:00'],
    ['2026-05-08T09:30:00', 'daily', 2, '2026-05-10T09:30:00'],
    ['2026-05-08 09:30:00', 'daily', 0, '2026-05-08T09:30:00'],
    ['2026-05-08T09:30:00', 'daily', null, '2026-05-08T09:30:00'],
    ['2026-05-08T09:30:00', 'custom', 10, '2026-05-18T09:30:00'],
    ['2026-05-08', 'weekly', 2, '2026-05-22T00:00:00'],
    ['2026-01-31T09:00:00', 'monthly', 1, '2026-02-28T09:00:00'],
    ['2026-02-28T09:00:00', 'monthly', 1, '2026-03-28T09:00:00'],
    ['2026-01-31T09:00:00', 'monthly', -2, '2025-11-30T09:00:00'],
    ['2028-02-29', 'yearly', 1, '2029-02-28T00:00:00'],
  ] as const)('of %s, %s by %s, is %s', (due, type, interval, next) => {
    expect(calculateNextDueDate(due, type, interval)).toBe(next);
  });

  it('follows the days that the user sees, not those of UTC', () => {
    const morning = new Date(2026, 2, 2, 2, 30);
    const evening = new Date(2026, 2, 2, 22, 30);
    expect(calculateNextDueDate(morning.toISOString(), 'daily')).toBe('2026-03-03T02:30:00');
    expect(calculateNextDueDate(evening.toISOString(), 'monthly')).toBe('2026-04-02T22:30:00');
    expect(calculateNextDueDate(evening, 'daily')).toBe('2026-03-03T22:30:00');
  });

  it.each([
    ['America/New_York', '2026-03-07', '2026-03-09'],
    ['Europe/Berlin', '2026-03-28', '2026-03-30'],
  ])('keeps the time of day where a clock change skips it, as in %s', (_, before, after) => {
    // The first step lands on the night in which 2:30 is skipped. Only the second shows whether
    // the time was shifted on the way.
    const nightOfTheChange = calculateNextDueDate(`${before}T02:30:00`, 'daily');
    expect(calculateNextDueDate(nightOfTheChange, 'daily')).toBe(`${after}T02:30:00`);
  });

  // 13 May 2026 is a Wednesday. From Friday the 15th with an interval of 2, no chosen day is left
  // in the week, so it goes on by 14 - 5 + 1 = 10 days to Monday the 25th. Sunday opens a week:
  // from the 31st, Monday is only one day on, whatever the interval. Entries outside 1 to 7 are
  // dropped, and with none left whole weeks are added.
  it.each([
    ['2026-05-13', '1,3,5', 1, '2026-05-15'],
    ['2026-05-15', '1,3,5', 1, '2026-05-18'],
    ['2026-05-15', '1,3,5', 2, '2026-05-25'],
    ['2026-05-13', '1', 1, '2026-05-18'],
    ['2026-05-17', '7', 1, '2026-05-24'],
    ['2026-05-16', '1,7', 1, '2026-05-17'],
    ['2026-05-18', '1,7', 2, '2026-05-31'],
    ['2026-05-31', '1,7', 2, '2026-06-01'],
    ['2026-05-13', '8,x', 1, '2026-05-20'],
    ['2026-05-13', ' 5 ,,0', 0, '2026-05-15'],
  ])('of %s on the weekdays %s, every %s weeks, is %s', (due, days, interval, next) => {
    expect(calculateNextDueDate(due, 'weekly', interval, days)).toBe(`${next}T00:00:00`);
    // Without a zone this text is read as local time, so both functions have to agree on the day
    // even late in the evening.
    const evening = new Date(`${due}T23:30:00`);
    expect(calculateNextWeeklyDate(evening, days, interval)).toBe(`${next}T23:30:00`);
  });

  it('counts days alone for a custom repeat', () => {
    expect(calculateCustomRepeat(new Date(2026, 4, 8, 9), '1,2', 3)).toBe('2026-05-11T09:00:00');
  });
});

describe('no next due date', () => {
  // The last row gets past all checks: its date becomes invalid only by adding the months, writing
  // it throws, and the catch turns that into null.
  it.each([
    ['a todo that does not repeat', '2026-05-08', 'none', 1],
    ['no type', '2026-05-08', '', 1],
    ['an unknown type', '2026-05-08', 'hourly', 1],
    ['no due date', null, 'daily', 1],
    ['a due date that cannot be read', 'tomorrow', 'daily', 1],
    ['a day that does not exist', '2026-02-30', 'daily', 1],
    ['an interval beyond all calendars', '2026-05-08', 'yearly', 1e9],
  ])('for %s', (_, due, type, interval) => {
    expect(calculateNextDueDate(due, type, interval)).toBeNull();
  });
});
