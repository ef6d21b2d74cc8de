/*
 * Pins which stored shapes of a time can be read, which moment each names, and how that moment
 * becomes relative words. Expected moments are written in UTC, so a reading that leaned on the
 * computer's zone would miss them wherever that zone is another.
 */
import { zhCN } from 'date-fns/locale';
import { afterEach, expect, it, vi } from 'vitest';
import { describeInTimeZones } from '../../../common/testTimeZones';
import { formatRelativeTime, parseStoredTime } from './storedTimes';

describeInTimeZones('stored times', () => {
  afterEach(() => void vi.useRealTimers());

  // With an offset after a space, the "Z" that the reader appends breaks the ISO pattern, and `new
  // Date` reads the text instead.
  it.each([
    ['2026-03-01 08:30:00', '2026-03-01T08:30:00.000Z'],
    ['2026-03-01 08:30', '2026-03-01T08:30:00.000Z'],
    ['2026-03-01', '2026-03-01T00:00:00.000Z'],
    ['2026-03-01T08:30:00Z', '2026-03-01T08:30:00.000Z'],
    ['2026-03-01T08:30:00+08:00', '2026-03-01T00:30:00.000Z'],
    ['2026-03-01 08:30:00 +0800', '2026-03-01T00:30:00.000Z'],
    ['2026-03-01 08:30:00+08:00', '2026-03-01T00:30:00.000Z'],
    [' 1735689600000 ', '2025-01-01T00:00:00.000Z'],
    [1735689600000.5, '2025-01-01T00:00:00.000Z'],
    ['2024', '1970-01-01T00:00:02.024Z'],
    [0, '1970-01-01T00:00:00.000Z'],
  ])('reads %j as %s', (stored, moment) => {
    expect(parseStoredTime(stored)?.toISOString()).toBe(moment);
  });

  it('takes the zone of the computer only for an ISO time without one', () => {
    expect(parseStoredTime('2026-03-01T08:30:00')).toEqual(new Date(2026, 2, 1, 8, 30));
  });

  // 30 February fits the ISO pattern and fails only when parsed.
  it.each([null, undefined, '', '  ', 'Today', 'Tue Mar 3 2026', '2026-02-30T00:00:00Z', Number.NaN, 'soon'])(
    'finds no time in %j',
    (stored) => {
      expect(parseStoredTime(stored)).toBeNull();
    },
  );

  it('tells how long ago something was', () => {
    vi.useFakeTimers({ now: Date.UTC(2026, 2, 1, 8, 33) });
    expect(formatRelativeTime('2026-03-01 08:30:00', { locale: zhCN })).toBe('3 分钟前');
    expect(formatRelativeTime('?', { unknownText: '未知' })).toBe('未知');
  });
});
