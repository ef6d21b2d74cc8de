/*
 * Runs the note DAO against a real SQLite database, from creating and editing through the trash to
 * deleting for good. Results are read back as stored rows, log entries, tag counts and records of
 * purges. The change log and the tag DAO are handed in, so that a spy on them catches the calls
 * that the note DAO makes. Failures are provoked by triggers or spies, and a snapshot taken before
 * the write is compared with one taken after it.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { NoteRecord } from '../../common/types/notes/note';
import { ChangeLogDAO } from './ChangeLogDAO';
import { NoteDAO } from './NoteDAO';
import type { NewNoteColumns } from './notes/noteColumns';
import { TagDAO } from './TagDAO';
import { useTestDatabase } from './testDatabase';

/**
 * The faked clock in whole seconds: its 700 milliseconds are cut off, not rounded up to 04:30:01.
 */
const NOW = '2026-05-08 04:30:00';
/**
 * Differs from the clock, so that a time that was kept can be told from one that was stamped anew.
 */
const BEFORE = '2026-05-01 08:00:00';

const manager = useTestDatabase();
const changeLog = new ChangeLogDAO(manager, { getDeviceId: () => 'this-device' });
const tags = new TagDAO(manager);
const notes = new NoteDAO(manager, changeLog, tags);

beforeEach(() => {
  // Only Date is faked. Timers stay real, so asynchronous work that waits for one can still
  // finish.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-05-08T04:30:00.700Z') });
});
afterEach(() => {
  vi.useRealTimers();
  // The spied objects are shared by all tests here, so a spy left in place would change the ones
  // that follow.
  vi.restoreAllMocks();
});

/** A note of last week. The change log doesn't know it. */
const seed = (fields: NewNoteColumns = {}) =>
  notes.create({ title: '计划', ...fields, created_at: BEFORE, updated_at: BEFORE }, { skipChangeLog: true });

/**
 * With skipChangeLog the log stays empty and the given old time is kept. The update answers null
 * for a note that ends up in the trash, so the record has to be read afterwards.
 */
const seedTrashed = (fields?: NewNoteColumns): NoteRecord => {
  const { id } = seed(fields);
  notes.update(id, { is_deleted: 1, deleted_at: BEFORE, updated_at: BEFORE }, { skipChangeLog: true });
  return read(id);
};

function read(id: number): NoteRecord {
  return notes.findByIdIncludeDeleted(id) ?? expect.fail('no such note');
}

const readLog = () => changeLog.getUnsyncedChanges().map((entry) => [entry.operation, entry.entity_id]);
const readUsage = () => Object.fromEntries(tags.findAll().map((tag) => [tag.name, tag.usage_count]));

/** Everything a failed write could have left behind. */
const readAll = () => ({
  notes: notes.findAll({ includeDeleted: true }).notes,
  log: readLog(),
  usage: readUsage(),
  purged: notes.getPurgedSyncIds(),
});

describe('create', () => {
  it('gives defaults for what is absent, and keeps what is empty', () => {
    const note = notes.create({ category: '', content: '正文' });
    expect(note).toEqual({
      id: note.id,
      sync_id: expect.stringMatching(/^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/),
      title: '',
      content: '正文',
      tags: '',
      category: '',
      note_type: 'markdown',
      is_pinned: 0,
      is_favorite: 0,
      is_deleted: 0,
      created_at: NOW,
      updated_at: NOW,
      deleted_at: null,
      meta: null,
    });
    expect(read(note.id)).toEqual(note);
    expect(readLog()).toEqual([['create', note.sync_id]]);
  });

  it('counts tags and keeps what it is given', () => {
    const fields = { sync_id: 'n-1', tags: 'a,b', is_pinned: true, created_at: BEFORE, updated_at: BEFORE };
    // Skipping the log doesn't skip the tags: "a,b" is split and each of the two counts once.
    const note = notes.create(fields, { skipChangeLog: true });
    expect(note).toMatchObject({ ...fields, is_pinned: 1, is_favorite: 0 });
    expect(readUsage()).toEqual({ a: 1, b: 1 });
    expect(readLog()).toEqual([]);
  });

  it('leaves nothing behind when it fails', () => {
    seed({ sync_id: 'taken' });
    const before = readAll();
    expect(() => notes.create({ sync_id: 'taken', tags: 'c' })).toThrow('UNIQUE');
    // Parsed from text because the types would refuse a null title. An absent title gets a
    // default, but an explicit null reaches the column and is turned down there.
    expect(() => notes.create(JSON.parse('{ "title": null }'))).toThrow('NOT NULL');
    // The log entry is written after the note, so this failure comes when the row is already in
    // the table and only a rollback can remove it.
    vi.spyOn(changeLog, 'logChange').mockImplementation(() => {
      throw new Error('disk full');
    });
    expect(() => notes.create({ tags: 'c' })).toThrow('disk full');
    expect(readAll()).toEqual(before);
  });
});

