import { renameSync } from 'node:fs';
import path from 'node:path';
import type { BackupMetadata, Database } from 'better-sqlite3';
import { removeCopy, removeJournals } from './databaseFiles';

/** What the name of a copy ends with until it is complete. */
export const PARTIAL = '.partial';

/** Copies an open database as it is at one moment. The target appears when it is whole, never in part. */
export async function copyDatabase(db: Database, target: string): Promise<void> {
  if (path.resolve(target) === path.resolve(db.name)) throw new Error('不能把数据库备份到它自身');
  const partial = target + PARTIAL;
  removeCopy(partial); // what a killed run left
  try {
    await db.backup(partial, { progress: chooseStepSize() });
    removeJournals(target);
    renameSync(partial, target);
  } catch (error) {
    removeCopy(partial);
    throw error;
  }
}

/**
 * Everything else can go on between two steps. A write of another connection makes SQLite begin anew, so the steps
 * then grow until one is faster than the writers.
 */
function chooseStepSize(): (progress: BackupMetadata) => number {
  let pages = 1000;
  let remaining = Number.POSITIVE_INFINITY;
  return ({ remainingPages }) => {
    if (remainingPages >= remaining) pages *= 2;
    remaining = remainingPages;
    return pages;
  };
}
