import { subDays } from 'date-fns';
import { expect, it } from 'vitest';
import { findOldCopies } from './oldCopies';

const nameOf = (day: string) => `pre-migration-${day}.db`;

it('keeps the copies of a week and one for each month of a year, after years of daily use', () => {
  let copies = ['pre-restore-2020-01-01.db', 'pre-migration-2024-12-31.db.partial'];
  for (let ago = 800; ago >= 0; ago--) {
    const today = nameOf(subDays(new Date('2026-03-10T12:00:00Z'), ago).toISOString().slice(0, 10));
    copies.push(today);
    const old = findOldCopies(copies, today);
    copies = copies.filter((name) => !old.includes(name));
  }
  const months = ['04-30', '05-31', '06-30', '07-31', '08-31', '09-30', '10-31', '11-30', '12-31'];
  expect(copies).toEqual([
    'pre-restore-2020-01-01.db',
    'pre-migration-2024-12-31.db.partial',
    ...months.map((day) => nameOf(`2025-${day}`)),
    ...['01-31', '02-28', '03-03'].map((day) => nameOf(`2026-${day}`)),
    ...['04', '05', '06', '07', '08', '09', '10'].map((day) => nameOf(`2026-03-${day}`)),
  ]);
});