/**
 * JSON.stringify throws for an object that contains itself, and gives undefined for a function.
 * Both have to end in the same error.
 */
const circular: Record<string, unknown> = {};
circular.self = circular;

// Objects are stored as JSON, while a text is stored as it stands, even when it can't be parsed.
it.each<[unknown, string | null]>([
  [{ source: 'clip' }, '{"source":"clip"}'],
  ['{ "any": text', '{ "any": text'],
  [null, null],
])('meta %j is stored as %j', (meta, stored) => {
  const note = notes.create({ meta });
  expect(note.meta).toBe(stored);
  // An absent meta leaves the stored one alone, whereas null on the next line clears it.
  expect(notes.update(note.id, { title: 'x' })?.meta).toBe(stored);
  expect(notes.update(note.id, { meta: null })?.meta).toBeNull();
  for (const unreadable of [circular, () => 1]) {
    expect(() => notes.update(note.id, { title: 'y', meta: unreadable })).toThrow('笔记元数据无法序列化');
  }
  // The refused updates also carried the title "y". It must not be saved without its meta.
  expect(read(note.id).title).toBe('x');
});

describe('update', () => {
  it('changes what is given and logs the whole note', () => {
    const note = seed({ tags: 'a', is_pinned: 1, meta: '{}' });
    // A null created_at is passed over, as are the id and sync_id that are slipped in below: the
    // expected record still has the old values of all three.
    const changes = { content: '正文', tags: 'b', is_pinned: false, is_favorite: true, created_at: null };
    const changed = notes.update(note.id, { ...changes, ...JSON.parse('{ "id": 99, "sync_id": "other" }') });
    expect(changed).toEqual({
      ...note,
      content: '正文',
      tags: 'b',
      is_pinned: 0,
      is_favorite: 1,
      updated_at: NOW,
    });
    expect(readLog()).toEqual([['update', changed?.sync_id]]);
    expect(readUsage()).toEqual({ b: 1 });
  });

  it('does nothing when only the time would change', () => {
    const note = seed();
    // The answer is the old record with its old time. A new time alone would move the note in
    // lists sorted by it, though nothing in it changed.
    expect(notes.update(note.id, { updated_at: NOW })).toEqual(note);
    expect(read(note.id)).toEqual(note);
    expect(readLog()).toEqual([]);
  });

  it('reaches a note in the trash only for the sync engine, which also keeps its time', () => {
    const trashed = seedTrashed({ tags: 'a' });
    // Even is_deleted 0 is no way out of the trash for an ordinary edit.
    expect(notes.update(trashed.id, { title: 'edit', is_deleted: 0 })).toBeNull();
    expect(read(trashed.id)).toEqual(trashed);

    const options = { skipChangeLog: true };
    // Null here doesn't mean that nothing was written. The title is saved, but the note still lies
    // in the trash, and only live notes are answered.
    expect(notes.update(trashed.id, { title: 'sync' }, options)).toBeNull();
    expect(read(trashed.id)).toEqual({ ...trashed, title: 'sync' });
    // Coming back to life clears deleted_at without being told to, and the note's tags count
    // again.
    expect(notes.update(trashed.id, { is_deleted: 0 }, options)).toMatchObject({ deleted_at: null });
    expect(readUsage()).toEqual({ a: 1 });
    expect(readLog()).toEqual([]);
  });

  it('stamps the deletion itself', () => {
    const note = seed();
    // The caller's deleted_at loses against the clock, because this isn't a write of the sync
    // engine.
    expect(notes.update(note.id, { is_deleted: true, deleted_at: BEFORE })).toBeNull();
    expect(read(note.id)).toMatchObject({ is_deleted: 1, deleted_at: NOW, updated_at: NOW });
  });

  it('counts tags only when they changed', () => {
    const note = seed({ tags: 'a' });
    const recount = vi.spyOn(tags, 'recalculateTagUsage');
    // Giving the tags isn't enough for a new count, they have to differ from the stored ones.
    // Neither an unchanged is_deleted nor a note that doesn't exist leads to one.
    notes.update(note.id, { content: 'typed', tags: 'a' });
    notes.update(note.id, { is_deleted: 0 });
    notes.update(404, { tags: 'b' });
    expect(recount).not.toHaveBeenCalled();
    notes.update(note.id, { tags: 'b' }, { skipTagSync: true });
    expect(recount).not.toHaveBeenCalled();
    notes.update(note.id, { tags: 'a,b' });
    expect(recount).toHaveBeenCalledTimes(1);
  });
});

