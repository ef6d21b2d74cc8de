import { existsSync, readdirSync, statSync } from 'node:fs';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { hasColumn } from '../schema/columns';
import { checkIntegrity } from './checkIntegrity';

/** The latest copy in the folder that SQLite finds no damage in. */
export function findSoundCopy(folder: string): string | undefined {
  return listCopies(folder).find(isSoundCopy);
}

/** The latest first. */
export function listCopies(folder: string): string[] {
  if (!existsSync(folder)) return [];
  // Another process may be removing old ones.
  const timeOf = (file: string) => statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? 0;
  return readdirSync(folder)
    .filter((name) => name.endsWith('.db'))
    .map((name) => path.join(folder, name))
    .sort((one, other) => timeOf(other) - timeOf(one));
}

/** SQLite takes an empty file for a database without tables, and finds no damage there. */
export function isSoundCopy(file: string): boolean {
  let db: Sqlite.Database | undefined;
  try {
    db = new Sqlite(file);
    return checkIntegrity(db, 'quick_check').ok && hasColumn(db, 'notes', 'content');
  } catch {
    return false; // It can't even be opened, and another copy may be whole.
  } finally {
    db?.close();
  }
}
