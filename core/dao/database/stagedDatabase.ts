import type { Database } from 'better-sqlite3';
import { errorMessage } from '../../../common/errorMessage';
import { errorCode } from '../../utils/codedError';
import { DatabaseManager } from '../DatabaseManager';
import { createLaterTables } from './createLaterTables';
import { removeCopy } from './databaseFiles';
import { dropForeignEntries, findComputedColumn } from './foreignSchema';
import { inStaged, settleStagedDatabase } from './replaceContent';
import { takeOverRows } from './takeOverRows';
import { tryWriting } from './tryWriting';

/**
 * Refuses a database out of a backup that is damaged or that the program couldn't start with. Answers a file with the rows of
 * any other one, fit to replace `live`. They may come from anybody, so `distrust` takes out what their owner must not decide.
 */
export async function prepareStagedDatabase(
  file: string,
  live: Database,
  distrust: (restored: DatabaseManager) => void,
): Promise<string> {
  const [given, own] = [new DatabaseManager(), new DatabaseManager()];
  const prepared = `${file}.prepared`;
  try {
    await own.initialize(prepared);
    createLaterTables(own.getDatabase());
    inStaged(file, refuseDamaged);
    // This brings its tables up to date.
    await given.initialize(file).catch((cause: unknown) => refuseUnusable(errorMessage(cause), cause));
    createLaterTables(given.getDatabase());
    const missing = listMissingColumns(given.getDatabase(), own.getDatabase());
    if (missing.length > 0) refuseUnusable(`缺少 ${missing.join('、')}`);
    given.close();

    // Its own tables may have rules that lose a word now, or all from some day on.
    const [loss] = await takeOverRows(own.getDatabase(), file);
    if (loss) refuseUnusable(`${loss.table}：${loss.reason}`);
    distrust(own);
    refuseUnwritable(own);
  } finally {
    given.close();
    own.close();
  }
  removeCopy(file);
  settleStagedDatabase(prepared, live);
  return prepared;
}

function refuseDamaged(staged: Database): void {
  const verdict = quickCheck(staged);
  if (verdict !== 'ok') throw new Error(`备份里的数据库已损坏（${verdict}）`);
  const notes = staged.prepare("SELECT 1 FROM sqlite_master WHERE type = 'table' AND name = 'notes'").get();
  if (!notes) throw new Error('备份里的数据库不是 Zezar 的数据');
}

function refuseUnusable(reason: string, cause?: unknown): never {
  throw new Error(`备份里的数据库无法使用：${reason}`, { cause });
}

/** Row numbers that have come to their end would let the program start and then lose every word. */
function refuseUnwritable(trial: DatabaseManager): void {
  try {
    tryWriting(trial);
  } catch (error) {
    refuseUnusable(errorMessage(error), error);
  }
}

function listMissingColumns(staged: Database, fresh: Database): string[] {
  const [present, needed] = [staged, fresh].map((db) =>
    db
      .prepare<[], string>(
        `SELECT tables.name || '.' || columns.name FROM sqlite_master AS tables, pragma_table_info(tables.name) AS columns
         WHERE tables.type = 'table'`,
      )
      .pluck()
      .all(),
  );
  return (needed ?? []).filter((column) => !present?.includes(column));
}

/**
 * Names the folder in which the files of the same backup wait. It gets into the live database with the content, in the same
 * moment, and so tells after a kill whether they belong to it.
 */
export function markStagedDatabase(file: string, mark: number): void {
  inStaged(file, (staged) => writeMark(staged, mark));
}

/** 0 unless a restore wasn't brought to its end. */
export function readMark(db: Database): number {
  return Number(db.pragma('application_id', { simple: true }));
}

export function writeMark(db: Database, mark: number): void {
  db.pragma(`application_id = ${mark}`);
}

/** The first finding. Damage so bad that SQLite cannot look is one too. None of a stranger's rules is asked. */
function quickCheck(db: Database): unknown {
  try {
    dropForeignEntries(db);
    const computed = findComputedColumn(db);
    if (computed) refuseUnusable(`${computed} 是计算出来的`);
    db.pragma('ignore_check_constraints = ON');
    return db.pragma('quick_check', { simple: true });
  } catch (error) {
    if (/^SQLITE_(CORRUPT|NOTADB)/.test(errorCode(error) ?? '')) return errorMessage(error);
    throw error;
  }
}
