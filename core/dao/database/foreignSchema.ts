import { createHash } from 'node:crypto';
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import Sqlite, { type Database } from 'better-sqlite3';
import { errorMessage } from '../../../common/errorMessage';
import { formatFileTime } from '../../utils/time/fileTime';
import { createTables, ensureNoteHistorySchema, runMigrations } from '../schema';
import { ensureWidgetSchema } from '../schema/widgetTables';
import { checkIntegrity } from './checkIntegrity';
import { copyDatabase } from './copyDatabase';
import { createLaterTables } from './createLaterTables';
import { copiesFolder, identify, readBirth, readNumber } from './databaseFiles';
import { readOpening } from './lastStart';
import { dbLog } from './startupLog';
import { hasUnusableRows } from './takeOverRows';
import { tryTo } from './tryTo';

/** Each takes SQLite longer, the more there are: thousands would hold up the program for minutes. */
const MOST_FOREIGN = 1000;

interface Entry {
  readonly type: 'table' | 'index' | 'view' | 'trigger';
  readonly name: string;
  readonly sql: string;
}

/**
 * Of earlier editions: the copy that a migration has made of the change log, and the sign that deleted words are still in the
 * file. They are columns and nothing else.
 */
const FORMER_TABLES =
  /^CREATE TABLE (changes_backup_\d+|change_log_upkeep) ?\((?!.*\bREFERENCES\b)[^()]*\)$/is;

/** Only tables of earlier editions get them. */
const FORMER_INDEXES =
  /^CREATE (UNIQUE INDEX idx_(notes|todos)_sync_id ON \2\(sync_id\)|INDEX idx_notes_type ON notes\(note_type\))$/;

/** The search tables of earlier editions have no words of their own: the program makes them anew, or does without. */
const isDerived = ({ name }: Entry) => /^(notes|mem0)_fts(_|$)/.test(name);

/**
 * Takes out what the program has not made itself. A file that was copied into the data folder can be a stranger's: their
 * triggers would delete notes, their views never end, and their tables keep notes from being deleted. Tables go only when a
 * copy of the whole file has been made.
 */
export async function dropForeignSchema(db: Database): Promise<void> {
  if (isNoted(db)) return;
  const foreign = listForeign(db);
  if (foreign.length === 0) return;
  dbLog('数据库里有不属于 Zezar 的内容:', foreign.map(({ type, name }) => `${type} ${name}`).join(', '));
  const tables = foreign.filter(({ type }) => type === 'table');
  dropEntries(
    db,
    foreign.filter((entry) => !tables.includes(entry)),
  );
  if (tables.length === 0) return;
  try {
    if (!tables.every(isDerived) || !isSound(db)) await copyForeign(db);
    dropEntries(db, tables);
  } catch (error) {
    dbLog('不属于 Zezar 的表未能移除:', errorMessage(error));
  }
}

/** In a damaged file, words can be left in the search alone. */
function isSound(db: Database): boolean {
  return findComputedColumn(db) === undefined && checkIntegrity(db, 'quick_check').ok;
}

/** Answers the copy. */
export async function copyForeign(db: Database): Promise<string> {
  const copy = path.join(copiesFolder(db.name), `foreign-${formatFileTime(Date.now())}.db`);
  mkdirSync(path.dirname(copy), { recursive: true });
  await copyDatabase(db, copy);
  return copy;
}

/**
 * Whether a copy was made for nothing. Earlier versions took their own tables for a stranger's when they had written the counts
 * of rows with a fraction, as a restore did, and then went on with all that the copy has.
 */
export function isNeedlessCopy(file: string): boolean {
  const copy = new Sqlite(file, { fileMustExist: true });
  try {
    return (
      copy.prepare("SELECT 1 FROM sqlite_sequence WHERE typeof(seq) = 'real'").get() !== undefined &&
      listForeign(copy).every(({ type }) => type !== 'table') &&
      isSound(copy) &&
      !hasForeignTables(copy)
    );
  } finally {
    copy.close();
  }
}

/** For the next start, which then has nothing to compare. */
export function noteSchema(db: Database): void {
  tryTo(() => writeFileSync(notePath(db), describeSchema(db))); // a full disk must not keep the program from starting
}

/**
 * Whether a table of the program's name, once it is up to date, has a rule that none of the program's has, or rows that the
 * program can't go on with. It could delete all notes at the first new one, or refuse that.
 */
export function hasForeignTables(db: Database): boolean {
  if (isNoted(db)) return false;
  const own = new Sqlite(':memory:');
  try {
    createOwnSchema(own);
    const names = readSchema(own).flatMap(({ type, name }) => (type === 'table' ? [name] : []));
    const ownRules = new Set(listRules(own, names));
    return listRules(db, names).some((rule) => !ownRules.has(rule)) || hasUnusableRows(db, own);
  } finally {
    own.close();
  }
}

