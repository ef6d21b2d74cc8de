/*
 * Checks widgets, their instances, the records of the instances, merging with other devices and
 * the versions of the code. Times are milliseconds, and Date stands still, so a second write to
 * the same row shows as NOW + 1. Much of the merging rests on that step, since the later
 * updated_at wins. Deleted records stay behind as markers, visible in exportForSync but not in the
 * ordinary reads. The tables must exist before the first insert, so the schema is ensured before
 * each test.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { ensureWidgetSchema } from './schema/widgetTables';
import { useTestDatabase } from './testDatabase';
import { WidgetDAO } from './WidgetDAO';

const manager = useTestDatabase();
const widgets = new WidgetDAO(manager);

/**
 * Months count from 0 here, so this is noon UTC on 15 January.
 */
const NOW = Date.UTC(2025, 0, 15, 12);
/** The time of a device whose clock runs ahead. */
const AHEAD = NOW + 5000;

beforeEach(() => {
  ensureWidgetSchema(manager.getDatabase());
  // Only Date is held; tests that need a later time move it with setSystemTime.
  vi.useFakeTimers({ now: NOW, toFake: ['Date'] });
});
afterEach(() => {
  vi.useRealTimers();
});

describe('widgets and instances', () => {
  test('a new widget is live and pinned, and can be read back', () => {
    // Only name and code are given. The DAO itself fills in pinned when the caller leaves it out;
    // the other values are defaults too.
    const widget = widgets.insertWidget({ name: 'Timer', code: '<b></b>' });

    expect(widget).toEqual({
      id: expect.stringMatching(/^[0-9a-f-]{36}$/),
      name: 'Timer',
      code: '<b></b>',
      source: 'ai',
      storeId: null,
      pinned: true,
      createdAt: NOW,
      updatedAt: NOW,
      isDeleted: false,
      deletedAt: null,
    });
    expect(widgets.getWidget(widget.id)).toEqual(widget);
  });

  test('a patch changes what it names, and null empties it', () => {
    const widget = widgets.insertWidget({ id: 'w', name: 'Timer', code: 'a', source: 'store', storeId: 's' });

    // The clock hasn't moved since the insert, so the stored time is raised by one millisecond to
    // keep the change later than its predecessor.
    expect(widgets.updateWidget('w', { code: 'b', pinned: false })).toEqual({
      ...widget,
      code: 'b',
      pinned: false,
      updatedAt: NOW + 1,
    });
    // A member that is absent keeps its value, as code does, while null empties it.
    expect(widgets.updateWidget('w', { storeId: null, isDeleted: true, deletedAt: NOW })).toMatchObject({
      code: 'b',
      storeId: null,
      isDeleted: true,
      deletedAt: NOW,
    });
    // The widget is deleted at this point, and the update must still find it, or it could not be
    // brought back.
    expect(widgets.updateWidget('w', { isDeleted: false, deletedAt: null })).toMatchObject({
      isDeleted: false,
      deletedAt: null,
    });
    expect(widgets.updateWidget('nobody', { name: 'x' })).toBeNull();
  });

  test('the time of a change never steps back, unless the caller sets it', () => {
    widgets.insertWidget({ id: 'w', updatedAt: AHEAD });
    widgets.insertInstance({ id: 'i', widgetId: 'w', updatedAt: AHEAD });

    // Even an empty patch counts as a change and moves the time on.
    expect(widgets.updateWidget('w', {})?.updatedAt).toBe(AHEAD + 1);
    expect(widgets.updateInstance('i', { name: 'x' })?.updatedAt).toBe(AHEAD + 1);
    // Now the clock is past the stored AHEAD + 1, so its own time is taken: the later of the clock
    // and the stored time plus one.
    vi.setSystemTime(AHEAD + 100);
    expect(widgets.updateWidget('w', {})?.updatedAt).toBe(AHEAD + 100);
    // A time given by the caller is stored as it is, even if it lies far back.
    expect(widgets.updateWidget('w', { updatedAt: 7 })?.updatedAt).toBe(7);
  });

  test('deleted ones show only when asked for', () => {
    for (const [index, id] of ['late', 'early', 'gone'].entries()) {
      // Creation times run 10, 9, 8, against the order of insertion, to show that lists go by age,
      // oldest first.
      widgets.insertWidget({ id, createdAt: 10 - index });
      // No widget 'w' is stored in this test: an instance can be inserted without its widget.
      widgets.insertInstance({ id, widgetId: 'w', createdAt: 10 - index });
    }
    widgets.updateWidget('gone', { isDeleted: true });
    widgets.updateInstance('gone', { isDeleted: true });
    const ids = (list: readonly { id: string }[]) => list.map(({ id }) => id);

    expect(ids(widgets.listWidgets())).toEqual(['early', 'late']);
    expect(ids(widgets.listWidgets({ includeDeleted: true }))).toEqual(['gone', 'early', 'late']);
    expect(ids(widgets.listInstances('w'))).toEqual(['early', 'late']);
    expect(ids(widgets.listInstances('w', { deleted: true }))).toEqual(['gone']);
    expect(ids(widgets.listAllInstances())).toEqual(['early', 'late']);
    expect(widgets.getWidget('gone')).toBeNull();
    expect(widgets.getInstance('gone')).toBeNull();
    expect(widgets.getInstance('gone', { includeDeleted: true })?.isDeleted).toBe(true);
  });

  test('a purged instance takes its own records along and nothing else', () => {
    for (const id of ['i', 'other']) {
      widgets.insertInstance({ id, widgetId: 'w' });
      widgets.insertRecords(id, 'laps', [{ _id: 'a' }, { _id: 'b' }]);
    }
    // Leaves a marker behind, which the purge has to remove as well; the empty export below proves
    // it.
    widgets.deleteRecord('i', 'laps', 'a');
    widgets.purgeInstance('i');

    expect(widgets.getInstance('i', { includeDeleted: true })).toBeNull();
    expect(widgets.exportForSync('i')).toEqual([]);
    // The other instance uses the same record ids, so removal must go by instance and id, not by
    // id alone.
    expect(widgets.countRecords('other')).toBe(2);
  });
});

