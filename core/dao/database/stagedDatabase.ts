import { setTimeout as sleep } from 'node:timers/promises';
import Sqlite, { type Database } from 'better-sqlite3';
import { errorMessage } from '../../../common/errorMessage';
import { errorCode } from '../../utils/codedError';

const PATIENCE_MS = 5000;
/** Short, so as to find the gap between two writes of a busy process. */
const RETRY_MS = 2;

/** Refuses a database out of a backup that is damaged or foreign, and makes any other one fit to replace `live`. */
export function prepareStagedDatabase(file: string, live: Database): void {
  const staged = new Sqlite(file, { fileMustExist: true });
  try {
    const verdict = quickCheck(staged);
    if (verdict !== 'ok') throw new Error(`备份里的数据库已损坏（${verdict}）`);
    const notes = staged.prepare("SELECT 1 FROM sqlite_master WHERE type = 'table' AND name = 'notes'").get();
    if (!notes) throw new Error('备份里的数据库不是 Zezar 的数据');

    staged.pragma('wal_checkpoint(TRUNCATE)');
    staged.pragma('journal_mode = DELETE');
    // A database with a write-ahead log takes in only pages of its own size.
    if (readPageSize(staged) !== readPageSize(live)) {
      staged.pragma(`page_size = ${readPageSize(live)}`);
      staged.exec('VACUUM');
    }
  } finally {
    staged.close();
  }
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

/** The first finding. Damage so bad that SQLite cannot look is one too; a file that is no database is an error. */
function quickCheck(db: Database): unknown {
  try {
    return db.pragma('quick_check', { simple: true });
  } catch (error) {
    if (errorCode(error)?.startsWith('SQLITE_CORRUPT')) return errorMessage(error);
    throw error;
  }
}

function readPageSize(db: Database): number {
  return Number(db.pragma('page_size', { simple: true }));
}
