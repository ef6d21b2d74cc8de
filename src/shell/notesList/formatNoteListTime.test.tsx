/*
 * Checks the note list's time texts against a clock fixed at noon on 20 August 2026, so "today"
 * and "this year" mean the same on every run.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { setLanguage } from '../../i18n/translate';
import { formatNoteListTime } from './formatNoteListTime';

beforeEach(() => {
  setLanguage('zh-CN');
  vi.useFakeTimers({ now: new Date(2026, 7, 20, 12) });
});
afterEach(() => {
  vi.useRealTimers();
});

// One row each for the same day, the same year and an earlier year. Months count from 0, so 2 is
// March.
it.each([
  [new Date(2026, 7, 20, 9, 5), '09:05'],
  [new Date(2026, 2, 3, 9, 5), '3月3日 09:05'],
  [new Date(2023, 2, 3, 9, 5), '2023/3/3'],
])('writes %s as short as today allows', (time, text) => {
  expect(formatNoteListTime(time.toISOString(), 'absolute')).toBe(text);
});

it('tells the distance to now, or that the time is unknown', () => {
  expect(formatNoteListTime('2026-08-20T11:57:00', 'relative')).toBe('3 分钟前');
  expect(['relative', 'absolute'].map((style) => formatNoteListTime('soon', style as 'relative'))).toEqual([
    '未知时间',
    '未知时间',
  ]);
});
