/*
 * Feeds findOldCopies with names alone, day after day, and takes its answers out of the list, as
 * daily use would. Soundness comes from a function that each test passes in, so no files are made.
 */
import { addDays, subDays } from 'date-fns';
import { expect, it } from 'vitest';
import { findOldCopies } from './oldCopies';

const nameOf = (day: string) => `pre-migration-${day}.db`;

it('keeps the copies of a week and one for each month of a year, after years of daily use', () => {
  // Neither is the name of a finished daily copy, and both must outlast all 801 rounds.
  let copies = ['pre-restore-2020-01-01.db', 'pre-migration-2024-12-31.db.partial'];
  for (let ago = 800; ago >= 0; ago--) {
    const today = nameOf(subDays(new Date('2026-03-10T12:00:00Z'), ago).toISOString().slice(0, 10));
    copies.push(today);
    const old = findOldCopies(copies, today, () => true);
    copies = copies.filter((name) => !old.includes(name));
  }
  // April 2025 to March 2026 makes twelve months, each with its latest copy; for March that is the
  // 3rd, just before the week from the 4th to the 10th.
  const months = ['04-30', '05-31', '06-30', '07-31', '08-31', '09-30', '10-31', '11-30', '12-31'];
  expect(copies).toEqual([
    'pre-restore-2020-01-01.db',
    'pre-migration-2024-12-31.db.partial',
    ...months.map((day) => nameOf(`2025-${day}`)),
    ...['01-31', '02-28', '03-03'].map((day) => nameOf(`2026-${day}`)),
    ...['04', '05', '06', '07', '08', '09', '10'].map((day) => nameOf(`2026-03-${day}`)),
  ]);
});

// In the first case the eight new copies, 1 to 8 March, count as damaged; in the second the clock
// falls back from June 2027 to March 2026.
it.each([
  ['a week of damaged ones', '2026-03-01', '2026-03-08', (name: string) => name < nameOf('2026-03-01')],
  ['a week with the clock ahead', '2027-06-01', '2026-03-01', () => true],
])('keeps the sound copies of a year after %s', (_what, firstDay, today, isSound) => {
  const months = Array.from({ length: 12 }, (_, month) =>
    nameOf(`2025-${String(month + 1).padStart(2, '0')}-28`),
  );
  let copies = [...months];
  for (let day = 0; day <= 7; day++) {
    const name = nameOf(
      addDays(new Date(`${firstDay}T12:00:00Z`), day)
        .toISOString()
        .slice(0, 10),
    );
    copies = copies.filter((copy) => !findOldCopies([...copies, name], name, isSound).includes(copy));
    copies.push(name);
  }
  const name = nameOf(today);
  const old = findOldCopies([...copies, name], name, isSound);
  expect([...months, name].filter((copy) => old.includes(copy))).toEqual([]);
});
