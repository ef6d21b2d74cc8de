import { parentPort, workerData } from 'node:worker_threads';
import Sqlite from 'better-sqlite3';
import type { QuickCheckTask } from './BackgroundCheck';
import { checkIntegrity } from './checkIntegrity';
import { FileGate } from './FileGate';

const task: QuickCheckTask = workerData;
const gate = new FileGate(task.gate);
if (gate.enter()) {
  try {
    const db = new Sqlite(task.file, { readonly: true });
    const result = checkIntegrity(db, 'quick_check');
    db.close();
    // Only now: whoever waits for it may want the file to himself.
    parentPort?.postMessage(result);
  } finally {
    gate.leave();
  }
}
