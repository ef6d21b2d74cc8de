/*
 * Checks how `TimeZoneUtils` reads days, local times and UTC times. The first group goes through
 * `describeInTimeZones` with the clock stopped at a local noon, so expected moments that depend on
 * the zone are built from local date parts. The second group expects answers that depend on
 * neither clock nor zone.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { describeInTimeZones } from '../../../common/testTimeZones';
import { TimeZoneUtils } from './timeZoneUtils';

describeInTimeZones('the times of todos', () => {
  // Months count from 0, so 4 is May.
  const NOON = new Date(2026, 4, 9, 12);
  /** A moment of May 2026, as it is stored. */
  const utc = (day: number, hour = 0, minute = 0, second = 0) =>
    new Date(2026, 4, day, hour, minute, second).toISOString();

  // Only `Date` is faked, and it stands still. It is set anew before each case, because one of
  // them moves it.
  beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: NOON }));
  afterEach(() => void vi.useRealTimers());

  it('bounds the local day', () => {
    expect(TimeZoneUtils.nowUTC()).toBe(NOON.toISOString());
    expect(TimeZoneUtils.todayStartUTC()).toBe(utc(9));
    expect(TimeZoneUtils.todayEndUTC()).toBe(new Date(2026, 4, 9, 23, 59, 59, 999).toISOString());
    expect(TimeZoneUtils.addMinutesUTC(-90)).toBe(utc(9, 10, 30));
  });

  // A day alone is not overdue while it lasts; a time is overdue once it has passed, so noon
  // itself is not yet.
  it.each([
    ['2026-05-08', true],
    ['2026-05-09', false],
    [' 2026-05-08 ', true],
    [utc(9, 11, 59, 59), true],
    [utc(9, 12), false],
    ['2026-05-09T11:59:59', true],
    ['2026-05-09 12:00:01', false],
    ['soon', false],
    [null, false],
  ])('says whether %s is overdue: %s', (due, overdue) => {
    expect(TimeZoneUtils.isOverdue(due)).toBe(overdue);
  });

  it('lets a whole day become overdue at the next midnight', () => {
    vi.setSystemTime(new Date(2026, 4, 9, 23, 59, 59, 999));
    expect(TimeZoneUtils.isOverdue('2026-05-09')).toBe(false);
    vi.setSystemTime(new Date(2026, 4, 10));
    expect(TimeZoneUtils.isOverdue('2026-05-09')).toBe(true);
  });

  // Read by `readTime`, a day alone would be midnight in UTC, which five hours west is 19:00 on 8
  // May. `readDay` takes local midnight instead.
  it.each([
    ['2026-05-09', true, '今天'],
    [' 2026-05-09 ', true, '今天'],
    [utc(9, 0, 1), true, '今天 00:01'],
    [utc(9, 23, 59), true, '今天 23:59'],
    ['2026-05-10', false, '明天'],
    [utc(10, 14, 5), false, '明天 14:05'],
    [utc(8, 9, 5), false, '昨天 09:05'],
    ['2026-05-12', false, '05/12'],
    ['2026-05-12T14:05:00', false, '05/12 14:05'],
    ['soon', false, ''],
    ['', false, ''],
  ])('tells the day of %s', (due, today, words) => {
    expect(TimeZoneUtils.isToday(due)).toBe(today);
    expect(TimeZoneUtils.formatForDisplay(due)).toBe(words);
  });

  // The window leaves out the present moment and includes its end: for 60 minutes, after 12:00:00
  // up to 13:00:00.
  it.each([
    [utc(9, 12), 60, false],
    [utc(9, 12, 0, 1), 60, true],
    [utc(9, 13), 60, true],
    [utc(9, 13, 0, 1), 60, false],
    [utc(9, 13), 30, false],
    ['soon', 60, false],
    [null, 60, false],
  ])('says whether %s lies within %s minutes: %s', (time, minutes, soon) => {
    expect(TimeZoneUtils.isDueSoon(time, minutes)).toBe(soon);
  });

  it('goes from the local clock to UTC and back', () => {
    expect(TimeZoneUtils.localToUTC('2026-05-09T09:05:00')).toBe(utc(9, 9, 5));
    expect(TimeZoneUtils.utcToLocal(utc(9, 9, 5, 7))).toBe('2026-05-09T09:05:07');
    // The missing time becomes 00:00 on the local clock, whereas `localToUTC` takes the same bare
    // date for midnight in UTC.
    expect(TimeZoneUtils.fromDateTimeInput('2026-05-09')).toBe(utc(9));
    expect(TimeZoneUtils.fromDateTimeInput('2026-05-09', '09:05')).toBe(utc(9, 9, 5));
    expect(TimeZoneUtils.toDateTimeInput(utc(9))).toEqual({ date: '2026-05-09', time: '00:00' });
  });

  it('takes a bare date for midnight in UTC where a moment is asked for', () => {
    expect(TimeZoneUtils.localToUTC('2026-05-09')).toBe('2026-05-09T00:00:00.000Z');
    expect(TimeZoneUtils.compareUTC('2026-05-09', '2026-05-09T00:00:00Z')).toBe(0);
  });
});

describe('times that are missing or cannot be read', () => {
  it('have an order of their own', () => {
    const time = '2026-05-09T00:00:00Z';
    // 02:00 at +08:00 is 18:00 UTC on the day before, so moments are compared and not texts.
    expect(TimeZoneUtils.compareUTC('2026-05-09T02:00:00+08:00', time)).toBe(-1);
    expect(TimeZoneUtils.compareUTC(time, '2026-05-09T02:00:00+08:00')).toBe(1);
    expect(TimeZoneUtils.compareUTC(null, time)).toBe(-1);
    expect(TimeZoneUtils.compareUTC(time, '')).toBe(1);
    expect(TimeZoneUtils.compareUTC('', null)).toBe(0);
    // The difference is NaN, neither below nor above 0.
    expect(TimeZoneUtils.compareUTC('soon', time)).toBe(0);
  });

  it('have empty forms', () => {
    expect(TimeZoneUtils.localToUTC('')).toBeNull();
    expect(TimeZoneUtils.localToUTC('soon')).toBeNull();
    expect(TimeZoneUtils.fromDateTimeInput('')).toBeNull();
    // Seconds are appended to the time, so 09:05:30 would end in 09:05:30:00, which cannot be
    // read.
    expect(TimeZoneUtils.fromDateTimeInput('2026-05-09', '09:05:30')).toBeNull();
    expect(TimeZoneUtils.utcToLocal(null)).toBe('');
    expect(TimeZoneUtils.toDateTimeInput('soon')).toEqual({ date: '', time: '' });
    // `toISOString` throws on an invalid date, so `debug` has to check first.
    expect(() => TimeZoneUtils.debug('due', 'soon')).not.toThrow();
  });
});