describe('records', () => {
  test('a batch keeps its order, and the system its own members', () => {
    // The caller's _collection and _createdAt are overruled, and the unknown _own is dropped, as
    // names with an underscore belong to the system. A null is kept as a value; undefined leaves
    // no member.
    const items = [
      { text: 'a', _collection: 'x', _createdAt: 1, _own: 1 },
      { text: null },
      { text: undefined },
    ];
    // Records of one batch get creation times one millisecond apart. With equal times, sorting by
    // age could not keep the batch's order.
    const records = widgets.insertRecords('i', 'tasks', items);

    const system = { _id: expect.stringMatching(/^[0-9a-f-]{36}$/), _collection: 'tasks', _sortKey: '' };
    expect(records).toEqual([
      { text: 'a', ...system, _createdAt: NOW, _updatedAt: NOW },
      { text: null, ...system, _createdAt: NOW + 1, _updatedAt: NOW + 1 },
      { ...system, _createdAt: NOW + 2, _updatedAt: NOW + 2 },
    ]);
    expect(widgets.listRecords('i', 'tasks')).toEqual(records);
  });

  test('sort keys come before age, byte by byte', () => {
    widgets.insertRecords('i', 'tasks', [{ _sortKey: 'b' }, { _sortKey: 'a' }, { _sortKey: 'B' }, {}]);
    // The empty key comes first, then capitals before small letters: 'B' is byte 66 and 'a' is 97.
    // A sort by language would put 'a' before 'B'.
    expect(widgets.listRecords('i', 'tasks').map((record) => record._sortKey)).toEqual(['', 'B', 'a', 'b']);
  });

  test('a batch with an id that was ever used stores nothing', () => {
    widgets.insertRecords('i', 'tasks', [{ _id: 'used' }]);
    // The deleted record still holds its id, so it can't be given out again in this instance, not
    // even in another collection.
    widgets.deleteRecord('i', 'tasks', 'used');

    expect(() => widgets.insertRecords('i', 'others', [{ _id: 'new' }, { _id: 'used' }])).toThrow(/UNIQUE/);
    // 'new' came before the clash in the batch, so its absence shows that the whole batch was
    // undone.
    expect(widgets.getRecord('i', 'others', 'new')).toBeNull();
    // Ids are unique within an instance only.
    expect(widgets.insertRecords('another', 'tasks', [{ _id: 'used' }])).toHaveLength(1);
  });

  // A patch merges by default, and null removes a field. With replace, fields not named go too, so
  // done disappears, but the sort key 'm' stays because it is not one of the widget's own fields.
  test.each([
    { patch: { done: true }, replace: false, expected: { title: 'a', done: true } },
    { patch: { title: null }, replace: false, expected: { done: false } },
    { patch: { title: 'b', _own: 1 }, replace: true, expected: { title: 'b' } },
    { patch: { _sortKey: 'z' }, replace: false, expected: { title: 'a', done: false }, sortKey: 'z' },
  ])('a patch $patch leaves $expected', ({ patch, replace, expected, sortKey = 'm' }) => {
    widgets.insertRecords('i', 'tasks', [{ _id: 'r', _sortKey: 'm', title: 'a', done: false }]);
    const record = widgets.updateRecord('i', 'tasks', 'r', patch, { replace });

    const system = {
      _id: 'r',
      _collection: 'tasks',
      _sortKey: sortKey,
      _createdAt: NOW,
      _updatedAt: NOW + 1,
    };
    expect(record).toEqual({ ...expected, ...system });
    expect(widgets.getRecord('i', 'tasks', 'r')).toEqual(record);
  });

  test('a deleted record is gone for the widget and stays for the other devices', () => {
    widgets.insertRecords('i', 'tasks', [{ _id: 'r', _sortKey: 'm', title: 'a' }, { _id: 's' }]);

    // The id alone isn't enough: the collection must match as well.
    expect(widgets.deleteRecord('i', 'elsewhere', 'r')).toBe(false);
    expect(widgets.deleteRecord('i', 'tasks', 'r')).toBe(true);
    expect(widgets.deleteRecord('i', 'tasks', 'r')).toBe(false);
    expect(widgets.updateRecord('i', 'tasks', 'r', { title: 'b' })).toBeNull();
    expect(widgets.listCollections('i')).toEqual([{ collection: 'tasks', count: 1 }]);
    // The marker loses its fields but keeps its sort key and creation time. Its raised updated_at
    // lets the deletion win over the older record on other devices.
    expect(widgets.exportForSync('i')[0]).toEqual({
      id: 'r',
      collection: 'tasks',
      fields: {},
      sort_key: 'm',
      created_at: NOW,
      updated_at: NOW + 1,
      is_deleted: 1,
    });
  });

  test('a copy holds the live records as they are, in place of its own of the same id', () => {
    widgets.insertRecords('i', 'tasks', [{ _id: 'a', title: 'new' }, { _id: 'b' }, { _id: 'c' }]);
    widgets.deleteRecord('i', 'tasks', 'b');
    widgets.insertRecords('draft', 'old', [{ _id: 'a', title: 'old' }]);
    // The clock moves on before copying, so a copy stamped with the current time would differ from
    // its source.
    vi.setSystemTime(AHEAD);

    // Two of three, as the deleted 'b' is not copied. The draft's own 'a' is replaced, together
    // with its collection 'old'.
    expect(widgets.cloneRecords('i', 'draft')).toBe(2);
    expect(widgets.exportForSync('draft')).toEqual(
      widgets.exportForSync('i').filter((record) => record.id !== 'b'),
    );
    expect(widgets.dropRecords('draft')).toBe(2);
    // Unlike cloning, moving takes the deletion marker along, which makes three; the export below
    // shows it in the middle, by id.
    expect(widgets.moveRecords('i', 'moved')).toBe(3);
    expect(widgets.exportForSync('moved').map((record) => record.is_deleted)).toEqual([0, 1, 0]);
  });
});

