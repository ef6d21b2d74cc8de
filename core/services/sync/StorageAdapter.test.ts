import { describe, expect, it } from 'vitest';
import { NoteDAO } from '../../dao/NoteDAO';
import { SettingDAO } from '../../dao/SettingDAO';
import { TodoDAO } from '../../dao/TodoDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { isSyncableSetting, StorageAdapter } from './StorageAdapter';
import { parseTimestamp, toSQLiteDateTime } from './storage/times';

const manager = useTestDatabase();
const STORED = '2024-05-01 08:00:00';
const TIME = Date.UTC(2024, 4, 1, 8);

it('sees every write to a note, whoever makes it, and hands out copies', () => {
  const { id } = new NoteDAO(manager).create({ sync_id: 'n', content: 'first' });
  const storage = new StorageAdapter(manager);
  Object.assign(storage.getAllNotes().get('n') ?? {}, { content: 'spoiled' });
  expect(storage.getAllNotes().get('n')?.content).toBe('first');
  for (const content of ['second', 'third']) {
    // Plain SQL goes past `NoteDAO`, so the cache can learn of the change from the database alone.
    // The second round shows that it does so more than once.
    manager.getDatabase().prepare('UPDATE OR IGNORE notes SET content = ?').run(content);
    expect(storage.getAllNotes().get('n')?.content).toBe(content);
  }
  // The lookup goes by sync id, here `n`; the local row id must find nothing.
  expect(storage.getNoteById(String(id))).toBeNull();
  new NoteDAO(manager).hardDelete(id);
  expect(storage.getAllNotes().size).toBe(0);
});

describe('a todo from another device', () => {
  const daily = { repeat_type: 'daily', completions: '["2024-05-01"]' } as const;
  const theirDays = { ...daily, completions: '["2024-04-30"]' };
  const united = '["2024-04-30","2024-05-01"]';

  it.each([
    [{}, 0, {}, { content: 'theirs' }],
    [{}, -1000, {}, { content: 'ours' }],
    [{}, -1000, { is_deleted: 1 }, { is_deleted: 0 }],
    [
      {},
      0,
      { is_deleted: 1, deleted_at: TIME - 5000 },
      { is_deleted: 1, updated_at: TIME, deleted_at: TIME - 5000 },
    ],
    [{ is_deleted: 1 }, 0, {}, { is_deleted: 1 }],
    [{ is_deleted: 1 }, 1000, {}, { is_deleted: 0, content: 'theirs', updated_at: TIME + 1000 }],
    [daily, 1000, theirDays, { content: 'theirs', completions: united }],
    [daily, -1000, theirDays, { content: 'ours', completions: united, updated_at: TIME }],
    [
      {},
      0,
      { done: 'true', is_urgent: 2, repeat_interval: 'x' },
      { done: false, is_urgent: 1, repeat_interval: 1 },
    ],
  ] as const)('meets %j, is %i ms later with %j, and leaves %j', (ours, lead, theirs, outcome) => {
    new TodoDAO(manager).create(
      { sync_id: 't', content: 'ours', updated_at: STORED, ...ours },
      { skipChangeLog: true },
    );
    const storage = new StorageAdapter(manager);
    storage.applyTodos([
      { id: 't', content: 'theirs', updated_at: TIME + lead, ...theirs },
      { id: 'x', is_deleted: 1 },
    ]);
    expect([...storage.getAllTodos().values()]).toMatchObject([outcome]);
    expect(manager.getDatabase().prepare('SELECT * FROM changes').all()).toEqual([]);
  });
});

