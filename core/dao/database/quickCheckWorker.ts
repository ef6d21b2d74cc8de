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
    parentPort?.postMessage(checkIntegrity(db, 'quick_check'));
    db.close();
  } finally {
    gate.leave();
  }
}