describe('synchronisation', () => {
  // Differs from the local record in collection, sort key and creation time, so the tests can see
  // which side each value came from.
  const remote = {
    id: 'r',
    collection: 'done',
    fields: { title: 'theirs' },
    sort_key: 'z',
    created_at: 1,
    updated_at: NOW,
    is_deleted: 0,
  } as const;

  // Equal times leave the local record in place, so merging the same data again writes nothing.
  test.each([
    { name: 'an older record', updated_at: NOW - 1, written: 0, title: 'mine' },
    { name: 'one of the same time', updated_at: NOW, written: 0, title: 'mine' },
    { name: 'a newer one', updated_at: NOW + 1, written: 1, title: 'theirs' },
  ])('$name: $title wins', ({ updated_at, written, title }) => {
    widgets.insertRecords('i', 'tasks', [{ _id: 'r', title: 'mine' }]);

    expect(widgets.mergeFromSync('i', [{ ...remote, updated_at }])).toBe(written);
    // The creation time stays the local one even when the remote record wins with its own value of
    // 1.
    expect(widgets.exportForSync('i')).toMatchObject([{ fields: { title }, created_at: NOW }]);
  });

  test('deletions travel both ways, and a newer record comes back to life', () => {
    widgets.insertRecords('i', 'tasks', [{ _id: 'r', title: 'mine' }]);

    // is_deleted may come as true as well as 0 or 1.
    widgets.mergeFromSync('i', [{ ...remote, fields: {}, updated_at: NOW + 1, is_deleted: true }]);
    expect(widgets.countRecords('i')).toBe(0);
    // A later time wins over a deletion too, and the record moves to the collection the remote one
    // names.
    widgets.mergeFromSync('i', [{ ...remote, updated_at: NOW + 2 }]);
    expect(widgets.getRecord('i', 'done', 'r')).toMatchObject({ title: 'theirs', _sortKey: 'z' });
  });

  test('a record from a device whose clock runs ahead stays deleted', () => {
    const theirs = [{ ...remote, updated_at: AHEAD }];
    widgets.mergeFromSync('i', theirs);
    // The deletion is dated AHEAD + 1, not NOW. Dated by the clock alone it would be older than
    // the remote record, and the next merge would bring the record back.
    widgets.deleteRecord('i', 'done', 'r');

    expect(widgets.mergeFromSync('i', theirs)).toBe(0);
    expect(widgets.countRecords('i')).toBe(0);
  });

  test('what lacks an id or a collection is passed over, other gaps are filled', () => {
    const { id, collection, ...rest } = remote;
    // The first lacks a collection and the second an id, so only the third counts. Its missing
    // times are taken from the clock.
    expect(
      widgets.mergeFromSync('i', [
        { id, ...rest },
        { collection, ...rest },
        { id, collection },
      ]),
    ).toBe(1);
    const filled = { fields: {}, sort_key: '', created_at: NOW, updated_at: NOW, is_deleted: 0 };
    expect(widgets.exportForSync('i')).toEqual([{ id, collection, ...filled }]);
  });

  test('all devices see the same records in the same form', () => {
    widgets.mergeFromSync('i', [{ ...remote, id: 'b' }, remote, { ...remote, id: 'B' }]);
    const records = widgets.exportForSync('i');
    // Comparing the JSON text also fixes the order of the members and the form of the flag, 0 and
    // not false, which toEqual would partly let through.
    expect(JSON.stringify(records[2])).toBe(JSON.stringify(remote));
    // Ordered by the bytes of the id, capitals first, whatever order the records came in.
    expect(records.map(({ id }) => id)).toEqual(['B', 'b', 'r']);
  });

  test("a remote widget or instance replaces the row here, but for the row's creation time", () => {
    const mine = widgets.insertWidget({ id: 'w', name: 'mine', code: 'a', storeId: 's' });
    // Its updatedAt of 2 is older than the local row's, yet it replaces that row: unlike the
    // merging of records, upserting compares no times, so the caller has to decide which side
    // wins.
    const theirs = { ...mine, name: 'theirs', storeId: null, pinned: false, createdAt: 1, updatedAt: 2 };
    widgets.upsertWidgetFromSync(theirs);
    expect(widgets.getWidget('w')).toEqual({ ...theirs, createdAt: NOW });

    const instance = { id: 'i', widgetId: 'w', name: 'x', createdAt: 1, updatedAt: 2 };
    const deleted = { ...instance, isDeleted: true, deletedAt: 2 };
    widgets.upsertInstanceFromSync(instance);
    // The row was created with 1 by the call before, so the 5 given here is ignored.
    widgets.upsertInstanceFromSync({ ...deleted, createdAt: 5 });
    expect(widgets.listInstances('w', { deleted: true })).toEqual([deleted]);
  });
});

test('a widget keeps its 50 newest versions', () => {
  // A widget without versions answers 0, so numbering starts at 1.
  expect(widgets.latestVersion('w')).toBe(0);
  widgets.addVersion('other', 'theirs');
  // One more than is kept: adding version 51 drops version 1 and leaves 2 to 51. Numbers are not
  // reused or shifted, and the other widget counts for itself.
  for (let count = 1; count <= 51; count++) widgets.addVersion('w', `code ${count}`, `change ${count}`);

  const versions = widgets.listVersions('w');
  expect(versions).toHaveLength(50);
  // The newest comes first. The list gives the size of the code instead of the code: 'code 51' has
  // 7 characters.
  expect(versions[0]).toEqual({ version: 51, note: 'change 51', created_at: NOW, size: 7 });
  expect(versions.at(-1)?.version).toBe(2);
  expect(widgets.getVersion('w', 1)).toBeNull();
  expect(widgets.getVersion('w', 2)?.code).toBe('code 2');
  expect(widgets.latestVersion('other')).toBe(1);
});
