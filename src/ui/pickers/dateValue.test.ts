/*
 * Checks the calendar's weeks and the reading and writing of dates, the first tests through
 * describeInTimeZones because they depend on local days.
 */
import { expect, it } from 'vitest';
import { describeInTimeZones } from '../../../common/testTimeZones';
import { monthGrid, readDateValue, writeDateValue } from './dateValue';

describeInTimeZones('the calendar', () => {
  it.each([
    ['2026-02-10', 28, '2026-02-01', '2026-02-28'],
    ['2026-03-31', 35, '2026-03-01', '2026-04-04'],
    ['2026-10-25', 35, '2026-09-27', '2026-10-31'],
    ['2026-05-01', 42, '2026-04-26', '2026-06-06'],
  ])('covers the month of %s with %i days', (date, count, first, last) => {
    const days = monthGrid(new Date(`${date}T12:00`)).map(writeDateValue);
    // A set, so a day listed twice, as could happen where the clocks change, makes the count fall
    // short.
    expect(new Set(days).size).toBe(count);
    expect([days[0], days.at(-1)]).toEqual([first, last]);
  });

  it('reads a date as the same day', () => {
    const date = readDateValue('2026-03-08');
    expect(date && writeDateValue(date)).toBe('2026-03-08');
  });
});

// The third has the right form but names a day that February lacks.
it.each(['', '2026/02/03', '2026-02-30', 'today'])('takes "%s" for no date', (value) => {
  expect(readDateValue(value)).toBeNull();
});
