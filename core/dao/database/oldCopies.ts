import { readdirSync } from 'node:fs';
import path from 'node:path';
import { removeCopy } from './databaseFiles';

const NEWEST = 7;
const MONTHS = 12;

/** Answers the month. Copies of other kinds, such as those from before a restore, have other names. */
const readMonth = (name: string) => /^pre-migration-(\d{4}-\d\d)-\d\d\.db$/.exec(name)?.[1];

/** Removes the daily copies that are no longer needed beside today's. */
export function removeOldCopies(today: string): void {
  const folder = path.dirname(today);
  const names = findOldCopies(readdirSync(folder), path.basename(today));
  for (const name of names) removeCopy(path.join(folder, name));
}

/** The newest ones stay, and of those before them the newest of each of the last months. */
export function findOldCopies(names: readonly string[], today: string): string[] {
  const [year, month] = (readMonth(today) ?? '').split('-').map(Number);
  const first = new Date(Date.UTC(year ?? 0, (month ?? 0) - MONTHS)).toISOString().slice(0, 7);
  const months = new Set<string>();
  return names
    .filter(readMonth)
    .toSorted()
    .reverse()
    .slice(NEWEST)
    .filter((name) => {
      const month = readMonth(name) ?? '';
      const isNeeded = month >= first && !months.has(month);
      months.add(month);
      return !isNeeded;
    });
}
