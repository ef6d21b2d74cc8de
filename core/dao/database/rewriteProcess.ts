import { existsSync, writeFileSync } from 'node:fs';
import { isMainThread, parentPort, Worker, workerData } from 'node:worker_threads';
import Sqlite from 'better-sqlite3';
import { BEAT_MS } from './DatabaseRewrite';
import { endRewrite, getRewriteMark } from './rewriteMark';

/** Counted, not timed: a busy computer can also make this process late. */
const MISSED_BEATS = 8;

if (isMainThread) watchOver(process.argv[2] ?? '');
else rewrite(workerData);

/** SQLite can't be interrupted, but it survives a kill at any moment. */
function watchOver(file: string): void {
  writeFileSync(getRewriteMark(file), '');
  process.once('exit', () => endRewrite(file));
  const worker = new Worker(new URL(import.meta.url), { workerData: file });

  let missed = 0;
  process.on('message', () => {
    missed = 0;
  });
  const watch = setInterval(() => {
    // A program that no longer says anything has ended, or waits for the file.
    if (missed++ < MISSED_BEATS && existsSync(getRewriteMark(file))) return;
    endRewrite(file);
    process.kill(process.pid, 'SIGKILL');
  }, BEAT_MS);
  worker.once('message', () => {
    clearInterval(watch);
    endRewrite(file);
    if (process.connected) process.disconnect();
  });
}

function rewrite(file: string): void {
  const db = new Sqlite(file);
  db.pragma('wal_autocheckpoint = 0');
  db.pragma('auto_vacuum = INCREMENTAL');
  db.exec('VACUUM');
  // The new content is in the log. Moving it into the file takes seconds too, but others can write meanwhile.
  parentPort?.postMessage('written');
  db.pragma('wal_checkpoint(PASSIVE)');
  db.pragma('wal_checkpoint(TRUNCATE)');
  db.close();
}
