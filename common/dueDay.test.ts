/*
 * Checks that due dates with and without a time give the day on the local calendar, and null where
 * none can be read.
 */
import { expect, it } from 'vitest';
import { dueDay } from './dueDay';
import { describeInTimeZones } from './testTimeZones';

describeInTimeZones('dueDay', () => {
  // Month 4 is May. East of UTC, the ISO text for 00:01 begins with 2026-05-08, so cutting off ten
  // characters would fail.
  it.each([
    ['a date alone', '2026-05-09', '2026-05-09'],
    ['the first minute of a day', new Date(2026, 4, 9, 0, 1).toISOString(), '2026-05-09'],
    ['the last minute of a day', new Date(2026, 4, 9, 23, 59).toISOString(), '2026-05-09'],
    ['a local time', '2026-05-09T23:59:00', '2026-05-09'],
    ['a local time with a blank', '2026-05-09 00:01', '2026-05-09'],
    ['a time with an offset', '2026-05-09T12:00:00+00:00', '2026-05-09'],
    ['no due date', null, null],
    ['a text that is no time', 'soon', null],
  ])('reads %s', (_, dueDate, day) => {
    expect(dueDay(dueDate)).toBe(day);
  });
});
