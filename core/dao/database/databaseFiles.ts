import { appendFileSync, rmSync, statSync } from 'node:fs';
import path from 'node:path';
import { getUserDataPath } from '../../utils/files/userDataPath';

/** Where the user's database is, unless a caller names another place. */
export function getStandardPath(): string {
  return path.join(getUserDataPath(), 'database', 'zezar.db');
}

/** Removes a copy with the journals that SQLite keeps beside it. */
export function removeCopy(file: string): void {
  rmSync(file, { force: true });
  removeJournals(file);
}

/** Removes journals whose database is gone: SQLite would apply them to the next file of that name. */
export function removeJournals(file: string): void {
  for (const suffix of ['-journal', '-wal', '-shm']) rmSync(file + suffix, { force: true });
}

/** Where the copies of a database are. */
export function copiesFolder(file: string): string {
  return path.join(path.dirname(file), 'backups');
}

/** Holds where each former content is, if anywhere, until the user has read of it. */
export function noteOfReplacement(file: string): string {
  return path.join(path.dirname(file), 'replaced.txt');
}

/** The file can be replaced again before the user has read of the first time. */
export function noteReplacement(file: string, copy = ''): void {
  const note = noteOfReplacement(file);
  const isFurther = copy !== '' && (statSync(note, { throwIfNoEntry: false })?.size ?? 0) > 0;
  appendFileSync(note, isFurther ? `\n${copy}` : copy);
}

/** Changes when another file takes the name. */
export function identify(file: string): string | undefined {
  const stats = statSync(file, { bigint: true, throwIfNoEntry: false });
  return stats && `${stats.dev}:${stats.ino}`;
}

/** Without the device, which can get another number with each start. */
export function readNumber(identity = ''): string | undefined {
  return identity.split(':')[1];
}

/** The first moment of a file, and "0" where the disk doesn't keep it. */
export function readBirth(file: string): string {
  return String(statSync(file, { bigint: true, throwIfNoEntry: false })?.birthtimeNs);
}

/** Changes when somebody writes into the file. */
export function describeState(file: string): string {
  const stats = statSync(file, { bigint: true, throwIfNoEntry: false });
  return `${stats?.size}:${stats?.mtimeNs}`;
}
