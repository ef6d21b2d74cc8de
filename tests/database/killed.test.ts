/*
 * Kills a writing process at random moments and then starts on what it left, to show that no
 * confirmed write is lost and no start is left half done. The writer shares HOME with the test and
 * tells through `starting`, `writing` and `answered` how far it has come. Each round ends in
 * expectSound, which opens the database with a manager of its own. As the moments are random, more
 * rounds find more; KILL_ROUNDS sets their number.
 */
import { copyFileSync, existsSync, mkdirSync, mkdtempSync, readdirSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import Sqlite from 'better-sqlite3';
import { beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { DatabaseManager } from '../../core/dao/DatabaseManager';
import { getUserDataPath } from '../../core/utils/files/userDataPath';
import { cleanUpOnce, removeFolder } from '../support/cleanUp';
import { buildWriter } from './support/buildWriter';
import { OLD_NOTES, writeOldDatabase } from './support/oldDatabase';
import { WriterProcess } from './support/WriterProcess';

/** How often the process is killed in each test. */
const ROUNDS = Number(process.env.KILL_ROUNDS ?? 3);
/**
 * Grows with the rounds: the usual 3 give 75,000 ms.
 */
const TIMEOUT_MS = 60_000 + ROUNDS * 5000;

let script: string;
let oldDatabase: string;
beforeAll(async () => {
  script = await buildWriter();
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-old-'));
  cleanUpOnce(() => removeFolder(folder));
  oldDatabase = path.join(folder, 'old.db');
  // Written once and only copied afterwards, so each round starts from the same data.
  writeOldDatabase(oldDatabase);
});

let home: string;
/**
 * Does nothing at first, as there is no folder to remove before the first test.
 */
let removeHome = async () => {};
beforeEach(moveHome);

/** Each round leaves some 50 MB behind, so they don't wait for the end. */
async function moveHome(): Promise<void> {
  await removeHome();
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-killed-'));
  removeHome = cleanUpOnce(() => removeFolder(folder));
  vi.stubEnv('HOME', folder);
  home = folder;
}

/**
 * Reads `home` when called, so it has to come after moveHome.
 */
const startWriter = () => new WriterProcess(script, path.join(home, 'answers'));

it(
  'keeps every write that was answered',
  async () => {
    // The folder stays the same here, so later rounds start on a database whose writer was killed
    // before.
    for (let round = 0; round < ROUNDS; round++) {
      const writer = startWriter();
      await writer.writing;
      await sleep(Math.random() * 300);
      await writer.kill();
      await expectSound(writer.answered);
    }
  },
  TIMEOUT_MS,
);

it.each([
  ['the daily copy and the migrations', () => path.join(getUserDataPath(), 'database', 'zezar.db')],
  ['the takeover of the former edition', () => path.join(home, '.config', 'Tesmar', 'database', 'tesmar.db')],
])(
  'comes up complete when it was killed during %s',
  async (_what, getPlace) => {
    // getPlace is called only after moveHome, because the path depends on the new HOME.
    const putInPlace = async () => {
      await moveHome();
      mkdirSync(path.dirname(getPlace()), { recursive: true });
      copyFileSync(oldDatabase, getPlace());
    };

    await putInPlace();
    // One run without a kill measures how long the start takes until writing begins; the kills are
    // then spread over that time.
    const undisturbed = startWriter();
    await undisturbed.starting;
    const start = performance.now();
    await undisturbed.writing;
    const duration = performance.now() - start;
    await undisturbed.stop();

    for (let round = 0; round < ROUNDS; round++) {
      await putInPlace();
      const writer = startWriter();
      await writer.starting;
      // Squaring favours small values: 0.5 becomes 0.25, so half of the kills fall into the first
      // quarter of the start.
      await sleep(Math.random() ** 2 * duration); // often early, while files are copied
      await writer.kill();
      // Checked before the next start could tidy up: a copy that bears its final ending must
      // already hold all the notes.
      for (const copy of listCopies('.db')) expect(countNotes(copy)).toBe(OLD_NOTES);
      await expectSound(writer.answered, OLD_NOTES);
    }
  },
  TIMEOUT_MS,
);

/** Starts once more, as the user does, and looks at what is there. */
async function expectSound(answered: readonly string[], oldNotes = 0): Promise<void> {
  const manager = new DatabaseManager();
  await manager.initialize();
  const db = manager.getDatabase();
  const pluck = (sql: string) => db.prepare<[], unknown>(sql).pluck().all();
  expect(manager.checkIntegrity('integrity_check')).toEqual({ ok: true, details: ['ok'] });

  const ids = new Set(pluck('SELECT sync_id FROM notes'));
  // Only answered writes have to be there. One that was stored just before the kill without an
  // answer may be there too.
  expect(answered.filter((id) => !ids.has(id))).toEqual([]);
  // The old notes are recognised by their text, so this count leaves out what the writer added.
  expect(pluck("SELECT COUNT(*) FROM notes WHERE content LIKE '%的内容%'")).toEqual([oldNotes]);
  // The full-text index must hold one row for each note, no fewer and no more.
  expect(pluck('SELECT COUNT(*) FROM notes_fts')).toEqual([ids.size]);
  manager.close();
  // Unfinished copies may be there after a kill, but not after the next start.
  expect(listCopies('.partial')).toEqual([]);
}

function listCopies(ending: string): string[] {
  const folder = path.join(getUserDataPath(), 'database', 'backups');
  // The folder may not exist yet, which counts as no copies.
  const names = existsSync(folder) ? readdirSync(folder) : [];
  return names.filter((name) => name.endsWith(ending)).map((name) => path.join(folder, name));
}

function countNotes(file: string): unknown {
  const db = new Sqlite(file);
  const count = db.prepare('SELECT COUNT(*) FROM notes').pluck().get();
  db.close();
  return count;
}