it('dates each change after the one before it, though that came from a computer whose clock is ahead', () => {
  // Ten minutes ahead of the clock, which stands at 04:30:00. Stamped with the clock, an edit
  // would look older than the state it replaces, so each change goes one second past the one
  // before: 04:40:01 to 04:40:04.
  const { id } = notes.create({ updated_at: '2026-05-08 04:40:00' });
  const changes = [
    () => notes.update(id, { content: '买菜' }),
    () => notes.togglePin(id),
    () => notes.softDelete(id),
    () => notes.restore(id),
  ];
  const times = changes.map((change) => {
    change();
    return read(id).updated_at;
  });
  expect(times).toEqual([1, 2, 3, 4].map((second) => `2026-05-08 04:40:0${second}`));
});

describe('a failed count of the tags', () => {
  it('costs no write', () => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    // ABORT undoes only the failing statement and leaves the transaction open, so the note and its
    // log entry can still be committed.
    manager
      .getDatabase()
      .exec("CREATE TRIGGER no_tags BEFORE INSERT ON tags BEGIN SELECT RAISE(ABORT, 'no'); END");
    const note = notes.create({ tags: 'a' });
    expect(read(note.id)).toEqual(note);
    expect(readLog()).toHaveLength(1);
    expect(warn).toHaveBeenCalledWith('[NoteDAO] 重算标签使用次数失败:', 'no');
  });

  it('is never taken for a saved note when SQLite gave up the whole transaction', () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    // ROLLBACK ends the whole transaction, and the inserted note goes with it. Were this error
    // only warned about as well, the caller would get a record that isn't in the database.
    const broken =
      "CREATE TRIGGER no_tags BEFORE INSERT ON tags BEGIN SELECT RAISE(ROLLBACK, 'disk full'); END";
    manager.getDatabase().exec(broken);
    expect(() => notes.create({ tags: 'a' })).toThrow('disk full');
    expect(readAll()).toEqual({ notes: [], log: [], usage: {}, purged: new Set() });
  });
});

describe('the trash', () => {
  it('takes notes in and gives them back', () => {
    const note = seed({ tags: 'a' });
    expect(notes.softDelete(note.id)).toBe(true);
    const trashed = { ...note, is_deleted: 1, deleted_at: NOW, updated_at: NOW };
    expect(read(note.id)).toEqual(trashed);
    expect(notes.findById(note.id)).toBeNull();
    expect(notes.findBySyncId(note.sync_id)).toBeNull();
    expect(notes.findBySyncIdIncludeDeleted(note.sync_id)).toEqual(trashed);
    // Notes in the trash don't count towards the usage of their tags.
    expect(readUsage()).toEqual({});
    expect(readLog()).toEqual([['delete', note.sync_id]]);

    // Deleting a note again that is already in the trash succeeds, moves its deletion time to
    // 04:30:05 and adds a second log entry.
    vi.setSystemTime(Date.now() + 5000);
    expect(notes.softDelete(note.id)).toBe(true);
    expect(read(note.id).deleted_at).toBe('2026-05-08 04:30:05');

    expect(notes.restore(note.id)).toBe(true);
    expect(read(note.id)).toEqual({ ...note, updated_at: '2026-05-08 04:30:05' });
    expect(readUsage()).toEqual({ a: 1 });
    expect(readLog().map(([operation]) => operation)).toEqual(['delete', 'delete', 'restore']);
  });

  it('remembers what was deleted for good until the sync has settled it', () => {
    const [gone, other] = [seed({ tags: 'a' }), seedTrashed()];
    // A live note can be deleted for good without passing through the trash. The second call finds
    // no row and answers false.
    expect(notes.hardDelete(gone.id)).toBe(true);
    expect(notes.hardDelete(gone.id)).toBe(false);
    expect(notes.hardDelete(other.id)).toBe(true);
    expect(notes.getPurgedSyncIds()).toEqual(new Set([gone.sync_id, other.sync_id]));
    expect(readUsage()).toEqual({});
    expect(readLog()).toEqual([]);
    notes.clearPurges([gone.sync_id, 'unknown']);
    // An empty or absent list clears nothing. It must not be read as "all", or deletions that the
    // sync hasn't settled would be forgotten.
    notes.clearPurges([]);
    notes.clearPurges();
    expect(notes.getPurgedSyncIds()).toEqual(new Set([other.sync_id]));
  });

  it('answers false for a note that does not exist', () => {
    expect([notes.softDelete(404), notes.restore(404), notes.hardDelete(404)]).toEqual([false, false, false]);
    expect(readAll()).toEqual({ notes: [], log: [], usage: {}, purged: new Set() });
  });

  it.each(['softDelete', 'restore', 'hardDelete'] as const)('%s happens whole or not at all', (operation) => {
    const { id } = operation === 'restore' ? seedTrashed() : seed();
    const before = readAll();
    // The last statement of each: deleting records a purge, the others write to the change log.
    const table = operation === 'hardDelete' ? 'note_purges' : 'changes';
    manager
      .getDatabase()
      .exec(`CREATE TRIGGER failure BEFORE INSERT ON ${table} BEGIN SELECT RAISE(ABORT, 'no'); END`);
    expect(() => notes[operation](id)).toThrow('no');
    expect(readAll()).toEqual(before);
  });

  // A purge record without its deletion would declare a note gone that is still there.
  it('keeps no proof of a deletion that failed', () => {
    const { id } = seed();
    manager
      .getDatabase()
      .exec("CREATE TRIGGER failure AFTER DELETE ON notes BEGIN SELECT RAISE(ABORT, 'no'); END");
    expect(() => notes.hardDelete(id)).toThrow('no');
    expect(notes.getPurgedSyncIds()).toEqual(new Set());
  });
});

