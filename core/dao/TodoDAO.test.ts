import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { TodoColumns } from '../../common/types/todos/todo';
import { ChangeLogDAO } from './ChangeLogDAO';
import { SettingDAO } from './SettingDAO';
import { TodoDAO } from './TodoDAO';
import { useTestDatabase } from './testDatabase';

/**
 * The frozen clock as the database stores it: UTC, a space in place of the T, and whole seconds.
 */
const NOW = '2026-05-08 04:30:00';
/**
 * Differs from NOW, so a test can tell whether a write touched updated_at.
 */
const BEFORE = '2026-05-01 08:00:00';

const manager = useTestDatabase();
const changeLog = new ChangeLogDAO(manager, { getDeviceId: () => 'this-device' });
const todos = new TodoDAO(manager, changeLog);

beforeEach(() => {
  // Only Date is faked, so real timers go on working. The 700 milliseconds check that fractions
  // are cut off: rounding would give 04:30:01 and miss NOW.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-05-08T04:30:00.700Z') });
});
afterEach(() => {
  vi.useRealTimers();
  // Takes the failing logChange spy off again; otherwise later tests would hit its error.
  vi.restoreAllMocks();
});

/** A todo of last week. The change log doesn't know it. */
const seed = (fields: TodoColumns = {}) =>
  todos.create(
    { content: 'Water the plants', ...fields, created_at: BEFORE, updated_at: BEFORE },
    { skipChangeLog: true },
  );

const readLog = () => changeLog.getUnsyncedChanges().map((entry) => [entry.operation, entry.entity_id]);
/**
 * Counts rows in the trash as well. pluck makes get answer the bare number instead of a row
 * object.
 */
const countTodos = () => todos.getDB().prepare('SELECT count(*) FROM todos').pluck().get();

describe('create', () => {
  it('gives defaults for what is absent, and keeps what is null', () => {
    // JSON.parse answers any, which lets a null and an unknown key past the type check. The null
    // must be stored as it is, and the unknown key must be dropped.
    const fields = JSON.parse('{ "content": "Call", "repeat_interval": null, "unknown": 1 }');
    const todo = todos.create(fields);
    expect(todo).toMatchObject({
      sync_id: expect.stringMatching(/^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/),
      content: 'Call',
      description: '',
      is_completed: 0,
      due_date: null,
      item_type: 'todo',
      repeat_type: 'none',
      repeat_interval: null,
      completions: '[]',
      created_at: NOW,
      updated_at: NOW,
      completed_at: null,
    });
    expect(todos.findById(todo.id)).toEqual(todo);
    expect(readLog()).toEqual([['create', todo.sync_id]]);
  });

  // Without has_time, the form of due_date decides: a bare date gives 0, a date with a time gives
  // 1. In the last row the given 0 wins over the 10:00 in the date.
  it.each([
    [{}, 0],
    [{ due_date: '2026-03-01' }, 0],
    [{ due_date: '2026-03-01 18:00:00' }, 1],
    [{ due_date: '2026-03-01T10:00:00.000Z' }, 1],
    [{ due_date: '2026-03-01T10:00:00.000Z', has_time: 0 as const }, 0],
  ])('%j has time: %i', (fields, hasTime) => {
    expect(todos.create({ content: 'Call', ...fields }).has_time).toBe(hasTime);
  });

  it('replaces the todo with the same id and keeps the time of its creation', () => {
    const { id } = seed({ description: 'old' });
    // This is a replacement, not a merge: description is not given, so it falls back to '' instead
    // of keeping 'old'. Only the creation time survives from the old row, and the 2020 date given
    // here is ignored.
    const created = todos.create({ id, content: 'New', created_at: '2020-01-01 00:00:00' });
    expect(created).toMatchObject({
      id,
      content: 'New',
      description: '',
      created_at: BEFORE,
      updated_at: NOW,
    });
    expect(countTodos()).toBe(1);
  });

  it('refuses a second todo with the same sync_id', () => {
    const { sync_id } = seed();
    // Unlike a known id, a known sync_id does not replace the row. The insert fails, and no log
    // entry may remain for it.
    expect(() => todos.create({ content: 'Twin', sync_id })).toThrow('UNIQUE');
    expect(countTodos()).toBe(1);
    expect(readLog()).toEqual([]);
  });
});

