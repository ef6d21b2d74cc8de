import { existsSync } from 'node:fs';
import { setTimeout as sleep } from 'node:timers/promises';
import Sqlite, { type Database } from 'better-sqlite3';
import type { Log } from '../schema';
import { isCorruptionError } from './corruption';

/** How long the write-ahead log grows before it is moved into the file. */
export const CHECKPOINT_PAGES = 1000;

const PATIENCE_MS = 2000;
const RETRY_MS = 100;

/** In this order: the first one lets the others wait for a process that has the file locked. */
const PRAGMAS = [
  ['busy_timeout = 5000', '设置 busy_timeout = 5000ms'],
  ['foreign_keys = ON', '启用外键约束'],
  ['journal_mode = WAL', '设置 journal_mode = WAL'],
  ['synchronous = NORMAL', '设置 synchronous = NORMAL'],
  [`wal_autocheckpoint = ${CHECKPOINT_PAGES}`, `设置 wal_autocheckpoint = ${CHECKPOINT_PAGES}`],
  ['cache_size = -8000', '设置 cache_size = -8000 (8MB)'],
  // Or what was deleted stays readable in the file, and goes into each backup.
  ['secure_delete = ON', '设置 secure_delete = ON'],
  // The program's tables have none, and a stranger's can take hours.
  ['ignore_check_constraints = ON', '设置 ignore_check_constraints = ON'],
] as const;

/** Opens a database for use beside other connections and processes. A file that is no database is left as it is. */
export function openDatabase(file: string, log: Log = () => {}): Database {
  const db = new Sqlite(file);
  log('数据库连接已创建');
  finishWritesThatAnswer(db);
  try {
    // Only a file without any table can still choose this. It lets the file shrink in small steps.
    if (db.pragma('page_count', { simple: true }) === 0) db.pragma('auto_vacuum = INCREMENTAL');
    for (const [pragma, line] of PRAGMAS) {
      db.pragma(pragma);
      log(line);
    }
    return db;
  } catch (error) {
    db.close();
    throw error;
  }
}

/**
 * The same for a file that was copied over the former one. While an MCP server still has that open, SQLite takes its size for
 * the new one's and finds damage. The server notices and ends.
 */
export async function openAfterOthers(file: string, log: Log): Promise<Database> {
  const deadline = performance.now() + PATIENCE_MS;
  for (;;) {
    try {
      return openDatabase(file, log);
    } catch (error) {
      const isShared = existsSync(`${file}-shm`);
      if (!isShared || !isCorruptionError(error) || performance.now() > deadline) throw error;
      await sleep(RETRY_MS);
    }
  }
}

/**
 * SQLite stores what a statement outside a transaction writes only when that ends, and `get` swallows what goes wrong
 * there, such as a full disk. `all` throws it.
 */
function finishWritesThatAnswer(db: Database): void {
  const prepare = db.prepare.bind(db);
  Object.defineProperty(db, 'prepare', {
    value: (sql: string) => {
      const statement = prepare(sql);
      if (statement.reader && !statement.readonly) statement.get = (...values) => statement.all(...values)[0];
      return statement;
    },
  });
}
