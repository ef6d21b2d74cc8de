import { readdirSync } from 'node:fs';
import path from 'node:path';
import { removeCopy } from './databaseFiles';
import { isSoundCopy } from './findSoundCopy';
import { isNeedlessCopy } from './foreignSchema';
import { tryTo } from './tryTo';

const NEWEST = 7;
const MONTHS = 12;

/** Answers the month. Copies of other kinds, such as those from before a restore, have other names. */
const readMonth = (name: string) => /^pre-migration-(\d{4}-\d\d)-\d\d\.db$/.exec(name)?.[1];

/** Removes the daily copies that are no longer needed beside today's. */
export function removeOldCopies(today: string): void {
  const folder = path.dirname(today);
  const isSound = (name: string) => isSoundCopy(path.join(folder, name));
  const names = findOldCopies(readdirSync(folder), path.basename(today), isSound);
  for (const name of names) removeCopy(path.join(folder, name));
}

/** Removes what earlier versions kept of their own databases as a stranger's. */
export function removeNeedlessCopies(folder: string): void {
  const copies = readdirSync(folder).filter((name) => /^foreign-.*\.db$/.test(name));
  for (const file of copies.map((name) => path.join(folder, name))) {
    if (tryTo(() => isNeedlessCopy(file))) removeCopy(file);
  }
}

/**
 * The newest sound ones stay, and of those before them one for each of the last months that have any: the clock may be wrong.
 * A copy from the future doesn't count, and stays.
 */
export function findOldCopies(
  names: readonly string[],
  today: string,
  isSound: (name: string) => boolean,
): string[] {
  const past = names
    .filter((name) => readMonth(name) && name <= today)
    .toSorted()
    .reverse();
  const [newest, damaged]: [string[], string[]] = [[], []];
  for (const name of past) {
    if (newest.length === NEWEST) break;
    (isSound(name) ? newest : damaged).push(name);
  }
  const earlier = past.slice(newest.length + damaged.length);
  const monthly = [...new Set(earlier.map(readMonth))].slice(0, MONTHS).map((month) => {
    const copies = earlier.filter((name) => readMonth(name) === month);
    // To look into a copy takes a while, and the only one stays in any case.
    return copies.length === 1 ? copies[0] : copies.find(isSound);
  });
  // The latest damaged one may hold what no other has.
  const kept = [...newest, ...damaged.slice(0, 1), ...monthly];
  return past.filter((name) => !kept.includes(name));
}
