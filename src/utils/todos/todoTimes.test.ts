/*
 * Checks the way of a due date from the form to storage and back, and the labels and tests made
 * from it. The clock stands at 23:30 local time, so that one minute decides what is overdue and
 * midnight is near. A whole day has to stay a bare date throughout, while a time of day is stored
 * as a UTC moment.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { describeInTimeZones } from '../../../common/testTimeZones';
import { TodoTimeUtils } from './todoTimes';

const { formatForDisplay, formatSeconds, fromUTC, hasTime, isOverdue, isToday, toUTC } = TodoTimeUtils;

describeInTimeZones('due dates', (zone) => {
  beforeEach(() => {
    vi.useFakeTimers({ now: new Date(2026, 2, 7, 23, 30) });
    // Keeps the expected warnings out of the output, and records them for the check on unreadable
    // dates.
    vi.spyOn(console, 'warn').mockImplementation(() => {});
  });
  afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });

  it('keeps a whole day as it is', () => {
    expect(toUTC(' 2026-03-08 ')).toBe('2026-03-08');
    expect(fromUTC(' 2026-03-08 ')).toEqual({ date: '2026-03-08', time: '' });
  });

  it('stores a time of day as the moment it is here, midnight too', () => {
    expect(toUTC('2026-07-01', '09:30')).toBe(new Date(2026, 6, 1, 9, 30).toISOString());
    // Shanghai is eight hours ahead, so its midnight falls on 16:00 UTC of the day before.
    if (zone === 'Asia/Shanghai') expect(toUTC('2026-07-01', '00:00')).toBe('2026-06-30T16:00:00.000Z');
    // "00:00" is a non-empty string, so it is stored as a moment and comes back as a time, unlike
    // a bare date.
    expect(fromUTC(toUTC('2026-07-01', '00:00'))).toEqual({ date: '2026-07-01', time: '00:00' });
  });

  it.each(['2026-02-30T10:00:00Z-', 'soon'])('reads no due date from "%s"', (value) => {
    expect(toUTC(value)).toBeNull();
    expect(fromUTC(value)).toEqual({ date: '', time: '' });
    expect([isOverdue(value), isToday(value), hasTime(value), formatForDisplay(value)]).toEqual([
      false,
      false,
      false,
      '',
    ]);
    expect(console.warn).toHaveBeenCalled();
  });

  it('counts a whole day as overdue once it is over, and a time once it has passed', () => {
    expect([isOverdue('2026-03-07'), isToday('2026-03-07')]).toEqual([false, true]);
    expect(isOverdue(toUTC('2026-03-07', '23:29'))).toBe(true);
    expect(isOverdue(toUTC('2026-03-07', '23:31'))).toBe(false);
    // At the first moment of 8 March the whole day before is over.
    vi.setSystemTime(new Date(2026, 2, 8));
    expect([isOverdue('2026-03-07'), isToday('2026-03-07')]).toEqual([true, false]);
  });

  it('names the days around today', () => {
    const label = (date: string, time = '', shortFormat = true) =>
      formatForDisplay(toUTC(date, time), { shortFormat });
    expect(label('2026-03-07', '08:05')).toBe('今天 08:05');
    expect(label('2026-03-08')).toBe('明天'); // 23 hours long where summer time begins
    expect(label('2026-03-08', '14:05')).toBe('明天 14:05');
    expect(label('2026-03-06')).toBe('昨天');
    expect(label('2026-03-10', '14:05')).toBe('03/10 14:05');
    expect(label('2026-03-10', '14:05', false)).toBe('2026/03/10 14:05');
    expect(formatForDisplay(toUTC('2026-03-08', '14:05'), { showTime: false })).toBe('明天');
  });

  it('takes local midnight for no time', () => {
    expect(hasTime(toUTC('2026-03-10', '00:00'))).toBe(false);
    expect(hasTime('2026-03-10')).toBe(false);
    expect(hasTime(toUTC('2026-03-10', '00:01'))).toBe(true);
  });
});

// Negative input is raised to 0 and fractions are dropped. Hours are padded to two digits but not
// capped: 360000 / 3600 gives 100.
it.each([
  [-5, '00:00'],
  [59.9, '00:59'],
  [3600, '01:00:00'],
  [360_000, '100:00:00'],
])('writes %d seconds as %s', (seconds, text) => {
  expect(formatSeconds(seconds)).toBe(text);
});
