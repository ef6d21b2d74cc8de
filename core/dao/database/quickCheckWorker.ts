import { parentPort, workerData } from 'node:worker_threads';
import Sqlite from 'better-sqlite3';
import { errorMessage } from '../../../common/errorMessage';
import type { IntegrityResult } from '../../../common/types/system/database';
import { errorCode } from '../../utils/codedError';
import type { QuickCheckTask } from './BackgroundCheck';
import { checkIntegrity } from './checkIntegrity';
import { FileGate } from './FileGate';

const task: QuickCheckTask = workerData;
const gate = new FileGate(task.gate);
if (gate.enter()) {
  try {
    const result = task.target ? copyAndCheck(task.file, task.target) : check(task.file);
    // Only now: whoever waits for it may want the file to himself.
    parentPort?.postMessage(result);
  } finally {
    gate.leave();
  }
}

function check(file: string): IntegrityResult {
  const db = new Sqlite(file, { readonly: true });
  try {
    return checkIntegrity(db, 'quick_check');
  } finally {
    db.close();
  }
}

/**
 * Writes each row anew. SQLite's other way to copy takes the pages as they are, and parts of rows stay readable there when
 * they have moved to another page and been deleted since.
 */
function copyAndCheck(file: string, target: string): IntegrityResult {
  const db = new Sqlite(file, { readonly: true });
  try {
    db.prepare('VACUUM INTO ?').run(target);
    return check(target);
  } catch (error) {
    return { ok: false, error: errorMessage(error), code: errorCode(error) }; // an error of SQLite would lose both on the way
  } finally {
    db.close();
  }
}
