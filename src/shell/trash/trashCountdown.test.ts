/*
 * Checks the countdown and the wording for trashed notes against a frozen clock. Test times are
 * built by counting back from NOW in the zoneless format of the database, so they pass through the
 * same parsing as stored values. Expected labels are thus fixed, whatever the day of the run.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { describeInTimeZones } from '../../../common/testTimeZones';
import type { TrashPolicy } from '../../../common/types/notes/trash';
import { parseTrashTime, trashDaysLabel, trashDaysLeft, trashDeletedLabel } from './trashCountdown';

const NOW = Date.parse('2025-06-30T12:00:00Z');
const HOUR = 3_600_000;

// trashDaysLeft falls back to Date.now() when it gets no third argument, so the clock has to stand
// at NOW.
beforeEach(() => {
  vi.useFakeTimers({ now: NOW });
});
afterEach(() => {
  vi.useRealTimers();
});

/** As the database writes it. */
function daysAgo(days: number, hours = 0): string {
  // Cutting at 19 characters drops ".000Z", which leaves a time that names no zone.
  return new Date(NOW - (days * 24 + hours) * HOUR).toISOString().slice(0, 19).replace('T', ' ');
}

const note = (deleted_at: string | null, updated_at = '') => ({ deleted_at, updated_at });

// The later of deletion and policy start counts: deleted 65 days ago under a policy 5 days old
// leaves 30 - 5 = 25. After 29 days and 1 hour, 23 hours remain and round up to one day.
it.each<
  [what: string, deleted: string | null, days: TrashPolicy['days'], since: string, label: string | null]
>([
  ['after the beginning of the policy', daysAgo(10), 30, daysAgo(40), '20 天后清除'],
  ['before it', daysAgo(65), 30, daysAgo(5), '25 天后清除'],
  ['nearly thirty days ago', daysAgo(29, 1), 30, daysAgo(90), '明天清除'],
  ['too long ago', daysAgo(31), 30, daysAgo(90), '即将清除'],
  ['and stays', daysAgo(31), 0, daysAgo(90), null],
  ['at an unreadable time', 'soon', 7, daysAgo(1), '6 天后清除'],
  ['at an unreadable time, as the policy', 'soon', 7, 'never', '即将清除'],
])('counts down for a note deleted %s', (_what, deleted, days, since, label) => {
  const left = trashDaysLeft(note(deleted), { days, since });
  expect(left === null ? null : trashDaysLabel(left)).toBe(label);
});

it('counts from the last change of a note that does not know its deletion', () => {
  // The empty deletion gives way to updated_at: 7 - 2 = 5.
  expect(trashDaysLeft(note(null, daysAgo(2)), { days: 7, since: daysAgo(90) })).toBe(5);
  expect(trashDaysLeft(note(daysAgo(2)), null)).toBeNull();
});

describeInTimeZones('stored times', () => {
  it.each([
    ['2025-03-01 08:00:00', '2025-03-01T08:00:00Z'],
    ['2025-03-01T08:00:00', '2025-03-01T08:00:00Z'],
    ['2025-03-01T08:00:00.000Z', '2025-03-01T08:00:00Z'],
    ['2025-03-01T08:00:00+08:00', '2025-03-01T00:00:00Z'],
    ['2025-03-01T08:00:00-0330', '2025-03-01T11:30:00Z'],
  ])('reads %s as %s', (stored, moment) => {
    expect(parseTrashTime(stored)).toBe(Date.parse(moment));
  });
});

it('tells when a note was deleted', () => {
  expect(trashDeletedLabel(note(daysAgo(3)))).toBe('删除于3 天前');
  // An unreadable time is still a non-empty string, so the prefix stays with nothing after it.
  expect(trashDeletedLabel(note('soon'))).toBe('删除于');
  expect(trashDeletedLabel(note(null))).toBe('已删除');
});