describe('update', () => {
  // Each row holds a name, the columns stored beforehand, the changes, and what must come out.
  // Columns that follow from others are checked here: completing sets completed_at, and a new
  // due_date sets has_time, unless the caller gives the value.
  it.each<[string, TodoColumns, TodoColumns, object]>([
    ['completes', {}, { is_completed: 1 }, { is_completed: 1, completed_at: NOW }],
    [
      'takes a given time of completion',
      {},
      { is_completed: 1, completed_at: BEFORE },
      { completed_at: BEFORE },
    ],
    ['reopens', { is_completed: 1, completed_at: BEFORE }, { is_completed: 0 }, { completed_at: null }],
    ['moves to a time', {}, { due_date: '2026-06-01T09:00:00' }, { has_time: 1 }],
    [
      'clears the due date',
      { due_date: '2026-06-01T09:00:00' },
      { due_date: null },
      { due_date: null, has_time: 0 },
    ],
    ['believes a given has_time', {}, { due_date: '2026-06-01T09:00:00', has_time: 0 }, { has_time: 0 }],
    ['restores', { is_deleted: 1 }, { is_deleted: 0 }, { is_deleted: 0, deleted_at: null }],
    [
      'takes a given time of change',
      {},
      { updated_at: '2026-05-02 00:00:00' },
      { updated_at: '2026-05-02 00:00:00' },
    ],
  ])('%s', (_, stored, changes, expected) => {
    const { id } = seed(stored);
    const updated = todos.update(id, changes);
    // The expected columns are spread last, so a row of the table can override the default
    // updated_at.
    expect(updated).toMatchObject({ content: 'Water the plants', updated_at: NOW, ...expected });
    expect(readLog()).toEqual([['update', updated?.sync_id]]);
  });

  it('leaves alone what cannot change', () => {
    const todo = seed();
    const changes = {
      content: 'New',
      id: 99,
      sync_id: 'x',
      created_at: 'x',
      deleted_at: 'x',
      'is_deleted = 1 --': 1,
    };
    expect(todos.update(todo.id, changes)).toEqual({ ...todo, content: 'New', updated_at: NOW });
  });

  it('writes a todo in the trash, but answers and logs nothing', () => {
    const { id } = seed({ is_deleted: 1 });
    expect(todos.update(id, { content: 'New' })).toBeNull();
    expect(todos.findByIdIncludeDeleted(id)).toMatchObject({ content: 'New', is_deleted: 1 });
    expect(todos.update(99, { content: 'New' })).toBeNull();
    expect(readLog()).toEqual([]);
  });

  it('leaves no trace of its own in what came from another device', () => {
    const { id } = seed();
    // Skipping the log also skips the new updated_at, so the row keeps the time it came with.
    expect(todos.update(id, { content: 'New' }, { skipChangeLog: true })).toMatchObject({
      updated_at: BEFORE,
    });
    // With the log skipped, empty changes make the call throw, so such a caller must name
    // something to change.
    expect(() => todos.update(id, {}, { skipChangeLog: true })).toThrow();
    expect(readLog()).toEqual([]);
  });
});

// A date in the stored form passes unchanged, and eight digits get their hyphens if month and day
// exist. Other readable forms with a zone become ISO text in UTC: 09:30 PM GMT gives 21:30Z. A day
// that doesn't exist, such as 30 February, gives null instead of rolling over into March.
it.each([
  ['20261231', '2026-12-31'],
  ['20261399', null],
  ['-1', null],
  ['1e5', null],
  ['garbage', null],
  ['2026-02-30', null],
  ['-000001-11-30T00:00:00.000Z', null],
  ['2026-05-08 09:30', '2026-05-08 09:30'],
  ['2026/5/8 09:30Z', '2026-05-08T09:30:00.000Z'],
  ['2026-05-08 09:30 PM GMT', '2026-05-08T21:30:00.000Z'],
  ['2026-02-30 09:30 PM', null],
])('keeps no date that is none: %s is stored as %s', (given, stored) => {
  // The same value goes into three columns, since one rule must hold for each of them, on create
  // as well as on update.
  const dates = { due_date: given, end_date: given, next_due_date: given };
  const expected = { due_date: stored, end_date: stored, next_due_date: stored };
  expect(todos.create({ content: 'Call', ...dates })).toMatchObject(expected);
  expect(todos.update(seed().id, dates)).toMatchObject(expected);
});

