/*
 * Lets two writer processes work on one database file that does not exist yet, then compares what
 * the file holds with what each process noted as answered. The writers are stopped before the file
 * is opened here, so nothing changes during the comparison.
 */
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import Sqlite from 'better-sqlite3';
import { expect, it } from 'vitest';
import { cleanUpOnce, removeFolder } from '../support/cleanUp';
import { buildWriter } from './support/buildWriter';
import { WriterProcess } from './support/WriterProcess';

const SECONDS = Number(process.env.WRITE_SECONDS ?? 3);

it(
  'takes the writes of two processes at once, from its first start on',
  async () => {
    const folder = mkdtempSync(path.join(tmpdir(), 'zezar-writers-'));
    cleanUpOnce(() => removeFolder(folder));
    const script = await buildWriter();
    const file = path.join(folder, 'zezar.db');
    const writers = ['a', 'b'].map((name) => new WriterProcess(script, path.join(folder, name), file));

    await Promise.all(writers.map((writer) => writer.writing));
    await sleep(SECONDS * 1000);
    await Promise.all(writers.map((writer) => writer.stop()));

    const db = new Sqlite(file);
    const pluck = (sql: string) => db.prepare(sql).pluck().all();
    const answered = writers.flatMap((writer) => writer.answered);
    for (const writer of writers) expect(writer.answered.length).toBeGreaterThan(10);
    // Equal lists rule out a lost note, a doubled one and one that was stored but not answered.
    expect(pluck('SELECT sync_id FROM notes ORDER BY sync_id')).toEqual(answered.sort());
    // Each write reads the count and adds one in its transaction. After 40 and 35 answers it must
    // be 75; two writers that had read the same value would leave it lower.
    expect(pluck("SELECT value FROM settings WHERE key = 'count'")).toEqual([String(answered.length)]);
    expect(pluck('PRAGMA integrity_check')).toEqual(['ok']);
    db.close();
  },
  (SECONDS + 60) * 1000,
);