/** Of the named tables. One that refers to them can keep their rows from being deleted, whatever its name. */
function listRules(db: Database, names: readonly string[]): readonly string[] {
  return db
    .prepare<[string], string>(
      `WITH all_tables AS (SELECT * FROM pragma_table_list WHERE schema = 'main' AND type = 'table'),
         tables AS (SELECT * FROM all_tables WHERE name IN (SELECT value FROM json_each(?)))
       SELECT format('%s is strict', name) FROM tables WHERE strict
       UNION ALL SELECT format('%s settles conflicts', name) FROM sqlite_master
         WHERE name IN (SELECT name FROM tables) AND sql LIKE '%conflict%'
       UNION ALL SELECT format('%s refers to %s', name, "table") FROM all_tables, pragma_foreign_key_list(name)
       UNION ALL SELECT format('%s needs %s', tables.name, columns.name)
         FROM tables, pragma_table_info(tables.name) AS columns WHERE "notnull" AND dflt_value IS NULL
       UNION ALL SELECT format('%s has only one %s', tables.name, (SELECT group_concat(name) FROM pragma_index_info(indexes.name)))
         FROM tables, pragma_index_list(tables.name) AS indexes WHERE "unique"`,
    )
    .pluck()
    .all(JSON.stringify(names));
}

function isNoted(db: Database): boolean {
  return tryTo(() => readFileSync(notePath(db), 'utf8')) === describeSchema(db);
}

/**
 * Changes with any table, index, view or trigger, and with the file and its content: whoever made another one can have put a
 * note beside it.
 */
function describeSchema(db: Database): string {
  const opening = tryTo(() => readOpening(db)); // a file from elsewhere may have no such table
  const file = [readNumber(identify(db.name)), readBirth(db.name), opening];
  return createHash('sha256')
    .update(JSON.stringify([readSchema(db), ...file]))
    .digest('base64url');
}

const notePath = (db: Database) => path.join(path.dirname(db.name), 'schema.txt');

/** The same at once, in a file of which the original stays. */
export function dropForeignEntries(db: Database): void {
  dropEntries(db, listForeign(db));
}

/** A fixed value or the present time. */
const PLAIN_DEFAULT = /^([-+]?[\w.]+|'([^']|'')*'|(strftime|datetime|date|time)\(('[^']*'(, *)?)*\))$/i;

/** SQLite would work it out for each row, and a stranger's can take hours. The program's tables have none. */
export function findComputedColumn(db: Database): string | undefined {
  return db
    .prepare<[], { readonly name: string; readonly hidden: number; readonly value: string | null }>(
      `SELECT tables.name || '.' || columns.name AS name, columns.hidden AS hidden, columns.dflt_value AS value
       FROM pragma_table_list AS tables, pragma_table_xinfo(tables.name) AS columns
       WHERE tables.schema = 'main' AND tables.type = 'table'`,
    )
    .all()
    .find(({ hidden, value }) => hidden !== 0 || (value !== null && !PLAIN_DEFAULT.test(value)))?.name;
}

function listForeign(db: Database): readonly Entry[] {
  const own = readOwnSchema();
  const definitions = new Set(own.map(({ sql }) => sql));
  const tables = new Set(own.filter(({ type }) => type === 'table').map(({ name }) => name));
  const isVirtual = ({ sql }: Entry) => /^CREATE VIRTUAL/i.test(sql);
  const foreign = readSchema(db).filter((entry) => {
    if (definitions.has(entry.sql) || FORMER_INDEXES.test(entry.sql)) return false;
    // Those of earlier editions are brought up to date later.
    return (
      entry.type !== 'table' || isVirtual(entry) || !(tables.has(entry.name) || FORMER_TABLES.test(entry.sql))
    );
  });
  if (foreign.length > MOST_FOREIGN) throw new Error(`数据库里有 ${foreign.length} 项不属于 Zezar 的内容`);
  return foreign;
}

function readOwnSchema(): readonly Entry[] {
  const fresh = new Sqlite(':memory:');
  try {
    createOwnSchema(fresh);
    return readSchema(fresh);
  } finally {
    fresh.close();
  }
}

/** All that the program ever makes, in a new database. */
export function createOwnSchema(fresh: Database): void {
  const { log } = console;
  console.log = () => {}; // the steps tell what they add
  try {
    createTables(fresh);
    ensureWidgetSchema(fresh);
    runMigrations(fresh, () => {});
    ensureNoteHistorySchema(fresh);
    createLaterTables(fresh);
  } finally {
    console.log = log;
  }
}

/** Without SQLite's own tables. Somebody else's trigger can have such a name, too. */
function readSchema(db: Database): readonly Entry[] {
  return db
    .prepare<[], Entry>(
      `SELECT type, name, sql FROM sqlite_master
       WHERE sql IS NOT NULL AND NOT (type = 'table' AND name GLOB 'sqlite_s*') ORDER BY type, name`,
    )
    .all();
}

function dropEntries(db: Database, entries: readonly Entry[]): void {
  db.pragma('foreign_keys = OFF'); // or each row of a table is looked for in the others
  try {
    for (const { type, name } of entries) {
      // SQLite has compared both with the definition when it opened the file.
      const drop = () => db.exec(`DROP ${type} IF EXISTS "${name.replaceAll('"', '""')}"`);
      // What stays does nothing: a virtual table of a kind that is unknown here, and what has a name like SQLite's own.
      if (type === 'table' || type === 'view') tryTo(drop);
      else drop();
    }
  } finally {
    db.pragma('foreign_keys = ON');
  }
}