describe('addFocusTime', () => {
  it.each([
    [90.5, 191, NOW],
    [0, 100, BEFORE],
    [-5, 100, BEFORE],
    [Number.NaN, 100, BEFORE],
  ])('adds %d seconds', (seconds, total, updatedAt) => {
    const { id } = seed({ focus_time_seconds: 100 });
    expect(todos.addFocusTime(id, seconds)).toMatchObject({
      focus_time_seconds: total,
      updated_at: updatedAt,
    });
    // Focus time moves updated_at but writes no log entry, even when the total grows.
    expect(readLog()).toEqual([]);
  });
});

// The distance between due date and end is kept: 06:00 to 07:30 is 90 minutes, so a move to 08:30
// ends at 10:00. An unchanged due date leaves the end alone. When a bare date becomes a time, or
// the due date goes, the end is cleared.
it.each([
  ['2027-01-12T06:00:00.000Z', '2027-01-05T08:30:00.000Z', '2027-01-05T10:00:00.000Z'],
  ['2027-01-12', '2027-01-05', '2027-01-06'],
  ['2027-01-12', '2027-01-12', '2027-01-13'],
  ['2027-01-12', '2027-01-05T08:30:00.000Z', null],
  ['2027-01-12', null, null],
])('moves the end along when a todo goes from %s to %s', (due_date, moved, end_date) => {
  // The end takes the same form as the due date: 90 minutes later for a time, the next day for a
  // bare date.
  const end = due_date.includes('T') ? '2027-01-12T07:30:00.000Z' : '2027-01-13';
  const { id } = todos.create({ content: 'meeting', due_date, end_date: end });
  expect(todos.update(id, { due_date: moved })).toMatchObject({ due_date: moved, end_date });
});

it('dates each change after the one before it, though that came from a computer whose clock is ahead', () => {
  // Ten minutes ahead of the frozen clock, as if written on another computer.
  const { id } = todos.create({ content: 'Call', updated_at: '2026-05-08 04:40:00' });
  const changes = [
    () => todos.update(id, { content: 'Write' }),
    () => todos.addFocusTime(id, 60),
    () => todos.softDelete(id),
    () => todos.restore(id),
  ];
  const times = changes.map((change) => {
    change();
    return todos.findByIdIncludeDeleted(id)?.updated_at;
  });
  // Each write takes the stored time plus one second when the clock is behind it. With the clock's
  // own 04:30:00, a change would look older than the one it follows.
  expect(times).toEqual([1, 2, 3, 4].map((second) => `2026-05-08 04:40:0${second}`));
});

describe('the trash', () => {
  it('takes a todo and gives it back', () => {
    const todo = seed();
    expect(todos.softDelete(todo.id)).toBe(true);
    expect(todos.findById(todo.id)).toBeNull();
    expect(todos.findByIdIncludeDeleted(todo.id)).toMatchObject({
      is_deleted: 1,
      deleted_at: NOW,
      updated_at: NOW,
    });
    expect(readLog()).toEqual([['delete', todo.sync_id]]);

    expect(todos.restore(todo.id)).toBe(true);
    // Restoring clears the deletion columns again, so only updated_at differs from the original.
    const restored = { ...todo, updated_at: NOW };
    expect(todos.findById(todo.id)).toEqual(restored);
    expect(readLog()).toEqual([
      ['delete', todo.sync_id],
      ['restore', todo.sync_id],
    ]);

    expect([todos.softDelete(99), todos.restore(99)]).toEqual([false, false]);
  });

  it('starts anew for a todo that is deleted again, but not in a batch', () => {
    // Both lie in the trash without a deleted_at, so a value found there later shows which call
    // stamped the row. The batch passes over what is already deleted.
    const again = seed({ is_deleted: 1 });
    const inBatch = seed({ is_deleted: 1 });
    expect(todos.delete(again.id)).toBe(true);
    todos.batchDelete([inBatch.id]);
    expect(todos.findByIdIncludeDeleted(again.id)?.deleted_at).toBe(NOW);
    expect(todos.findByIdIncludeDeleted(inBatch.id)?.deleted_at).toBeNull();
  });

  it('forgets what has been there for longer', () => {
    const deletedAt = (deleted_at: string | null) =>
      todos.create(
        { content: 'Old', is_deleted: 1, deleted_at, updated_at: '2026-04-07 04:30:00' },
        { skipChangeLog: true },
      ).id;
    // These were deleted 31 and 29 days before NOW, and the default limit falls between them. The
    // undated one stays although its updated_at is old: updated_at does not stand in for
    // deleted_at.
    const [old, young, undated] = [
      deletedAt('2026-04-07 04:30:00'),
      deletedAt('2026-04-09 04:30:00'),
      deletedAt(null),
    ];
    const live = seed().id;
    const settings = new SettingDAO(manager);
    settings.set('trash_retention_since', '2026-04-09 04:30:00');
    expect(todos.purgeOldDeleted(), 'after a restore').toBe(0);
    settings.delete('trash_retention_since');
    expect(todos.purgeOldDeleted()).toBe(1);
    expect([old, young, undated, live].map((id) => todos.findByIdIncludeDeleted(id)?.id)).toEqual([
      undefined,
      young,
      undated,
      live,
    ]);
  });
});

