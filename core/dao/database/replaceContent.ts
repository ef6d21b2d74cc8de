import { setTimeout as sleep } from 'node:timers/promises';
import Sqlite, { type Database } from 'better-sqlite3';

const PATIENCE_MS = 5000;
/** Short, so as to find the gap between two writes of a busy process. */
const RETRY_MS = 2;

/** Makes one file of it that `live` can take in. */
export function settleStagedDatabase(file: string, live: Database): void {
  inStaged(file, (staged) => {
    staged.pragma('wal_checkpoint(TRUNCATE)');
    staged.pragma('journal_mode = DELETE');
    // A database with a write-ahead log takes in only pages of its own size.
    if (readPageSize(staged) !== readPageSize(live)) {
      staged.pragma(`page_size = ${readPageSize(live)}`);
      staged.exec('VACUUM');
    }
  });
}

/**
 * Lets SQLite write one database into the other, as one transaction: a kill leaves the old content or the new one, and
 * another process that has the file open goes on with the new one. No copying or renaming of files can promise that.
 */
export async function writeStagedDatabase(file: string, livePath: string): Promise<void> {
  const staged = new Sqlite(file, { fileMustExist: true });
  try {
    const deadline = Date.now() + PATIENCE_MS;
    // While another process writes, the call succeeds and has copied nothing.
    while ((await staged.backup(livePath)).totalPages === 0) {
      if (Date.now() >= deadline) throw new Error('数据库正被其他程序写入，未能恢复，请稍后重试');
      await sleep(RETRY_MS);
    }
  } finally {
    staged.close();
  }
}

export function inStaged(file: string, work: (staged: Database) => void): void {
  const staged = new Sqlite(file, { fileMustExist: true });
  try {
    work(staged);
  } finally {
    staged.close();
  }
}

/** For long work on one that is to replace the content of `live`, which is attached under that name. All of it counts or nothing. */
export async function besideLive(
  file: string,
  live: Database,
  work: (staged: Database) => Promise<void>,
): Promise<void> {
  const staged = new Sqlite(file, { fileMustExist: true });
  try {
    // Waiting for the disk, or for a long journal to be removed, would hold up everything. A crash leaves nothing to save here.
    staged.pragma('synchronous = OFF');
    staged.pragma('journal_mode = PERSIST');
    staged.prepare('ATTACH ? AS live').run(live.name);
    staged.exec('BEGIN');
    await work(staged);
    staged.exec('COMMIT');
  } finally {
    staged.close();
  }
}

function readPageSize(db: Database): number {
  return Number(db.pragma('page_size', { simple: true }));
}
