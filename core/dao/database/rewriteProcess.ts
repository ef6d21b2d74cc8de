import { existsSync, writeFileSync } from 'node:fs';
import { setTimeout as sleep } from 'node:timers/promises';
import { isMainThread, parentPort, Worker, workerData } from 'node:worker_threads';
import Sqlite, { type Database } from 'better-sqlite3';
import { BEAT_MS } from './DatabaseRewrite';
import { endRewrite, getRewriteMark } from './rewriteMark';

/** Counted, not timed: a busy computer can also make this process late. */
const MISSED_BEATS = 8;
const RETRY_MS = 20;
/** The last one keeps others from writing. Twice before it, as the first doesn't wait for the disk if somebody writes. */
const STEPS = ['PASSIVE', 'PASSIVE', 'TRUNCATE'] as const;

if (isMainThread) watchOver(process.argv[2] ?? '');
else await rewrite(workerData);

/** SQLite can't be interrupted, but it survives a kill at any moment. */
function watchOver(file: string): void {
  const db = new Sqlite(file, { readonly: true });
  const readVersion = () => db.pragma('schema_version', { simple: true }); // a rewrite counts it up
  const version = readVersion();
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
    if (readVersion() === version) process.kill(process.pid, 'SIGKILL');
    else letGo();
  }, BEAT_MS);
  const letGo = () => {
    clearInterval(watch);
    db.close();
    endRewrite(file);
    if (process.connected) process.disconnect();
  };
  worker.once('message', letGo);
  worker.once('error', (error) => {
    console.error('数据库未能收缩:', error); // a full disk, mostly
    process.exit(1);
  });
}

async function rewrite(file: string): Promise<void> {
  const db = new Sqlite(file);
  db.pragma('wal_autocheckpoint = 0');
  db.pragma('auto_vacuum = INCREMENTAL');
  db.exec('VACUUM');
  // The new content is in the log. Moving it into the file takes seconds too, but others can write meanwhile.
  parentPort?.postMessage('written');
  db.pragma('busy_timeout = 0'); // who waits to empty the log keeps everybody from writing
  while (!STEPS.every((step) => moveLog(db, step))) await sleep(RETRY_MS);
  db.close();
}

/** Whether all of the log is in the file. */
function moveLog(db: Database, step: (typeof STEPS)[number]): boolean {
  const [row] = db.pragma(`wal_checkpoint(${step})`) as { busy: number; log: number; checkpointed: number }[];
  return row?.busy === 0 && row.log === row.checkpointed;
}