describe('batches', () => {
  it('write and log each todo', () => {
    const [first, second, done] = [seed(), seed(), seed({ is_deleted: 1 })];
    todos.batchUpdate([{ id: first.id, is_urgent: 1 }]);
    todos.batchComplete([second.id, done.id]);
    expect(readLog()).toEqual([
      ['update', first.sync_id],
      ['update', second.sync_id],
    ]);
    expect(todos.findById(first.id)?.is_urgent).toBe(1);
    expect(todos.findById(second.id)).toMatchObject({ is_completed: 1, completed_at: NOW });
    todos.batchDelete([first.id]);
    expect(readLog().at(-1)).toEqual(['delete', first.sync_id]);
    todos.batchRestore([first.id]);
    expect(readLog().at(-1)).toEqual(['restore', first.sync_id]);
    expect(todos.findByIdIncludeDeleted(done.id)?.is_completed).toBe(0);
    expect(todos.batchHardDelete([first.id, second.id, 99])).toBe(2);
    expect(countTodos()).toBe(1);
  });

  it('write nothing when one todo cannot be written', () => {
    const [first, second] = [seed(), seed()];
    // A null typed as any, to get past the type check and fail at the column's NOT NULL rule.
    const content = JSON.parse('null');
    expect(() =>
      todos.batchUpdate([
        { id: first.id, content: 'New' },
        { id: second.id, content },
      ]),
    ).toThrow('NOT NULL');
    expect(todos.findById(first.id)).toEqual(first);
    expect(readLog()).toEqual([]);
  });
});

it.each<[string, (id: number) => void]>([
  ['create', () => todos.create({ content: 'New' })],
  ['update', (id) => todos.update(id, { content: 'New' })],
  ['softDelete', (id) => todos.softDelete(id)],
  ['restore', (id) => todos.restore(id)],
])('%s writes nothing when the change log cannot be written', (_, write) => {
  const todo = seed();
  vi.spyOn(changeLog, 'logChange').mockImplementation(() => {
    throw new Error('disk full');
  });
  expect(() => write(todo.id)).toThrow('disk full');
  expect(todos.getDB().prepare('SELECT * FROM todos').all()).toEqual([todo]);
});

describe('subtasks', () => {
  it('are found through their parents', () => {
    const [plants, bills] = [seed(), seed()];
    // A subtask points to its parent by sync_id, not by row id.
    const subtask = (content: string, parent_todo_id: string, is_deleted: 0 | 1 = 0) =>
      todos.create({ content, parent_todo_id, is_deleted });
    subtask('buy a can', plants.sync_id);
    subtask('fill it', plants.sync_id);
    subtask('pay', bills.sync_id);
    subtask('gone', bills.sync_id, 1);

    const contents = (found: readonly { content: string }[]) => found.map(({ content }) => content);
    expect(contents(todos.getSubtasks(plants.sync_id))).toEqual(['buy a can', 'fill it']);

    // More ids than SQLite takes as bound parameters by default (32,766), so a query with one
    // placeholder per id would fail.
    const strangers = Array.from({ length: 40_000 }, (_, index) => `stranger-${index}`);
    // The repeated parent must not bring its subtask twice, and the blank and unknown ones match
    // nothing.
    const parents = [bills.sync_id, ' ', plants.sync_id, bills.sync_id, ...strangers];
    expect(contents(todos.getSubtasksForParents(parents)).sort()).toEqual(['buy a can', 'fill it', 'pay']);
    expect(todos.getSubtasksForParents()).toEqual([]);
  });
});
