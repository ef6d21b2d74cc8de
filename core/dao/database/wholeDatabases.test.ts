/*
 * Checks that the program takes a database for its own at the next start and keeps its rows,
 * however the file got there. Before each test a temporary home folder gets a database with filled
 * tables. The cases of the first test rewrite, move or replace that file; then the manager is
 * closed and started again. Two things decide: the rows before and after, and the `foreign-` files
 * in the copies folder. The other tests cover the earliest edition and the removal of needless
 * copies.
 */
import { copyFileSync, existsSync, mkdirSync, mkdtempSync, readdirSync, renameSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import Sqlite, { type Database } from 'better-sqlite3';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { DatabaseManager } from '../DatabaseManager';
import { DatabaseUpkeep } from '../DatabaseUpkeep';
import { EARLIEST } from '../schema/testSchema';
import { copyDatabase } from './copyDatabase';
import { createLaterTables } from './createLaterTables';
import { copiesFolder, getStandardPath, removeCopy } from './databaseFiles';
import { removeNeedlessCopies } from './oldCopies';
import { writeStagedDatabase } from './replaceContent';
import { renewTables, rescueDatabase } from './rescueDatabase';
import { prepareStagedDatabase } from './stagedDatabase';

let home: string;
let manager: DatabaseManager;
beforeEach(async () => {
  home = mkdtempSync(path.join(tmpdir(), 'zezar-whole-'));
  // Set before the manager is made, so that paths built from these variables lie in the temporary
  // folder.
  vi.stubEnv('HOME', home);
  vi.stubEnv('APPDATA', path.join(home, 'AppData'));
  manager = new DatabaseManager();
  await manager.initialize();
  createLaterTables(manager.getDatabase());
  fillTables(manager.getDatabase());
});
afterEach(() => {
  manager.close();
  vi.unstubAllEnvs();
  rmSync(home, { recursive: true });
});

const listTables = (db: Database) =>
  db
    .prepare<[], string>(
      "SELECT name FROM pragma_table_list WHERE schema = 'main' AND type = 'table' AND name NOT GLOB 'sqlite_*'",
    )
    .pluck()
    .all();

/**
 * By declared type; a column of any other type gets '茶'. INTEGER columns share one number, so a
 * reference of that type finds the row with that id. The byte 255 occurs in no UTF-8 text, so a
 * blob that went through text would come back changed.
 */
const VALUES: Readonly<Record<string, unknown>> = {
  INTEGER: 1_798_531_200_000,
  REAL: 0.25,
  BLOB: Buffer.from([0, 255]),
  DATETIME: '2026-12-29 08:00:00',
};

/** Copies of earlier editions, which the program empties. */
const EMPTIED = ['embedding', 'change_data'];

/** One row with a value in each column. */
function fillTables(db: Database): void {
  db.pragma('foreign_keys = OFF'); // parents may come later
  for (const table of listTables(db)) {
    const columns = db
      .prepare<[string], { name: string; type: string }>('SELECT name, type FROM pragma_table_info(?)')
      .all(table);
    const filled = columns.filter(({ name }) => !EMPTIED.includes(name));
    const names = filled.map(({ name }) => name);
    const values = filled.map(({ type }) => VALUES[type] ?? '茶');
    // REPLACE, since a table may already have a row with the same key. The arrays turn into lists
    // with commas: `(a,b) VALUES (?,?)`.
    db.prepare(`REPLACE INTO ${table} (${names}) VALUES (${names.map(() => '?')})`).run(values);
  }
  db.pragma('foreign_keys = ON');
}

function readRows(db: Database) {
  const readTable = (table: string) => {
    const rows = db.prepare<[], { key?: unknown }>(`SELECT * FROM ${table}`).all();
    return rows.filter(({ key }) => key !== 'database_opening');
  };
  return Object.fromEntries(listTables(db).map((table) => [table, readTable(table)]));
}

function listForeignCopies(): string[] {
  const copies = copiesFolder(getStandardPath());
  const names = existsSync(copies) ? readdirSync(copies) : [];
  return names.filter((name) => name.startsWith('foreign-')).sort();
}

async function copyLive(): Promise<string> {
  const copy = path.join(home, 'copy.db');
  await copyDatabase(manager.getDatabase(), copy);
  return copy;
}

it.each<[string, () => unknown]>([
  [
    'a backup was restored',
    async () => {
      // Copying and staging read the live database, so the manager closes after them, but before
      // its file is replaced.
      const staged = await prepareStagedDatabase(await copyLive(), manager.getDatabase(), () => {});
      manager.close();
      await writeStagedDatabase(staged, getStandardPath());
    },
  ],
  [
    'an earlier version has restored one',
    () => manager.getDatabase().exec('UPDATE sqlite_sequence SET seq = CAST(seq AS REAL)'),
  ],
  ['a damaged file was rescued', async () => rescueDatabase(await copyLive(), manager.getDatabase())],
  [
    'the tables of a copied file were made anew',
    async () => {
      (await renewTables(manager.getDatabase())).close();
      rmSync(copiesFolder(getStandardPath()), { recursive: true });
    },
  ],
  ['a repair', () => manager.repairDatabase()],
  [
    'the file of an earlier edition was written anew',
    () => {
      // `rows` was read before this table existed, so the comparison at the end holds only if the
      // table is gone by then.
      manager.getDatabase().exec('CREATE TABLE change_log_upkeep (last_id INTEGER NOT NULL)');
      new DatabaseUpkeep(manager).step(true);
    },
  ],
  [
    "the former edition's was taken over",
    () => {
      manager.close();
      const former = path.join(home, '.config', 'Tesmar', 'database', 'tesmar.db');
      mkdirSync(path.dirname(former), { recursive: true });
      renameSync(getStandardPath(), former);
    },
  ],
  [
    'a copy was put back',
    async () => {
      const copy = await copyLive();
      manager.close();
      copyFileSync(copy, getStandardPath());
    },
  ],
])('finds the tables to be its own after %s, with all that they had', async (_, write) => {
  const rows = readRows(manager.getDatabase());
  await write();
  // Some cases have closed the manager already, so a second `close` must do no harm.
  manager.close();
  rmSync(path.join(path.dirname(getStandardPath()), 'schema.txt')); // or the start compares nothing
  await manager.initialize();
  expect(readRows(manager.getDatabase())).toEqual(rows);
  expect(listForeignCopies()).toEqual([]);
});

it('takes a database of the earliest edition for its own', async () => {
  manager.close();
  removeCopy(getStandardPath());
  new Sqlite(getStandardPath()).exec(EARLIEST).close();
  await manager.initialize();
  expect(listForeignCopies()).toEqual([]);
});

it('removes the copy that an earlier version has made of its own database, and no other', async () => {
  const copies = copiesFolder(getStandardPath());
  mkdirSync(copies);
  const db = manager.getDatabase();
  // The changes add up from copy to copy: `bytes` and `table` have the fractional counts of `own`
  // too. The last change sets the title back to a text, so that `table` differs from `own` by a
  // foreign table and not by bytes.
  const keepCopy = (name: string, change: string) => {
    db.exec(change);
    return copyDatabase(db, path.join(copies, `foreign-${name}.db`));
  };
  await keepCopy('whole', '');
  await keepCopy('own', 'UPDATE sqlite_sequence SET seq = CAST(seq AS REAL)');
  await keepCopy('bytes', "UPDATE notes SET title = x'00'");
  await keepCopy('table', "UPDATE notes SET title = ''; CREATE TABLE theirs (id)");
  removeNeedlessCopies(copies);
  // `foreign-own.db` alone goes: it has the fractional counts of an earlier version and nothing
  // foreign. `whole` lacks those counts and stays.
  expect(listForeignCopies()).toEqual(['foreign-bytes.db', 'foreign-table.db', 'foreign-whole.db']);
});
