/*
 * Checks how toStoredTime turns values of many kinds into a stored time or null, and which times
 * getFileTimes gives for a real file in a temporary folder. The table expects UTC results, so
 * texts that name no zone get an expected value computed from local time.
 */
import { mkdtempSync, rmSync, utimesSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, it } from 'vitest';
import { describeInTimeZones } from '../../../common/testTimeZones';
import { getFileTimes, toStoredTime } from './fileTimes';

describeInTimeZones('a stored time', () => {
  // Built from local parts, where month 2 is March, then written in UTC: at UTC+8 it is
  // "2024-03-05 02:20". A date with no clock time counts as midnight UTC instead, so its rows hold
  // a fixed result.
  const tenTwenty = new Date(2024, 2, 5, 10, 20).toISOString().slice(0, 16).replace('T', ' ');

  it.each([
    ['2024-03-05T10:20:30.999Z', '2024-03-05 10:20:30'],
    ['2024-03-05T10:20:30+08:00', '2024-03-05 02:20:30'],
    [1_709_634_030_999, '2024-03-05 10:20:30'],
    [new Date('2024-03-05T10:20:30Z'), '2024-03-05 10:20:30'],
    ['2024-03-05', '2024-03-05 00:00:00'],
    [' 2024-03-05 ', '2024-03-05 00:00:00'],
    ['2024-03-05T10:20', `${tenTwenty}:00`],
    ['2024-03-05 10:20', `${tenTwenty}:00`],
    ['2024/03/05 10:20', `${tenTwenty}:00`],
    [undefined, null],
    [null, null],
    ['', null],
    [0, null],
    ['1969-12-31T23:59:59Z', null],
    ['Chapter 5', null],
    [new Date('never'), null],
    [{ year: 2024 }, null],
  ])('of %s is %s', (value, stored) => {
    expect(toStoredTime(value)).toBe(stored);
  });
});

it('forgives another clock a minute, not more', () => {
  // CLOCK_TOLERANCE is 60,000 ms, so 30,000 ahead passes and 120,000 does not. The wide margins
  // matter because toStoredTime reads the clock again, a little later.
  expect(toStoredTime(Date.now() + 30_000)).not.toBeNull();
  expect(toStoredTime(Date.now() + 120_000)).toBeNull();
});

it('takes the last change of a copied file for its birth', async () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-times-'));
  try {
    const file = path.join(folder, 'note.md');
    writeFileSync(file, 'text');
    const changed = new Date('2024-03-05T10:20:30.500Z');
    utimesSync(file, changed, changed);
    const time = '2024-03-05T10:20:30.500Z';
    expect(await getFileTimes(file)).toEqual({ created_at: time, updated_at: time });
    expect(await getFileTimes(path.join(folder, 'missing.md'))).toEqual({});
  } finally {
    rmSync(folder, { recursive: true });
  }
});
