/*
 * Runs the change log against a test database, with a fixed device id and a faked clock, so that
 * stored times can be foretold. The tests cover how entries are named, batches, grouping by local
 * day, and the clean-up of synced entries. Only `Date` is faked; other timers stay real, and the
 * clock is restored after each test.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { describeInTimeZones } from '../../common/testTimeZones';
import { ChangeLogDAO, type LoggedOperation } from './ChangeLogDAO';
import { useTestDatabase } from './testDatabase';

const manager = useTestDatabase();
const log = new ChangeLogDAO(manager, { getDeviceId: () => 'this-device' });

afterEach(() => {
  vi.useRealTimers();
});

it('files an entry under the name that the item has on every device', () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-05-08T04:30:00.700Z') });
  const note = { sync_id: 'n-1', title: '标题' };
  const id = log.logChange('note', 7, 'update', note);
  // Without data there is no `sync_id` to file under, so this entry gets "7" and stays out of the
  // history of "n-1".
  log.logChange('note', 7, 'delete');

  expect(log.getEntityHistory('note', 'n-1')).toEqual([
    {
      id,
      entity_type: 'note',
      entity_id: 'n-1',
      operation: 'update',
      change_data: null,
      device_id: 'this-device',
      created_at: '2026-05-08T04:30:00.700Z',
      synced: 0,
      synced_at: null,
    },
  ]);
  expect(log.getUnsyncedChangesForEntity('note', 7)).toMatchObject([{ entity_id: '7' }]);
});

it('writes a list of entries whole or not at all', () => {
  const first = { entityType: 'note', entityId: 1, operation: 'create' } as const;
  // The second entry lacks its type and operation. The total of 0 below proves that the valid
  // first one was rolled back with it.
  expect(() => log.batchLogChanges([first, JSON.parse('{ "entityId": 2 }')])).toThrow();
  expect(log.getStats().total).toBe(0);
  log.batchLogChanges([first, { ...first, entityType: 'todo' }]);
  expect(log.getStats()).toEqual({ total: 2, unsynced: 2, noteChanges: 1, todoChanges: 1 });
});

describeInTimeZones('local days', () => {
  const TODAY = new Date(2026, 2, 10, 12);

  /** Takes local times. Older versions stored them in another form. */
  const record = (
    id: string,
    time: string,
    { operation = 'update' as LoggedOperation, older = false } = {},
  ) => {
    vi.setSystemTime(new Date(time));
    const entry = log.logChange('note', id, operation);
    if (!older) return;
    // Turns "2026-03-02T00:00:00.000Z" into "2026-03-02 00:00:00.000": still UTC, but without the
    // marks that say so.
    const sql = "UPDATE changes SET created_at = replace(rtrim(created_at, 'Z'), 'T', ' ') WHERE id = ?";
    manager.getDatabase().prepare(sql).run(entry);
  };

  it('tells what was edited on which day', () => {
    vi.useFakeTimers({ toFake: ['Date'] });
    record('before', '2026-03-01T23:59:59');
    record('early', '2026-03-02T00:00:00', { older: true });
    record('early', '2026-03-02T23:59:59');
    record('early', '2026-03-03T00:00:01');
    record('late', '2026-03-03T23:30:00', { operation: 'restore', older: true });
    record('new', '2026-03-03T12:00:00', { operation: 'create' });
    record('gone', '2026-03-03T12:00:00', { operation: 'delete' });
    record('after', '2026-03-04T00:00:00');

    // Two edits of "early" on 2 March give one row. A restore counts as an edit, a creation or
    // deletion does not, and both end days are included.
    const activity = log.getEntityActivity('note', '2026-03-02', '2026-03-03');
    expect(activity.map(({ day, entity_id }) => `${day} ${entity_id}`).toSorted()).toEqual([
      '2026-03-02 early',
      '2026-03-03 early',
      '2026-03-03 late',
    ]);
    expect(log.getEntityActivity('todo', '2026-03-02', '2026-03-03')).toEqual([]);
  });

  it('counts the edits of the last days', () => {
    vi.useFakeTimers({ toFake: ['Date'] });
    record('a', '2026-03-08T23:59:59');
    record('a', '2026-03-09T00:00:00', { operation: 'create', older: true });
    record('a', '2026-03-09T23:59:59');
    record('a', '2026-03-10T00:00:00');
    record('a', '2026-03-10T09:00:00', { operation: 'delete' });
    vi.setSystemTime(TODAY);

    // Here entries count, not items: "a" gives 2 on 9 March, its creation among them. The deletion
    // on 10 March is left out.
    expect(log.getDailyActivityCounts('note', 2)).toEqual(
      new Map([
        ['2026-03-09', 2],
        ['2026-03-10', 1],
      ]),
    );
    // Zero days still covers today.
    expect(log.getDailyActivityCounts('note', 0)).toEqual(new Map([['2026-03-10', 1]]));
    expect(log.getDailyActivityCounts('note').size).toBe(3);
  });
});

it('marks entries as synced and lets only those go that are old', () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-05-31T12:00:00.500Z') });
  const [old, recent, open] = ['a', 'b', 'c'].map((id) => log.logChange('todo', id, 'create'));
  expect(log.markAsSynced([])).toBe(0);
  expect(log.markAsSynced([old, recent] as number[])).toBe(2);
  const sync = manager.getDatabase().prepare('UPDATE changes SET synced_at = ? WHERE id = ?');
  // With the clock at 12:00:00.5 on 31 May, thirty days back is 12:00:00.5 on 1 May: this entry
  // lies 1.5 seconds before that, the next half a second after. All three were created at the same
  // moment, so only `synced_at` can decide.
  sync.run('2026-05-01 11:59:59', old);
  sync.run('2026-05-01 12:00:01', recent);

  expect(log.getUnsyncedChanges().map((entry) => entry.id)).toEqual([open]);
  expect(log.cleanupOldChanges()).toBe(1);
  expect(log.getChangesSince('2000').map((entry) => entry.id)).toEqual([recent, open]);
  expect(log.deleteEntityChanges('todo', 'c')).toBe(1);
});