describe('batches', () => {
  it('pass over what an edit may not touch, and count the tags once', () => {
    const [first, trashed, last] = [seed({ tags: 'a' }), seedTrashed(), seed()];
    const recount = vi.spyOn(tags, 'recalculateTagUsage');
    const ids = [first.id, trashed.id, 404, last.id];

    notes.batchUpdate(ids, { category: '工作', tags: 'b' });
    expect(read(trashed.id)).toEqual(trashed);
    // The trashed note and the unknown id 404 are skipped without an error and leave no entry.
    expect(readLog()).toEqual([first, last].map((note) => ['update', note.sync_id]));
    expect(readUsage()).toEqual({ b: 2 });
    expect(recount).toHaveBeenCalledTimes(1);
    // The tags are "b" already, so only the category changes: no second count, and no second
    // version beside the one that kept the tag "a".
    notes.batchUpdate(ids, { category: '学习', tags: 'b' });
    expect(recount).toHaveBeenCalledTimes(1);
    // What was replaced can be had back.
    expect(notes.listVersions(first.id).versions).toHaveLength(1);

    notes.batchDelete(ids);
    expect(readUsage()).toEqual({});
    // This also brings back the note that was in the trash from the start. It has no tags, so "b"
    // stays at 2.
    notes.batchRestore(ids);
    expect(readUsage()).toEqual({ b: 2 });
    notes.batchHardDelete(ids);
    // Three of the four ids, since 404 had nothing to delete.
    expect(notes.getPurgedSyncIds().size).toBe(3);
    // One count for each batch that changed the usage: the first update, the deletion, the
    // restoring and the final deletion.
    expect(recount).toHaveBeenCalledTimes(4);
  });

  it.each([
    ['batchUpdate', (ids: number[]) => notes.batchUpdate(ids, { title: 'x', tags: 'b' })],
    ['batchDelete', (ids: number[]) => notes.batchDelete(ids)],
    ['batchHardDelete', (ids: number[]) => notes.batchHardDelete(ids)],
  ])('%s changes all or none', (_name, write) => {
    // The locked note comes last, so the two before it are already written when the trigger fires,
    // and have to be taken back.
    const ids = [seed({ tags: 'a' }), seed(), seed({ title: 'locked' })].map(({ id }) => id);
    const before = readAll();
    for (const event of ['UPDATE', 'DELETE']) {
      manager.getDatabase().exec(
        `CREATE TRIGGER no_${event} BEFORE ${event} ON notes WHEN OLD.title = 'locked'
         BEGIN SELECT RAISE(ABORT, 'no'); END`,
      );
    }
    expect(() => write(ids)).toThrow('no');
    expect(readAll()).toEqual(before);
  });

  it('refuse a text as the list', () => {
    const { id } = seed();
    const before = readAll();
    // A string can be iterated too. As ids are also accepted as text, "12" would delete the notes
    // 1 and 2.
    expect(() => notes.batchHardDelete(String(id) as unknown as number[])).toThrow('数组');
    expect(readAll()).toEqual(before);
  });
});

it('turns the pin over without an entry in the log', () => {
  const note = seed();
  // A pin gets a new updated_at although it isn't logged.
  expect(notes.togglePin(note.id)).toEqual({ ...note, is_pinned: 1, updated_at: NOW });
  expect(notes.togglePin(note.id)?.is_pinned).toBe(0);
  const trashed = seedTrashed();
  expect(notes.togglePin(trashed.id)).toBeNull();
  expect(read(trashed.id)).toEqual(trashed);
  expect(readLog()).toEqual([]);
});

it('finds a note by the text of its number, in a connection opened anew too', async () => {
  const note = seed();
  const file = manager.getDatabasePath();
  manager.close();
  // The DAO asks the manager for the connection at each call. One that held on to the first
  // connection, or to statements prepared on it, would fail after the reopening below.
  expect(() => notes.findById(note.id)).toThrow('数据库未初始化');
  await manager.initialize(file);
  expect(notes.findById(String(note.id))).toEqual(note);
});
