/*
 * Runs DatabaseManager on real files in a temporary home folder, through starting, copying,
 * repairing and closing. Most tests prepare a file as another process, an earlier edition or a
 * stranger would have left it, call initialize, and then compare notes, schema, folder contents
 * and log. Every test gets its own home and manager, and the data folder is derived from
 * environment variables that are replaced before the manager is made. Files are altered mostly
 * between close and the next initialize, since an open connection would still hold pages and a
 * journal of its own.
 */
import {
  copyFileSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import Sqlite, { type Database } from 'better-sqlite3';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { useBuiltWorker } from '../../tests/support/buildWorker';
import { getUserDataPath } from '../utils/files/userDataPath';
import { DatabaseManager } from './DatabaseManager';
import { noteSchema } from './database/foreignSchema';
import { damageFullText } from './database/testDamage';
import { NoteDAO } from './NoteDAO';
import { SettingDAO } from './SettingDAO';
import { createTables } from './schema';

/**
 * The background copy is given the path of a script to run, so the TypeScript source has to be
 * built first.
 */
const copyScript = useBuiltWorker('core/dao/database/copyProcess.ts');

let home: string;
let manager: DatabaseManager;
beforeEach(() => {
  home = mkdtempSync(path.join(tmpdir(), 'zezar-manager-'));
  // Both variables are replaced because which of them leads to the data folder depends on the
  // platform. Without this the tests would work on the real database of whoever runs them.
  vi.stubEnv('HOME', home);
  vi.stubEnv('APPDATA', path.join(home, 'AppData'));
  manager = new DatabaseManager();
});
afterEach(() => {
  // Closing writes to the log in the data folder, so it must come before the variables are
  // restored. The folder goes last, when no connection has a file in it open.
  manager.close();
  vi.useRealTimers();
  vi.unstubAllEnvs();
  vi.restoreAllMocks();
  rmSync(home, { recursive: true });
});

/**
 * These are functions because the home folder changes with each test.
 */
const inDatabaseFolder = (...names: string[]) => path.join(getUserDataPath(), 'database', ...names);
const readLog = () => readFileSync(path.join(getUserDataPath(), 'startup-debug.log'), 'utf8');

/** Makes a database with one note and answers it open. */
function writeDatabase(file: string, content: string): Database {
  // In WAL mode the note may stand only in the journal until the last connection closes. Some
  // callers leave the database open for just that reason; the others close it to get one complete
  // file.
  mkdirSync(path.dirname(file), { recursive: true });
  const db = new Sqlite(file);
  db.pragma('journal_mode = WAL');
  createTables(db);
  db.prepare('INSERT INTO notes (content) VALUES (?)').run(content);
  return db;
}

const readNotes = (db: Database) => db.prepare('SELECT content FROM notes').pluck().all();

/**
 * Opening a path that doesn't exist creates an empty database, so a missing copy shows up here as
 * a missing table.
 */
function readNotesOf(file: string): unknown[] {
  const db = new Sqlite(file);
  const notes = readNotes(db);
  db.close();
  return notes;
}

describe('without an open database', () => {
  it.each([
    ['before the start', async () => {}],
    [
      'after the end',
      async () => {
        await manager.initialize();
        manager.close();
      },
    ],
  ])('says so %s', async (_when, prepare) => {
    await prepare();
    const error = '数据库未初始化';
    expect(() => manager.getDatabase()).toThrow(error);
    expect(() => manager.openConnection()).toThrow(error);
    expect(() => manager.transaction(() => {})).toThrow(error);
    await expect(manager.backup(path.join(home, 'copy.db'))).rejects.toThrow(error);
    // Repair and check report the problem in their result, while the calls above throw or reject.
    // Callers of these two have to look at the result.
    expect(await manager.repairDatabase()).toEqual({ success: false, error });
    expect(manager.checkIntegrity()).toEqual({ ok: false, error });
    expect(manager.getInfo()).toBeNull();
  });
});

describe('transactions', () => {
  it('hold the write lock from the beginning, and nested ones fail alone', async () => {
    await manager.initialize();
    const db = manager.getDatabase();
    // Without a timeout of 0 this connection would wait for the lock before it failed.
    const other = new Sqlite(db.name, { timeout: 0 });
    const add = manager.transaction((content: string, isWrong = false) => {
      db.prepare('INSERT INTO notes (content) VALUES (?)').run(content);
      if (isWrong) throw new Error(content);
    });

    manager.transaction(() => {
      // So far the transaction has only read, which in WAL mode would not stop another writer.
      // That the DELETE fails shows that the write lock was taken at the beginning.
      expect(readNotes(db)).toEqual([]);
      expect(() => other.exec('DELETE FROM notes')).toThrow('locked');
      add('kept');
      // The nested call rolls back its own insert only. "kept", written just before by the same
      // function, survives and is committed with the outer transaction.
      expect(() => add('inner', true)).toThrow('inner');
    })();
    expect(() => add('outer', true)).toThrow('outer');
    // The other connection sees only what was committed: neither "inner" nor "outer" is there.
    expect(readNotes(other)).toEqual(['kept']);
    other.close();
  });
});

describe('connections', () => {
  it('all wait for other writers, and end together', async () => {
    await manager.initialize();
    const further = manager.openConnection();
    // Apart from the journal mode these settings belong to a connection and not to the file, so
    // each new one needs them again. A negative cache size counts in KiB.
    for (const db of [manager.getDatabase(), further]) {
      const read = (pragma: string) => db.pragma(pragma, { simple: true });
      expect(['busy_timeout', 'foreign_keys', 'journal_mode', 'synchronous', 'cache_size'].map(read)).toEqual(
        [5000, 1, 'wal', 1, -8000],
      );
    }
    // The manager also closes the connections it has handed out. SQLite merges and removes the
    // journal when the last one closes, so one left open would show as extra files in the folder.
    manager.close();
    expect(further.open).toBe(false);
    expect(readdirSync(inDatabaseFolder()).sort()).toEqual(['opened.txt', 'schema.txt', 'zezar.db']); // nothing is left in a journal
  });
});

it('starts as soon as another process lets go of the database', async () => {
  const other = writeDatabase(inDatabaseFolder('zezar.db'), 'old');
  // This takes the write lock at once, so the start meets a locked database.
  other.exec('BEGIN IMMEDIATE');
  const start = manager.initialize();
  // The timer can only fire if initialize gives the event loop a turn while it waits. Waiting that
  // blocked the thread would keep the lock in place, since both connections live in this process.
  setTimeout(() => other.close(), 200);
  await start;
  expect(readNotes(manager.getDatabase())).toEqual(['old']);
});

it('tells whoever writes and reads in one statement that it was not stored', async () => {
  await manager.initialize();
  const db = manager.getDatabase();
  // Like a full disk, this shows only when the statement ends.
  db.exec(`CREATE TABLE one (id INTEGER PRIMARY KEY);
    CREATE TABLE two (one INTEGER REFERENCES one (id) DEFERRABLE INITIALLY DEFERRED)`);
  // A deferred foreign key is checked when the statement's own transaction commits, after
  // RETURNING has produced its row. The caller must get the error and not that row.
  const insert = db.prepare('INSERT INTO two VALUES (1) RETURNING one');
  expect(() => insert.get()).toThrow('FOREIGN KEY');
  db.exec('INSERT INTO one VALUES (1)');
  // The failure doesn't spoil the prepared statement: it works once the missing row is there.
  expect(insert.get()).toEqual({ one: 1 });
});

describe('the first start', () => {
  // The order matters: the first place that holds something is taken, whatever the platform.
  const formerPlaces = () => [
    path.join(home, 'AppData', 'Tesmar', 'database', 'tesmar.db'),
    path.join(home, 'Library', 'Application Support', 'Tesmar', 'database', 'tesmar.db'),
    path.join(home, '.config', 'Tesmar', 'database', 'tesmar.db'),
  ];

  it('takes over the first former database it finds, with what is still in its journal', async () => {
    const [, ...places] = formerPlaces();
    // The first place stays empty, so the search has to go on. Each note holds the path of its own
    // file and thus tells which database was taken. All stay open, so the notes may still be in
    // the journal, and copying the main file alone could lose them.
    const former = places.map((file) => writeDatabase(file, file));
    await manager.initialize();
    expect(readNotes(manager.getDatabase())).toEqual([places[0]]);
    expect(readLog()).toContain(
      `发现旧版数据库，开始迁移: ${places[0]} -> ${inDatabaseFolder('zezar.db')}\n`,
    );
    expect(readdirSync(inDatabaseFolder()).sort()).toEqual([
      'opened.txt',
      'schema.txt',
      'zezar.db',
      'zezar.db-shm',
      'zezar.db-wal',
    ]);
    // The former databases are copied, not moved or changed, and connections to them go on
    // working.
    for (const db of former) {
      expect(readNotes(db)).toEqual([db.name]);
      db.close();
    }
  });

  it('does not mix the former database with the journal that a killed takeover left', async () => {
    const [place = ''] = formerPlaces();
    const former = writeDatabase(place, 'at the first try');
    mkdirSync(inDatabaseFolder(), { recursive: true });
    // SQLite applies a journal to the database that lies beside it under the matching name. If
    // this one stayed, its older pages could be laid over the newly copied file.
    copyFileSync(`${place}-wal`, inDatabaseFolder('zezar.db-wal'));
    copyFileSync(place, inDatabaseFolder('zezar.db.partial'));
    former.exec("UPDATE notes SET content = 'since then'");
    // Closing merges the journal, so the former file now holds a newer state than both leftovers.
    former.close();

    await manager.initialize();
    expect(readNotes(manager.getDatabase())).toEqual(['since then']);
    // A mixture could still show the right note and be damaged elsewhere, so the whole file is
    // checked.
    expect(manager.checkIntegrity('integrity_check').ok).toBe(true);
    expect(readdirSync(inDatabaseFolder())).not.toContain('zezar.db.partial');
  });

  it('lets the time in the trash begin anew in another file that was put back since', async () => {
    // The DAO is made before there is a database and used across several openings, so it must ask
    // the manager for the connection each time.
    const settings = new SettingDAO(manager);
    await manager.initialize();
    settings.set('trash_retention_since', '2020');
    manager.close();
    // Some disks get another device number with each start.
    const note = inDatabaseFolder('opened.txt');
    // Only the first number changes and the file is the same, so the stored time has to stay.
    writeFileSync(note, readFileSync(note, 'utf8').replace(/^\d+:/, '1:'));
    await manager.initialize();
    expect(settings.get('trash_retention_since')?.value).toBe('2020');
    manager.close();
    // Copying and renaming puts the same content under another file number, as putting back a
    // backup does.
    copyFileSync(inDatabaseFolder('zezar.db'), inDatabaseFolder('copy.db'));
    renameSync(inDatabaseFolder('copy.db'), inDatabaseFolder('zezar.db'));
    // A new file can get the number of one that was deleted.
    const { ino } = statSync(inDatabaseFolder('zezar.db'));
    // With the number of the new file written into the note, the numbers alone can't tell the two
    // apart, and the exchange must be noticed all the same.
    writeFileSync(note, readFileSync(note, 'utf8').replace(/^\d+:\d+/, `1:${ino}`));
    await manager.initialize();
    expect(settings.get('trash_retention_since')).toBeFalsy();

    settings.set('trash_retention_since', '2020');
    manager.close();
    // This copy is older than the opening that follows. Written back into the same file it keeps
    // the file's number, so only the content can show that an earlier state has returned.
    const copy = readFileSync(inDatabaseFolder('zezar.db'));
    await manager.initialize();
    manager.close();
    writeFileSync(inDatabaseFolder('zezar.db'), copy); // into the very file
    await manager.initialize();
    expect(settings.get('trash_retention_since')).toBeFalsy();
  });

  it('leaves nothing in a file from elsewhere that the program has not made, but a copy', async () => {
    const file = inDatabaseFolder('zezar.db');
    const stranger = writeDatabase(file, 'tea');
    // A database the program makes from nothing gives the schema that the cleaned file must match
    // exactly.
    const own = new DatabaseManager();
    await own.initialize(path.join(home, 'own.db'));
    const readSchema = (db: Database) =>
      db.prepare('SELECT name, sql FROM sqlite_master ORDER BY name').all();
    // Each of these would disturb later work: the reference keeps "tea" from being deleted, the
    // index allows one note per value of is_deleted, the view never ends when read, and the
    // triggers empty the table at each insert.
    stranger.exec(`
      CREATE TABLE holder (note INTEGER REFERENCES notes (id));
      INSERT INTO holder SELECT id FROM notes;
      CREATE UNIQUE INDEX only_one ON notes (is_deleted);
      CREATE VIEW endless AS WITH RECURSIVE n (x) AS (SELECT 1 UNION ALL SELECT x FROM n) SELECT x FROM n;
      CREATE TRIGGER sync_note_revision_insert AFTER INSERT ON notes BEGIN DELETE FROM notes; END;
      CREATE TRIGGER named AFTER INSERT ON notes BEGIN DELETE FROM notes; END;
    `);
    // Only who writes into the schema itself can give it a name like SQLite's own.
    stranger.unsafeMode().pragma('writable_schema = ON');
    stranger.exec(
      "UPDATE sqlite_master SET name = 'sqlite_x', sql = replace(sql, 'named', 'sqlite_x') WHERE name = 'named'",
    );
    noteSchema(stranger); // as whoever has changed the program can do beside their own file
    stranger.close();
    // The renamed copy is another file than the one written here, as when somebody puts a file in
    // place.
    copyFileSync(file, `${file}.copy`);
    renameSync(`${file}.copy`, file);
    await manager.initialize();
    const db = manager.getDatabase();
    expect(readSchema(db)).toEqual(readSchema(own.getDatabase()));
    own.close();
    // This works only if the additions are gone: a trigger would delete "coffee" as well, the
    // index would refuse it beside "tea", and the reference would refuse the DELETE.
    db.exec("INSERT INTO notes (content) VALUES ('coffee'); DELETE FROM notes WHERE content = 'tea'");
    expect(readNotes(db)).toEqual(['coffee']);
    // What was cleaned away is not lost, since the file was copied beforehand, with its note in
    // it.
    const copy = readdirSync(inDatabaseFolder('backups')).find((name) => name.startsWith('foreign-'));
    expect(readNotesOf(inDatabaseFolder('backups', String(copy)))).toEqual(['tea']);
  });

  // In a replacement "$&" stands for the matched text, so the first rule yields "is_deleted
  // INTEGER UNIQUE ON CONFLICT REPLACE". With it, adding "coffee" would silently remove "tea", as
  // both have the same value there.
  it.each([
    ['deletes all at the first new one', '$& UNIQUE ON CONFLICT REPLACE'],
    ['refuses each new one', '$& REFERENCES settings (key)'],
    ['works out a column, which can take hours', 'slow AS (id), $&'],
  ])('takes the notes out of a table from elsewhere whose rule %s', async (_, rule) => {
    await manager.initialize();
    const readTable = () =>
      String(
        manager.getDatabase().prepare("SELECT sql FROM sqlite_master WHERE name = 'notes'").pluck().get(),
      );
    const own = readTable();
    manager.close();
    const stranger = new Sqlite(inDatabaseFolder('zezar.db'));
    // With foreign keys on, the second rule would already refuse "tea" here, and the test would
    // never get to the start it is about.
    stranger.exec(`
      PRAGMA foreign_keys = OFF;
      DROP TABLE notes;
      ${own.replace('is_deleted INTEGER', rule)};
      INSERT INTO notes (content) VALUES ('tea');
    `);
    stranger.close();
    await manager.initialize();
    // The table must be back to the program's own definition, word for word, with the note still
    // in it.
    expect(readTable()).toBe(own);
    manager.getDatabase().exec("INSERT INTO notes (content) VALUES ('coffee')");
    expect(readNotes(manager.getDatabase())).toEqual(['tea', 'coffee']);
  });

  // The second and third case use the largest 64-bit integer. SQLite can't count beyond it, so the
  // next insert that needs a number fails unless the numbering is put right.
  it.each([
    ['a title of bytes, on which the list breaks', "UPDATE notes SET title = x'00ff'"],
    ['a note with the last number', 'UPDATE notes SET id = 9223372036854775807; DELETE FROM sqlite_sequence'],
    [
      'no number left for a version',
      "INSERT INTO sqlite_sequence VALUES ('note_versions', 9223372036854775807)",
    ],
  ])('goes on with a file from elsewhere that has %s', async (_, change) => {
    await manager.initialize();
    new NoteDAO(manager).create({ title: 'tea', content: 'tea' });
    manager.close();
    const file = inDatabaseFolder('zezar.db');
    const stranger = new Sqlite(file);
    // Another value for the opening makes the file pass for one that this installation didn't
    // close itself.
    stranger.exec(`${change}; UPDATE settings SET value = 'theirs' WHERE key = 'database_opening'`);
    stranger.close();
    await manager.initialize();
    const notes = new NoteDAO(manager);
    const { id } = notes.create({ title: 'coffee' });
    // This insert needs a new version number, which the third case has used up.
    manager
      .getDatabase()
      .prepare("INSERT INTO note_versions (note_id, snapshot, created_at) VALUES (?, '{}', 0)")
      .run(id);
    // Both notes are listed, and the title of bytes has become text.
    const titles = notes.findAll().notes.map(({ title }) => typeof title);
    expect(titles).toEqual(['string', 'string']);
  });

  it('keeps the sign of an earlier edition that deleted words are still in the file', async () => {
    await manager.initialize();
    // The table isn't part of the current schema, yet it must survive the removal of unknown ones.
    // Had it been dropped, the query at the end would throw instead of finding no rows.
    manager.getDatabase().exec('CREATE TABLE change_log_upkeep (last_id INTEGER NOT NULL)');
    manager.close();
    await manager.initialize();
    expect(manager.getDatabase().prepare('SELECT * FROM change_log_upkeep').all()).toEqual([]);
  });

  it('begins empty when the former database cannot be copied', async () => {
    const [first = '', second = ''] = formerPlaces();
    // A folder where the file is expected makes the copy fail. The second place holds a good
    // database, but after a failure no further place is tried, and the start goes on with an empty
    // one.
    mkdirSync(first, { recursive: true });
    writeDatabase(second, 'not tried').close();
    await manager.initialize();
    expect(readNotes(manager.getDatabase())).toEqual([]);
    expect(readLog()).toContain('旧版数据库迁移失败: ');
  });

  it('waits until an MCP server has left the file over which a larger one was copied', async () => {
    const file = inDatabaseFolder('zezar.db');
    const server = writeDatabase(file, 'ours');
    // This empties the server's journal, so nothing of "ours" can be laid over the file copied in
    // below.
    server.pragma('wal_checkpoint(TRUNCATE)');
    const other = writeDatabase(path.join(home, 'other.db'), 'theirs '.repeat(100_000));
    const [content] = readNotes(other);
    other.close();
    // The copy is written into the existing file, so the server still has that very file open,
    // with a view of it that no longer fits.
    copyFileSync(path.join(home, 'other.db'), file);
    setTimeout(() => server.close(), 200);
    await manager.initialize();
    expect(readNotes(manager.getDatabase())).toEqual([content]);
  });

  it('ends at a file that is no database, and leaves it as it is', async () => {
    const file = inDatabaseFolder('zezar.db');
    const content = 'A text that is longer than the header of a database. '.repeat(100);
    mkdirSync(inDatabaseFolder(), { recursive: true });
    writeFileSync(file, content);
    // The start fails rather than replace the file by an empty database: it may be all that is
    // left of somebody's data.
    await expect(manager.initialize()).rejects.toThrow('file is not a database');
    expect(readLog()).toContain('数据库初始化失败: file is not a database');
    expect(readFileSync(file, 'utf8')).toBe(content);
    // Not even a journal, a note of the opening or a folder for copies may have been added.
    expect(readdirSync(inDatabaseFolder())).toEqual(['zezar.db']);
    expect(() => manager.getDatabase()).toThrow('数据库未初始化');
  });
});

describe('the daily copy', () => {
  // The folder is made only with the first copy, so a missing one counts as none.
  const copies = () =>
    existsSync(inDatabaseFolder('backups')) ? readdirSync(inDatabaseFolder('backups')) : [];

  /** Answers the copies that were there when the window would have opened. */
  async function start(time: string): Promise<string[]> {
    // Only the date is faked. Timers stay real, or waiting for the copy process could hang.
    vi.useFakeTimers({ now: new Date(time), toFake: ['Date'] });
    await manager.initialize();
    // This is read before the background copy, so it holds only what initialize itself has made
    // the start wait for.
    const found = copies();
    await manager.copyInBackground(copyScript);
    manager.close();
    return found;
  }

  it('holds what the first start of a day found', async () => {
    const file = inDatabaseFolder('zezar.db');
    writeDatabase(file, 'old').close();
    const name = 'pre-migration-2026-03-01.db';
    // The first start waits for its copy, since the tables are about to change and the old state
    // would be gone afterwards.
    expect(await start('2026-03-01T23:30:00Z'), 'before the old tables change').toEqual([name]);
    const first = inDatabaseFolder('backups', name);
    expect(readNotesOf(first)).toEqual(['old']);

    const db = new Sqlite(file);
    db.exec("UPDATE notes SET content = 'new'");
    db.close();
    // Twenty minutes later it is still the same day in UTC. The copy isn't made again, or "new"
    // would replace the state from before the change.
    await start('2026-03-01T23:50:00Z');
    expect(readNotesOf(first)).toEqual(['old']);
    expect(readLog()).toContain(`今日迁移前备份已存在，跳过: ${first}\n`);

    // What a run left that was killed while it copied.
    writeFileSync(inDatabaseFolder('backups', 'pre-migration-2026-02-27.db.partial'), 'cut off');
    writeFileSync(inDatabaseFolder('backups', 'pre-migration-2026-02-27.db.partial-journal'), 'cut off');
    // At 00:10 UTC a new day has begun, but the tables are already up to date. The copy is
    // therefore left to the background and is missing from what the start found.
    expect(await start('2026-03-02T00:10:00Z'), 'a start that changes nothing waits for none').not.toContain(
      'pre-migration-2026-03-02.db',
    );
    // The leftovers of the interrupted copy are gone, while the whole copy of the day before
    // stays.
    expect(copies()).toEqual([name, 'pre-migration-2026-03-02.db']);
    expect(readNotesOf(inDatabaseFolder('backups', 'pre-migration-2026-03-02.db'))).toEqual(['new']);
  });

  it('lets old ones go once it is whole', async () => {
    await start('2026-03-01T08:00:00Z');
    // This throws if the folder exists, so it also shows that the first start of a new database
    // made no copy.
    mkdirSync(inDatabaseFolder('backups'));
    for (let day = 10; day < 20; day++) {
      const copy = inDatabaseFolder('backups', `pre-migration-2026-02-${day}.db`);
      copyFileSync(inDatabaseFolder('zezar.db'), copy);
    }
    // With the ten files from February this start makes the eleventh copy, and only eight may
    // stay.
    await start('2026-03-02T08:00:00Z');
    expect(copies()).toHaveLength(8);
    damageFullText(inDatabaseFolder('zezar.db'));
    // Nine instead of eight: the new copy is kept, but as its source is damaged no older one has
    // to make room. Otherwise a few days of damage could push out the last good copies.
    await start('2026-03-03T08:00:00Z');
    expect(copies(), 'a copy of a damaged database replaces none').toHaveLength(9);
  });

  it('holds up no start when it fails', async () => {
    writeDatabase(inDatabaseFolder('zezar.db'), 'old').close();
    writeFileSync(inDatabaseFolder('backups'), 'a file where the folder should be');
    await manager.initialize();
    expect(readLog()).toContain('迁移前备份失败，继续启动: ');
  });

  it('is not made for a database opened by its path, nor is a former one taken over', async () => {
    writeDatabase(path.join(home, '.config', 'Tesmar', 'database', 'tesmar.db'), 'former').close();
    // Two starts are needed, because a new database wouldn't be copied at the first one anyway.
    for (const _start of ['first', 'second']) {
      await manager.initialize(inDatabaseFolder('zezar.db'));
      expect(readNotes(manager.getDatabase())).toEqual([]);
      manager.close();
    }
    expect(copies()).toEqual([]);
  });
});

describe('a copy on request', () => {
  it('holds everything written so far, also while another connection goes on writing', async () => {
    await manager.initialize();
    const insert = 'INSERT INTO notes (content) VALUES (?)';
    const add = manager.getDatabase().prepare(insert);
    // About 9 MB, so that the copy takes long enough for the other connection to write in the
    // meantime.
    manager.transaction(() => {
      for (let note = 0; note < 3000; note++) add.run('x'.repeat(3000));
    })();
    const addElsewhere = manager.openConnection().prepare(insert);
    // SQLite begins a backup anew when another connection changes the source. With steady writing,
    // a copy in small steps might never come to its end.
    const writing = setInterval(() => addElsewhere.run('later'), 0);
    const copy = path.join(home, 'copy.db');
    expect(await manager.backup(copy)).toBe(true);
    clearInterval(writing);
    // What was committed before the call must be there. How many of the later notes are included
    // depends on timing.
    expect(readNotesOf(copy).length).toBeGreaterThanOrEqual(3000);
  });

  it('leaves nothing behind when it fails, and never replaces the database itself', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    await manager.initialize();
    const folder = path.join(home, 'copies');
    // A folder already has the name of the copy, so the copy can't take its place. No partial file
    // may be left beside it.
    mkdirSync(path.join(folder, 'taken.db'), { recursive: true });
    await expect(manager.backup(path.join(folder, 'taken.db'))).rejects.toThrow();
    expect(readdirSync(folder)).toEqual(['taken.db']);
    // The target is the open database itself, which has to be refused before anything is written.
    await expect(manager.backup(manager.getDatabase().name)).rejects.toThrow('自身');
  });
});

