import { parentPort, workerData } from 'node:worker_threads';
import Sqlite, { type Database } from 'better-sqlite3';
import { errorMessage } from '../../../common/errorMessage';
import type { IntegrityResult } from '../../../common/types/system/database';
import type { QuickCheckTask } from './BackgroundCheck';
import { checkIntegrity } from './checkIntegrity';
import { FileGate } from './FileGate';

const task: QuickCheckTask = workerData;
const gate = new FileGate(task.gate);
if (gate.enter()) {
  try {
    const db = new Sqlite(task.file, { readonly: !task.isCopy });
    const check = checkIntegrity(db, 'quick_check');
    const result = check.ok && task.isCopy ? dropRemains(db) : check;
    db.close();
    // Only now: whoever waits for it may want the file to himself.
    parentPort?.postMessage(result);
  } finally {
    gate.leave();
  }
}

/** When SQLite moves rows from page to page, parts of them stay readable, also after the rows were deleted. */
function dropRemains(db: Database): IntegrityResult {
  try {
    db.pragma('journal_mode = OFF'); // a copy that fails is thrown away
    db.exec('VACUUM');
    return { ok: true };
  } catch (error) {
    return { ok: false, error: errorMessage(error) }; // an error of SQLite would lose its text on the way
  }
}