describe('settings', () => {
  // The key is trimmed before it is judged. A yes for `caldav_sync_mappings` is not the last word:
  // the next test shows that reading and merging leave it out all the same.
  it.each([
    [' mcpEnabled ', '', false],
    ['other_api_key', '', false],
    ['theme', 'enc:v2:abc', false],
    ['theme', 'enc:abc', true],
    ['caldav_sync_mappings', '', true],
    ['', '', true],
  ])('"%s" with "%s" may leave the device: %s', (key, value, isSyncable) => {
    expect(isSyncableSetting(key, value)).toBe(isSyncable);
  });

  it("are merged one by one, and the device's own are neither read nor written", () => {
    const settings = new SettingDAO(manager);
    const storage = new StorageAdapter(manager);
    settings.set('caldav_sync_mappings', 'ours');
    storage.mergeSettingsByKey({ tie: 'ours', old: 'ours' }, { tie: TIME, old: TIME });
    const values = {
      tie: 'theirs',
      old: true,
      list: [1],
      caldav_sync_mappings: 'theirs',
      caldav_enabled: '1',
      proxy_host: 'theirs',
    };
    // 9e12 lies far in the future, so those three can't be refused for their age. `list` gets in
    // with 1000 because nothing is stored under it, and `tie` stays ours at equal times. That
    // makes two updated and four skipped.
    const times = {
      tie: TIME,
      old: TIME + 1000,
      list: 1000,
      caldav_sync_mappings: 9e12,
      caldav_enabled: 9e12,
      proxy_host: 9e12,
    };
    expect(storage.mergeSettingsByKey(values, times)).toEqual({ updated: 2, skipped: 4 });
    expect(storage.getAllSettings()).toMatchObject({ tie: 'ours', old: true, list: [1] });

    // No times are compared here, so `tie` gives way now, while `theme`, which is not among the
    // values, stays.
    storage.updateSettings(values);
    expect(storage.getAllSettings()).toMatchObject({ tie: 'theirs', theme: 'system' });
    expect(storage.getAllSettings()).not.toHaveProperty('caldav_sync_mappings');
    expect(settings.get('caldav_sync_mappings')?.value).toBe('ours');
    expect([settings.get('caldav_enabled'), settings.get('proxy_host')]).toEqual([null, null]);
  });

  it('that a start wrote are older than any choice, and a reset is a choice', () => {
    const themeTime = () => new StorageAdapter(manager).getAllSettingsWithTimestamps().timestamps.theme;
    // A default carries 1000 milliseconds after the epoch, so any real time of a choice is later.
    expect(themeTime()).toBe(1000);
    new SettingDAO(manager).resetToDefaults();
    expect(themeTime()).toBeGreaterThan(TIME);
    new SettingDAO(manager).markAsDefault('theme');
    expect(themeTime()).toBe(1000);
  });
});

// A time without a zone counts as UTC. The stored form has whole seconds, so 999 milliseconds are
// dropped there but kept in the number. An unreadable value gives 0 and null, whereas undefined
// stays undefined.
it.each([
  [STORED, TIME, STORED],
  ['2024-05-01T16:00:00+08:00', TIME, STORED],
  [` ${TIME + 999} `, TIME + 999, STORED],
  ['2024-05-01', TIME - 8 * 3_600_000, '2024-05-01 00:00:00'],
  ['soon', 0, null],
  [Number.NaN, 0, null],
  [undefined, 0, undefined],
])('reads the time %j as %i and writes it as %j', (value, milliseconds, stored) => {
  expect([parseTimestamp(value), toSQLiteDateTime(value)]).toEqual([milliseconds, stored]);
});

it('reads the todos anew only after a write, whoever made it and whatever became of it', () => {
  const storage = new StorageAdapter(manager);
  const texts = () => [...storage.getAllTodos().values()].map(({ content }) => content);
  const todos = new TodoDAO(manager);
  const { id } = todos.create({ content: 'first' });
  expect(storage.getAllTodos()).toBe(storage.getAllTodos());

  todos.update(id, { content: 'ours' });
  expect(texts()).toEqual(['ours']);

  const other = manager.openConnection();
  other.exec("UPDATE todos SET content = 'theirs'");
  other.close();
  expect(texts()).toEqual(['theirs']);

  // Reads inside the transaction, so that the text which is about to be rolled back gets into the
  // cache. The error carries what was read, and the last check shows that it did not outlive the
  // rollback.
  const undone = () => {
    todos.update(id, { content: 'undone' });
    throw new Error(texts().join());
  };
  expect(() => storage.transaction(undone)).toThrow('undone');
  expect(texts()).toEqual(['theirs']);
});