function catchError(run: () => void): unknown {
  try {
    run();
  } catch (error) {
    return error;
  }
  // This stands outside the try, so that a run without an error fails the test instead of being
  // returned as the error.
  throw new Error('It did not fail');
}

describe('damage', () => {
  // Damage is recognised by the message in any case of letters, whether it comes as an Error, a
  // plain object or a string. A violated constraint is an ordinary failure and must not set off a
  // repair.
  it.each([
    [new Error('database disk image is malformed'), true],
    [Object.assign(new Error('file is not a database'), { code: 'SQLITE_NOTADB' }), true],
    ['SQLITE_CORRUPT: page 7', true],
    [{ message: 'Database disk image is MALFORMED' }, true],
    [new Error('UNIQUE constraint failed: notes.sync_id'), false],
    [undefined, false],
    [null, false],
  ])('is known by the error: %s', (error, isDamage) => {
    expect(manager.isCorruptionError(error)).toBe(isDamage);
  });

  it('is repaired once for all who meet it', async () => {
    await manager.initialize();
    manager.getDatabase().exec("INSERT INTO notes (content) VALUES ('tea')");
    manager.close();
    damageFullText(inDatabaseFolder('zezar.db'));
    await manager.initialize();
    const db = manager.getDatabase();
    // Changing the content also updates the full-text index, and that is where the damage lies.
    const change = () => db.exec("UPDATE notes SET content = 'green tea'");

    const error = catchError(change);
    expect(manager.isCorruptionError(error)).toBe(true);
    // The first repair is deliberately not awaited. After a turn of the event loop a second caller
    // reports the same error and must get the result of the repair already begun, as the very same
    // object.
    const first = manager.tryRepairOnCorruption(error, 'NoteService.updateNote');
    await new Promise(setImmediate);
    const outcomes = await Promise.all([first, manager.tryRepairOnCorruption(error)]);
    expect(outcomes[0]).toMatchObject({
      success: true,
      repairResult: { results: { beforeCheck: { ok: false }, ftsUsable: true, vacuum: true } },
      postCheck: { ok: true },
    });
    expect(outcomes[1]).toBe(outcomes[0]);
    // The connection taken before the repair is still usable, so callers can simply try again.
    change();
    expect(db.prepare("SELECT rowid FROM notes_fts WHERE notes_fts MATCH 'green'").pluck().all()).toEqual([
      1,
    ]);

    // The shared result doesn't last: a later report starts a repair of its own. Three reports
    // thus leave two entries in the log, the second without a context.
    expect(await manager.tryRepairOnCorruption(error)).not.toBe(outcomes[0]);
    expect(readLog().match(/(?<=开始自动修复。context=)\S+/g)).toEqual(['NoteService.updateNote', 'unknown']);
  });

  it('that cannot be repaired ends with advice, and other errors repair nothing', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    await manager.initialize();
    const db = manager.getDatabase();
    const file = db.name;
    // The first page of a table that the start can do without is chosen, so the database still
    // opens with the damage in it.
    const rootPage = db
      .prepare<[], number>("SELECT rootpage FROM sqlite_master WHERE name = 'plugin_storage'")
      .pluck()
      .get();
    manager.close();
    const content = readFileSync(file);
    // Pages are numbered from 1, so page n ends at n * 4096: page 5 covers the bytes from 16384 up
    // to 20480. The manager is closed by now, or the journal could still hold a good version of
    // the page.
    content.fill(0x55, ((rootPage ?? 0) - 1) * 4096, (rootPage ?? 0) * 4096);
    writeFileSync(file, content);

    await manager.initialize();
    expect(await manager.tryRepairOnCorruption(new Error('UNIQUE constraint failed'))).toEqual({
      success: false,
      skipped: true,
      reason: 'not-corruption-error',
    });
    // The repair ran through and calls itself successful, though VACUUM failed. The check
    // afterwards decides, so the whole outcome is a failure with advice for the user.
    expect(await manager.tryRepairOnCorruption('malformed')).toMatchObject({
      success: false,
      error: manager.getCorruptionGuidanceMessage(),
      repairResult: { success: true, results: { vacuum: false } },
      postCheck: { ok: false },
    });
  });
});

it('is not checked when a quit has closed it while the program started', async () => {
  // No database was opened here, and this must give null instead of the error that other calls
  // throw.
  await expect(manager.checkInBackground()).resolves.toBeNull();
});

it('writes its log where the data folder is at that moment', async () => {
  await manager.initialize();
  const before = readLog();
  // The data folder moves while the database is open. A log path remembered from the start would
  // still lead to the old place.
  vi.stubEnv('HOME', path.join(home, 'moved'));
  vi.stubEnv('APPDATA', path.join(home, 'moved'));
  mkdirSync(getUserDataPath(), { recursive: true });
  manager.close();
  // The pattern spans the whole text, so the new log holds the line about closing and nothing
  // else.
  expect(readLog()).toMatch(/^\[\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{3}Z\] \[DB\] 数据库连接已关闭\n$/);
  // Going back to the first home shows that nothing was added to the old log.
  vi.stubEnv('HOME', home);
  vi.stubEnv('APPDATA', path.join(home, 'AppData'));
  expect(readLog()).toBe(before);
});
