import { rmSync } from 'node:fs';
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
