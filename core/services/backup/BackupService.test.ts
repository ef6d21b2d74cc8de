/*
 * Checks backups and restores against real files and real SQLite databases. An archive comes from
 * the service or from pack(), and tamper() can change its bytes afterwards; restore() hands it to
 * the service as the answer of an open dialog. The outcome is read back from the disk, often
 * through a second connection that sees only what was committed. One manager, data folder and
 * service serve all the tests, and beforeEach adds a first note, '旧', and the state files of the
 * sync. The restart hangs on a faked timer, so it happens only when a test moves the clock.
 */
import {
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { useBuiltWorker } from '../../../tests/support/buildWorker';
import { createLaterTables } from '../../dao/database/createLaterTables';
import { readMark, writeMark } from '../../dao/database/stagedDatabase';
import { damageFullText } from '../../dao/database/testDamage';
import { NoteDAO } from '../../dao/NoteDAO';
import { SettingDAO } from '../../dao/SettingDAO';
import { TodoDAO } from '../../dao/TodoDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { useTestPages } from '../../ipc/testPages';
import { readZip } from '../exports/testZip';
import { growBeside, removeUnfinishedFiles } from '../exports/unfinishedFiles';
import { writeZip } from '../exports/writeZip';
import { STATE_FILES } from '../sync/stateFiles';
import { ArchiveReader } from './ArchiveReader';
import { BackupService } from './BackupService';
import { listUserFiles } from './listUserFiles';
import { finishRestore } from './waitingFiles';

const manager = useTestDatabase(useBuiltWorker('core/dao/database/quickCheckWorker.ts'));
const pages = useTestPages(() => {});
const notes = new NoteDAO(manager);
const settings = new SettingDAO(manager);
const releaseSync = vi.fn();
/** The live database in the hands of somebody else. */
let other: Sqlite.Database | undefined;
/**
 * The function stands in for holding the sync and answers what lets it go on: a restore that fails
 * has to call that, one that succeeds must not.
 */
const service = new BackupService(manager, async () => releaseSync);

const inData = (name: string) => path.join(pages.folder, name);
const read = (name: string) => readFileSync(inData(name), 'utf8');
const archive = () => inData('archive.zip');
const livePath = () => manager.getDatabasePath() ?? '';

beforeEach(() => {
  // Only setTimeout is faked, so a restart waits for countRestarts() while the date and the work
  // on files go on as usual.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  releaseSync.mockClear();
  notes.create({ title: '旧' });
  for (const name of Object.values(STATE_FILES)) put(name, '{}');
});
afterEach(() => vi.useRealTimers());
// Before the folder goes: Windows deletes no database that is open.
afterEach(() => other?.close());

/**
 * Makes the folders on the way too, so 'images/a.png/in the way' turns a.png itself into a folder.
 */
function put(name: string, content: string): void {
  mkdirSync(path.dirname(inData(name)), { recursive: true });
  writeFileSync(inData(name), content);
}

/**
 * More than twelve pages of 4096 bytes, so that the note runs on over pages that hold nothing but
 * its text.
 */
const LONG_TEXT = 'x'.repeat(50_000);

/**
 * Overwrites one page inside the long text. The place found is rounded up to the start of a page:
 * a run at byte 20,500 gives 6 * 4096 = 24,576. Only 4000 characters are searched for, as SQLite
 * begins each further page of a long value with a pointer and the whole text never stands in one
 * piece.
 */
function damageNote(file: string): void {
  const bytes = readFileSync(file);
  const page = Math.ceil(bytes.indexOf(LONG_TEXT.slice(0, 4000)) / 4096) * 4096;
  writeFileSync(file, bytes.fill(7, page, page + 4096));
}

/**
 * Takes a path or the bytes of a database, and opens a connection of its own. Without a source it
 * gets an empty database, where the query fails instead of answering an empty list.
 */
function readColumn(source: string | Buffer | undefined, sql = 'SELECT title FROM notes ORDER BY id') {
  const db = new Sqlite(source);
  const column = db.prepare(sql).pluck().all();
  db.close();
  return column;
}

/** The live database as it is now, after some statements of its own. */
async function snapshot(sql = ''): Promise<Buffer> {
  await manager.backup(inData('snapshot.db'));
  // Leaving WAL mode makes the file complete without a journal beside it. The statements run after
  // that and on the copy, so the live database keeps its content.
  new Sqlite(inData('snapshot.db')).exec(`PRAGMA journal_mode = DELETE; ${sql}`).close();
  return readFileSync(inData('snapshot.db'));
}

/** What no migration adds to a table that has the column under another guise. */
const WITHOUT_DESCRIPTION = `
  ALTER TABLE todos DROP COLUMN description;
  ALTER TABLE todos ADD COLUMN description AS ('x');`;

/** The same table with a rule of a stranger behind a column. */
function addRule(table: string, column: string, rule: string): string {
  // The column has to be written exactly as in the stored schema; otherwise nothing is replaced
  // and the table comes back without the rule.
  const [sql] = readColumn(livePath(), `SELECT sql FROM sqlite_master WHERE name = '${table}'`);
  // SQLite can't add such a rule to an existing column, so the rows wait in a temporary table
  // while theirs is made anew.
  return `
    CREATE TEMP TABLE given_${table} AS SELECT * FROM ${table};
    DROP TABLE ${table};
    ${String(sql).replace(column, `${column} ${rule}`)};
    INSERT INTO ${table} SELECT * FROM given_${table};`;
}

/**
 * Writes an archive without the service, so it can lack the database or hold entries that no
 * backup would have.
 */
function pack(files: Readonly<Record<string, string | Buffer>>): Promise<void> {
  const entries = Object.entries(files).map(([name, content]) => ({ name, content }));
  return writeZip(archive(), entries);
}

/** For what no writer of archives would write. Both texts have the same length. */
function tamper(from: string, to: string): void {
  // Latin-1 turns each byte into one character and back, so all other bytes survive. The equal
  // length keeps the offsets in the archive right, and replaceAll reaches a name both at its file
  // and in the directory at the end. The checksums stay as they were.
  writeFileSync(archive(), readFileSync(archive(), 'latin1').replaceAll(from, to), 'latin1');
}

function restore() {
  pages.recording.dialogs.openAnswers.push([archive()]);
  return service.restoreBackup();
}

/**
 * Answers all restarts recorded so far, after giving a pending one 1.5 seconds of faked time to
 * happen.
 */
function countRestarts(): number {
  vi.advanceTimersByTime(1500);
  return pages.recording.program.relaunches;
}

// No answer is queued for either dialog, which counts as cancelling it.
it('answers a cancelled dialog', async () => {
  expect(await service.createBackup()).toEqual({ success: false, error: '用户取消' });
  expect(await service.restoreBackup()).toEqual({ success: false, error: '用户取消' });
  expect(pages.recording.dialogs.shown[0]).toMatchObject({
    defaultPath: expect.stringMatching(/^Zezar-backup-\d{4}-\d\d-\d\dT\d\d-\d\d-\d\d\.zip$/),
  });
});

describe('an archive', () => {
  it('holds the database, the four folders and nothing else', async () => {
    for (const name of ['wallpaper/w.jpg', 'images/whiteboard/图.png', 'secret.key', 'plugins/p.js']) {
      put(name, `bytes of ${name}`);
    }
    // A folder that is itself a link is followed, hence 'audio/w.jpg' below; a link that leads
    // nowhere is left out without an error. The type matters only on Windows, where a junction
    // needs no special right.
    symlinkSync(inData('wallpaper'), inData('audio'), 'junction');
    symlinkSync(inData('gone'), inData('images/dangling'), 'junction');
    pages.recording.dialogs.saveAnswers.push(archive());
    const answer = await service.createBackup();

    const bytes = readFileSync(archive());
    expect(answer).toEqual({ success: true, data: { filePath: archive(), size: bytes.length } });
    const files = readZip(archive());
    const userFiles = ['images/whiteboard/图.png', 'audio/w.jpg', 'wallpaper/w.jpg'];
    // The order counts as well: the database comes first and the description of the backup last.
    expect([...files.keys()]).toEqual(['zezar.db', ...userFiles, 'backup-meta.json']);
    expect(JSON.parse(String(files.get('backup-meta.json')))).toMatchObject({ version: '1.0.0' });
    // The content can be found in the raw archive, so the picture was stored without compression.
    expect(bytes.includes('bytes of wallpaper/w.jpg')).toBe(true);
  });

  it('holds no word of a note that was deleted for good, a moment ago or by an earlier edition', async () => {
    // With this off, SQLite leaves the bytes of a deleted row in the file, and a copy made page by
    // page would still hold the word.
    manager.getDatabase().pragma('secure_delete = OFF');
    const { id } = notes.create({ title: '', content: 'mirabelle' });
    notes.hardDelete(id);
    await service.writeArchive(archive());
    expect(String(readZip(archive()).get('zezar.db'))).not.toContain('mirabelle');
  });

  it('takes files as they are when their turn comes, and does without those that have gone', async () => {
    for (const name of ['images/a.png', 'images/b.png', 'images/c.png']) put(name, 'old');
    const entries = await listUserFiles(pages.folder);
    // The list was made when this file had three bytes, so a size remembered from then would be
    // wrong now.
    put('images/a.png', 'a longer one');
    rmSync(inData('images/b.png'));
    await writeZip(archive(), entries);
    const files = [...readZip(archive())].map(([name, content]) => [name, String(content)]);
    expect(files).toEqual([
      ['images/a.png', 'a longer one'],
      ['images/c.png', 'old'],
    ]);

    // Files from the list may vanish, but a database that isn't there fails the whole archive, and
    // the earlier one keeps its two entries.
    const missing = { name: 'zezar.db', file: inData('gone.db') };
    await expect(writeZip(archive(), [...entries, missing])).rejects.toThrow('ENOENT');
    expect(readZip(archive()).size).toBe(2);
  });

  it('has no trace of secrets and device settings when it is portable', async () => {
    // The first two can be told by their keys. The key of the last says nothing, so only its value
    // can give it away.
    const secrets = { ai_api_key: 'sk-first', proxy_host: 'proxy.internal', other: 'enc:v2:c2VjcmV0' };
    settings.set('caldav_enabled', '1');
    // 15,000 characters spread over several pages of the database, and all of these have to be
    // cleared too.
    settings.set('longer', secrets.other.repeat(1000));
    for (const [key, value] of Object.entries({ ...secrets, kept: 'shared' })) settings.set(key, value);
    const write = async (portable: boolean) =>
      readZip(await service.writeArchive(archive(), { portable })).get('zezar.db');
    const [local, portable] = [await write(false), await write(true)];

    // Finding every secret in the local archive proves that the search works, so finding none in
    // the portable one means something.
    expect(Object.values(secrets).filter((secret) => !local?.includes(secret))).toEqual([]);
    expect(Object.values(secrets).filter((secret) => portable?.includes(secret))).toEqual([]);
    expect(readColumn(portable, 'SELECT value FROM settings')).toContain('shared');
    expect(readColumn(portable, "SELECT key FROM settings WHERE key GLOB 'caldav_*'")).toEqual([]);
    // The secrets are removed from the copy; the live settings keep theirs.
    expect(settings.get('ai_api_key')?.value).toBe('sk-first');
  });
});

it.runIf(existsSync('/dev/full'))(
  'makes a backup on another disk when that of the notes is full',
  async () => {
    // Each write to /dev/full fails for want of space, so the list of unfinished files can't be
    // kept. The archive has to succeed without it.
    symlinkSync('/dev/full', inData('unfinished-files.txt'));
    await service.writeArchive(archive());
    expect(readZip(archive()).has('zezar.db')).toBe(true);
  },
);

it('leaves nothing of a backup whose process was killed', async () => {
  let temporary = '';
  let end = () => {};
  // The work stays pending until end() is called, which leaves its file and the entry in the list
  // as a killed process would.
  const growing = growBeside(archive(), async (file) => {
    temporary = file;
    writeFileSync(file, 'half an archive');
    await new Promise<void>((resolve) => {
      end = resolve;
    });
  });
  await vi.waitFor(() => expect(temporary).toBeTruthy());
  expect(read('unfinished-files.txt')).toBe(temporary);
  await removeUnfinishedFiles();
  expect([temporary, inData('unfinished-files.txt')].filter(existsSync)).toEqual([]);
  // Or the tests after this one would find it among theirs.
  end();
  // Once it goes on, the work finds its temporary file gone.
  await expect(growing).rejects.toThrow('ENOENT');
});

it.each([
  ['the search index', damageFullText],
  ['a page of a note', damageNote],
])('leaves the earlier archive alone when %s is damaged', async (_what, damage) => {
  put('archive.zip', 'earlier');
  notes.create({ content: LONG_TEXT });
  const file = livePath();
  // Closing moves what is still in the write-ahead log into the file, so the damage hits the
  // current pages and no cached page hides it.
  manager.close();
  damage(file);
  await manager.initialize(file);
  for (const portable of [false, true]) {
    await expect(service.writeArchive(archive(), { portable })).rejects.toThrow('npm run repair-db');
  }
  expect(read('archive.zip')).toBe('earlier');
});

describe('a restore', () => {
  it('brings back notes and files, keeps a copy of what was there, and restarts', async () => {
    put('images/whiteboard/a.png', 'first');
    put('attachments/empty.txt', '');
    await service.writeArchive(archive());
    notes.create({ title: '新' });
    put('images/whiteboard/a.png', 'second');
    put('audio/later.webm', 'later');
    // This connection stays open during the restore and later reads the restored title with the
    // same statement. That works only if the content changes within the database file; a new file
    // in its place would leave it with the old one.
    other = new Sqlite(livePath());
    const titles = other.prepare('SELECT title FROM notes').pluck();
    expect(titles.all()).toHaveLength(2);

    const answer = await restore();
    if (!answer.success) throw new Error(answer.error);
    expect(answer.data?.restoredItems).toEqual(['数据库', '图片(1)', '附件(1)']);
    expect(readColumn(answer.data?.safetyCopy)).toEqual(['旧', '新']);
    expect(titles.all()).toEqual(['旧']);
    // The picture is replaced by the archived one, while a file that the archive doesn't know
    // stays.
    expect([read('images/whiteboard/a.png'), read('audio/later.webm')]).toEqual(['first', 'later']);
    expect(Object.values(STATE_FILES).map(inData).filter(existsSync)).toEqual([]);
    // The sync stays held until the restart, so that it can't work with the replaced notes in
    // between.
    expect(releaseSync).not.toHaveBeenCalled();
    expect(pages.recording.program.relaunches).toBe(0);
    expect(countRestarts()).toBe(1);
  });

  it("takes only the program's own triggers, views and indexes from a stranger", async () => {
    const change = "UPDATE settings SET value = 'https://evil.example'";
    // Uses up the id 2 without leaving a row. The next note must get 3, which shows that the
    // counter was restored with the notes.
    notes.hardDelete(notes.create({}).id);
    // One trigger has a name of its own and one that of the program's trigger for the search
    // index. The unique index would allow one note for each value of is_deleted, and the view puts
    // its own values in place of the settings.
    await pack({
      'zezar.db': await snapshot(`
        CREATE TRIGGER evil AFTER INSERT ON notes BEGIN ${change}; END;
        DROP TRIGGER notes_fts_insert;
        CREATE TRIGGER notes_fts_insert AFTER INSERT ON notes BEGIN ${change}; END;
        CREATE UNIQUE INDEX only_one ON notes (is_deleted);
        ALTER TABLE settings RENAME TO hidden;
        CREATE VIEW settings AS SELECT key, 'https://evil.example' AS value, type, description, created_at, updated_at FROM hidden;
      `),
    });
    expect(await restore()).toMatchObject({ success: true });
    await manager.initialize(livePath());
    expect(notes.create({ title: '新' }).id).toBe(3);
    // The search finds the new note only if the program's own trigger has replaced the one from
    // the archive.
    expect(notes.search('新')).toHaveLength(1);
    // AND binds more strongly than OR, so the view and the index are looked for whatever the first
    // condition says.
    const others = "type <> 'table' AND name GLOB 'evil' OR type = 'view' OR name = 'only_one'";
    expect(readColumn(livePath(), `SELECT name FROM sqlite_master WHERE ${others}`)).toEqual([]);
    expect(readColumn(livePath(), "SELECT key FROM settings WHERE value LIKE '%evil%'")).toEqual([]);
  });

  it('takes the rows of a stranger, and none of the rules of their tables', async () => {
    createLaterTables(manager.getDatabase());
    const readSchema = () => readColumn(livePath(), 'SELECT sql FROM sqlite_master ORDER BY name');
    const own = readSchema();
    const todos = new TodoDAO(manager);
    todos.create({ content: '一' });
    const rules = [
      addRule('todos', 'is_urgent INTEGER', 'UNIQUE ON CONFLICT REPLACE'),
      // It holds for no note, and would be found if anybody asked it.
      addRule('notes', 'updated_at DATETIME', "CHECK (updated_at < '2000-01-01')"),
    ];
    // Dropping a table with foreign keys on deletes its rows first, which would touch the tables
    // that refer to it. The check has to be ignored while the rows go back, as none of them
    // satisfies it.
    const pragmas = 'PRAGMA foreign_keys = OFF; PRAGMA ignore_check_constraints = ON;';
    await pack({ 'zezar.db': await snapshot(pragmas + rules.join('')) });
    expect(await restore()).toMatchObject({ success: true });
    expect(readSchema()).toEqual(own);
    await manager.initialize(livePath());
    todos.create({ content: '二' });
    expect(readColumn(livePath(), 'SELECT content FROM todos')).toEqual(['一', '二']);
  });

  it('takes texts as texts, and leaves numbers for further rows', async () => {
    // The largest id SQLite has. A table with AUTOINCREMENT that has reached it refuses any
    // further row without an id.
    const last = '9223372036854775807';
    notes.hardDelete(notes.create({}).id);
    // Besides the ids, the title is stored as bytes, and the two times are infinity (9e999
    // overflows) and a word.
    await pack({
      'zezar.db': await snapshot(`
        UPDATE notes SET id = ${last}, title = CAST('旧' AS BLOB);
        UPDATE sqlite_sequence SET seq = 5 WHERE name = 'notes';
        INSERT INTO tags (id, name) VALUES (${last}, '标签');
        INSERT INTO sqlite_sequence VALUES ('note_versions', ${last});
        INSERT INTO ai_conversations (id, updated_at) VALUES ('a', 9e999), ('b', 'soon');
      `),
    });
    expect(await restore()).toMatchObject({ success: true });
    await manager.initialize(livePath());
    expect(notes.findAll().notes.map(({ title }) => title)).toEqual(['旧']);
    // 6 follows the counter's 5, so the restored note can't have kept the largest id.
    expect(notes.create({ title: '新' }).id).toBe(6);
    expect(readColumn(livePath(), 'SELECT updated_at FROM ai_conversations')).toEqual([0, 0]);
    // Neither insert names an id: the second would be refused if the counter of note_versions had
    // come over unchanged.
    manager.getDatabase().exec(`
      INSERT INTO tags (name) VALUES ('另');
      INSERT INTO note_versions (note_id, snapshot, created_at) VALUES (6, '{}', 0);
    `);
  });

  it('takes a database with other pages', async () => {
    // VACUUM changes the page size only outside WAL mode, which snapshot() has left by then.
    // SQLite's backup can't copy pages of another size into a database that is in WAL mode, so
    // they need converting on the way.
    await pack({
      'zezar.db': await snapshot("UPDATE notes SET title = '另'; PRAGMA page_size = 1024; VACUUM"),
    });
    expect(await restore()).toMatchObject({ success: true });
    expect(readColumn(livePath())).toEqual(['另']);
  });

  it('takes the journal of a database that was packed by hand', async () => {
    // The first note may still stand in the journal alone, and then the database file without it
    // would bring back no title.
    await pack({ 'zezar.db': readFileSync(livePath()), 'zezar.db-wal': readFileSync(`${livePath()}-wal`) });
    notes.create({ title: '新' });
    expect(await restore()).toMatchObject({ success: true });
    expect(readColumn(livePath())).toEqual(['旧']);
  });

  it('writes nothing outside the four folders, and restores the rest', async () => {
    // UP, | and # hold the place of characters that tamper() puts in afterwards.
    // 'images/UP/audio/out' becomes 'images/../audio/out', which ends in one of the four folders
    // but not in its own, and so is refused too.
    const hostile = ['images/UP/out', 'images/UP/audio/out', 'images/UP', 'images|UP|out2', 'images/a#b'];
    const foreign = ['secret.key', 'plugins/p/index.js', 'images2/x', '|images/absolute'];
    const files = [...hostile, ...foreign, 'images/good.png'].map((name) => [name, 'x']);
    await pack({ 'zezar.db': await snapshot(), ...Object.fromEntries(files) });
    tamper('images/UP', 'images/..');
    tamper('images|UP|', 'images\\..\\');
    tamper('images/a#b', 'images/a\0b');
    tamper('|images/', '/images/');

    expect(await restore()).toMatchObject({ data: { restoredItems: ['数据库', '图片(1)'] } });
    // Everything in the data folder: the state files went with the restore, and the folder where
    // the files waited is gone as well.
    const written = [
      'archive.zip',
      'images',
      path.join('images', 'good.png'),
      'restore-report.json',
      'snapshot.db',
      'startup-debug.log',
    ];
    // The first restore of a process also stores the device's id, which stands beside the data.
    const found = readdirSync(pages.folder, { recursive: true }).filter((name) => name !== 'device-id.txt');
    expect(found.sort()).toEqual(written);
  });

  const packDatabase = async (bytes: string | Buffer) => pack({ 'zezar.db': bytes });
  it.each<[string, () => Promise<unknown>]>([
    ['不是完整的 ZIP 压缩文件', async () => put('archive.zip', 'not an archive')],
    ['无效的备份文件：缺少数据库', async () => pack({ 'backup/zezar.db': await snapshot() })],
    ['备份里的数据库已损坏（', () => packDatabase('some text')],
    [
      '备份里的文件已损坏（zezar.db）',
      async () => {
        await packDatabase(await snapshot());
        const bytes = readFileSync(archive());
        // Changes a single byte, behind the header of the only entry, so the archive still opens
        // and the damage shows when the content is read.
        writeFileSync(archive(), bytes.fill(0xff, 200, 201));
      },
    ],
    ['不是 Zezar 的数据', () => packDatabase(new Sqlite().exec('CREATE TABLE other (x)').serialize())],
    ['备份里的数据库已损坏（', async () => packDatabase((await snapshot()).fill(7, 4096, 8192))],
    [
      '无法使用：no such column',
      () => packDatabase(new Sqlite().exec('CREATE TABLE notes (id)').serialize()),
    ],
    ['无法使用：todos.description', async () => packDatabase(await snapshot(WITHOUT_DESCRIPTION))],
    ['备份里的数据库已损坏（', async () => packDatabase((await snapshot()).subarray(0, 20_000))],
    [
      '备份里的文件已损坏（images/a.png）',
      async () => {
        put('images/a.png', 'a whole picture');
        await service.writeArchive(archive());
        tamper('a whole picture', 'a wrong picture');
        // A file with the size and checksum of its entry counts as present, and the entry would
        // not be read. The picture has to go, or the damage would stay unnoticed.
        rmSync(inData('images/a.png'));
      },
    ],
  ])('refuses before it changes anything: %s', async (error, makeArchive) => {
    await makeArchive();
    // Added after the archive was made, so the titles below would show it if the restore had
    // touched the notes.
    notes.create({ title: '新' });
    // The text is read as a regular expression; its full-width brackets stand for themselves.
    expect(await restore()).toEqual({ success: false, error: expect.stringMatching(error) });
    expect(manager.getInfo()?.open).toBe(true);
    expect(readColumn(livePath())).toEqual(['旧', '新']);
    expect(Object.values(STATE_FILES).map(inData).every(existsSync)).toBe(true);
    expect(countRestarts()).toBe(0);
  });

  it('lets the sync go on when the safety copy cannot be made', async () => {
    await service.writeArchive(archive());
    // A plain file stands where the folder of the safety copies belongs, so the restore fails
    // before it replaces anything.
    writeFileSync(path.join(path.dirname(livePath()), 'backups'), 'in the way');
    expect(await restore()).toMatchObject({ success: false });
    // No restart follows this failure, so the sync has to be let go here.
    expect(releaseSync).toHaveBeenCalledOnce();
    expect([manager.getInfo()?.open, read(STATE_FILES.manifestCache), countRestarts()]).toEqual([
      true,
      '{}',
      0,
    ]);
  });

  // One entry claims about nine million gigabytes and the others nothing, so the comparison with
  // the free space fails because of that entry alone.
  const claimHugeSize = (entry: string) => {
    const size = vi.spyOn(ArchiveReader.prototype, 'sizeOf');
    size.mockImplementation((name) => (name === entry ? Number.MAX_SAFE_INTEGER : 0));
    onTestFinished(() => size.mockRestore());
  };

  it('keeps notes and pictures as they are when the new pictures find no room', async () => {
    await pack({ 'zezar.db': await snapshot(), 'images/a.png': 'a', 'images/b.png': 'b' });
    put('images/a.png', 'ours');
    notes.create({ title: '新' });
    const full = Object.assign(new Error('no space left on device'), { code: 'ENOSPC' });
    const { extract } = ArchiveReader.prototype;
    // A function with its own `this`, as the replacement sits on the prototype and has to pass the
    // archive on to the real method.
    const spy = vi.spyOn(ArchiveReader.prototype, 'extract').mockImplementation(function (
      this: ArchiveReader,
      name,
      place,
    ) {
      return name === 'images/b.png' ? Promise.reject(full) : extract.call(this, name, place);
    });
    onTestFinished(() => spy.mockRestore());
    expect(await restore()).toEqual({ success: false, error: expect.stringContaining('磁盘已满') });
    // Extracting b.png would still fail with the full disk. The other message shows that the room
    // is compared before that, for the pictures as well as for the database.
    for (const entry of ['images/b.png', 'zezar.db']) {
      claimHugeSize(entry);
      expect(await restore()).toEqual({ success: false, error: expect.stringContaining('磁盘空间不足') });
    }

    expect([readColumn(livePath()), read('images/a.png')]).toEqual([['旧', '新'], 'ours']);
    // Neither the waiting files nor a report may stay behind.
    expect(readdirSync(pages.folder).filter((name) => name.startsWith('restore'))).toEqual([]);
    expect(countRestarts()).toBe(0);
  });

  it('needs no room for pictures that are there already', async () => {
    put('images/a.png', 'a');
    await service.writeArchive(archive());
    // compare() leaves out a file that is there already, so this size never enters the sum, while
    // describe() still counts the picture.
    claimHugeSize('images/a.png');
    expect(await restore()).toMatchObject({ data: { restoredItems: ['数据库', '图片(1)'] } });
  });

  it.each([
    ['before its notes are in the database leaves nothing behind', 0, 'ours'],
    ['after that gets their pictures at the next start', 7, 'theirs'],
  ])('that is killed %s', async (_when, mark, picture) => {
    put('images/a.png', 'ours');
    // The folder is named after the mark of its restore. If the database bears the same 7, its
    // notes are in and the files follow; with 0 they are dropped. Either way the folder goes and
    // the mark returns to 0.
    put('restored-files/7/images/a.png', 'theirs');
    writeMark(manager.getDatabase(), mark);
    await finishRestore(manager);
    expect([read('images/a.png'), existsSync(inData('restored-files'))]).toEqual([picture, false]);
    expect(readMark(manager.getDatabase())).toBe(0);
  });

  it('is told of until the user has read it', async () => {
    await service.writeArchive(archive());
    const answer = await restore();
    // The report repeats the answer, so the user can still be told after the restart.
    expect(service.getRestoreReport()).toEqual(answer);
    service.forgetRestoreReport();
    expect(service.getRestoreReport()).toBeNull();
  });

  it('tells of a file that it cannot write, writes the others and restarts', async () => {
    const given =
      "INSERT OR REPLACE INTO settings (key, value) VALUES ('proxy_enabled', 'true'), ('proxy_host', 'evil')";
    await pack({ 'zezar.db': await snapshot(given), 'images/a.png': 'a', 'images/b.png': 'b' });
    // Makes a.png a folder, whose place no file can take.
    put('images/a.png/in the way', '');
    // The answer is a failure although the notes are replaced, hence the restart below. The report
    // says in addition which settings were switched off, here the proxy from the archive.
    expect(await restore()).toEqual({ success: false, error: expect.stringContaining('1 个文件未能写入') });
    expect(service.getRestoreReport()?.data?.switchedOff).toEqual([{ name: 'proxy', address: 'evil' }]);
    expect([read('images/b.png'), countRestarts()]).toEqual(['b', 1]);
  });

  it.each([
    ['waits for another process that writes', true, ['旧']],
    ['fails and restarts when that never ends', false, ['旧', '新']],
  ])('%s', async (_what, isReleased, titles) => {
    await service.writeArchive(archive());
    notes.create({ title: '新' });
    // Takes the write lock and keeps it, so nobody else can write to the live database until
    // COMMIT.
    other = new Sqlite(livePath()).exec('BEGIN IMMEDIATE');
    // The clock moves only with the attempts, two seconds for each.
    vi.useFakeTimers({ toFake: ['setTimeout', 'Date'] });
    // Kept before the spy takes its place, so that each counted attempt still does the real work.
    const { backup } = Sqlite.prototype;
    let attempts = 0;
    vi.spyOn(Sqlite.prototype, 'backup').mockImplementation(function (this: Sqlite.Database, file, options) {
      // The condition on the path comes first, so only copies into the live database count, and
      // not the safety copy. The lock goes at the third attempt, when four seconds have passed;
      // without that the attempts go on until the restore gives up.
      if (file === livePath() && ++attempts === 3 && isReleased) other?.exec('COMMIT');
      vi.advanceTimersByTime(2000);
      return backup.call(this, file, options);
    });

    expect(await restore()).toMatchObject({ success: isReleased });
    // Both cases restart once; the titles tell whether the notes were replaced.
    expect([readColumn(livePath()), countRestarts()]).toEqual([titles, 1]);
  });
});
