/*
 * Runs sync passes of test devices against a WebDAV server and checks when a device may do without
 * reading its notes. Once two devices are at rest, a further pass makes no scan, yet a single pass
 * has to pick up each change in the table, be it local, on the server or from the other device.
 * The last table asks the engine whether something is unsent, which it has to answer without a
 * request. The tests share one server, whose proxy records requests and injects faults.
 */
import { rmSync } from 'node:fs';
import path from 'node:path';
import { isDeepStrictEqual } from 'node:util';
import Sqlite from 'better-sqlite3';
import { describe, expect, it, vi } from 'vitest';
import { syncCategories } from '../../../common/types/sync/syncService';
import { useWebDav } from '../../../tests/support/peers/useWebDav';
import { WidgetDAO } from '../../dao/WidgetDAO';
import { createDevice, later, type TestDevice } from './testDevices';
import { calculateMarkdownHash } from './utils/hash';

const dav = useWebDav('apache');
const INDEX = '/Zezar/manifest.json';
const TEXT = '/Zezar/notes/n.md';
const TODOS = '/Zezar/todos.json';
const SETTINGS = '/Zezar/settings.json';
const readIndex = () => JSON.parse(dav.read(INDEX) ?? '{}');

/** Where nothing has changed since the pass before, the next one of `a` does without a scan. */
async function twoDevicesAtRest() {
  const [a, b] = [await createDevice('a', dav.account), await createDevice('b', dav.account)];
  a.write('n', { title: '计划', content: 'base' });
  a.todos.create({ sync_id: 't', content: '买菜', updated_at: later() });
  // The first pass of `a` publishes, `b` takes that over, and the second pass of `a` meets
  // whatever `b` has left on the server.
  for (const device of [a, b, a]) await device.sync();
  // Asserted here so that a test starting from this state can put a later reaction down to its own
  // change.
  expect(await countScans(a, () => a.sync())).toBe(0);
  return [a, b] as const;
}

/**
 * Counts the calls of `getAllNotes` as scans. The spy calls through, so the pass does its real
 * work.
 */
async function countScans(device: TestDevice, pass: () => Promise<unknown>): Promise<number> {
  const read = vi.spyOn(device.engine.storage, 'getAllNotes');
  await pass();
  // Read before `mockRestore`, which can clear the recorded calls.
  const { length } = read.mock.calls;
  read.mockRestore();
  return length;
}

it('scans only after a change or when asked to, and answers the same without', async () => {
  const [a] = await twoDevicesAtRest();
  const scan = await a.engine.forceFullSync();
  // Set back so that the check further down shows that a pass without a scan still records its
  // time.
  a.engine.lastSyncTime = 0;
  expect(
    await countScans(a, async () =>
      expect(await a.sync()).toEqual({ ...scan, duration: expect.any(Number) }),
    ),
  ).toBe(0);
  expect(a.engine.lastSyncTime).toBeGreaterThan(0);
  expect(await countScans(a, () => a.engine.forceFullSync())).toBe(1);
});

describe('a device at rest notices', () => {
  it.each<
    [
      change: string,
      make: (a: TestDevice, b: TestDevice) => unknown,
      see: (a: TestDevice) => unknown,
      expected: unknown,
    ]
  >([
    [
      'a note that another process writes, with its time unchanged',
      ({ manager }) => {
        // A second connection to the same database file: the write goes past the engine and its
        // DAOs, and the plain UPDATE leaves the time of the note alone, so neither can give the
        // change away.
        const other = new Sqlite(manager.getDatabase().name);
        other.exec("UPDATE notes SET content = 'edited'");
        other.close();
      },
      () => dav.read(TEXT),
      'edited',
    ],
    [
      'a note deleted for good',
      (a) => a.notes.batchHardDelete([a.note('n').id]),
      () => readIndex().files.n.d,
      1,
    ],
    [
      'a todo',
      (a) => a.todos.update(a.todoId('t'), { is_completed: 1 }),
      () => dav.read(TODOS)?.includes('"done":true'),
      true,
    ],
    [
      'what another device publishes',
      async (_, b) => {
        b.write('n', { content: 'from b' });
        await b.sync();
      },
      (a) => a.note('n').content,
      'from b',
    ],
    [
      'that the notes are switched on again',
      async (a, b) => {
        a.engine.config.syncCategories = ['todos', 'settings'];
        b.write('n', { content: 'from b' });
        await b.sync();
        // Lets `a` settle while it ignores notes, so that afterwards only the changed setting is
        // left to tell it that the text of `b` is still to be fetched.
        for (let pass = 0; pass < 3; pass++) await a.sync();
        a.engine.config.syncCategories = syncCategories;
      },
      (a) => a.note('n').content,
      'from b',
    ],
    [
      'a picture that it could not fetch before',
      async (a, b) => {
        b.putFile('images/p.png', 'picture');
        b.write('n', { content: '![](images/p.png)' });
        await b.sync();
        // Set only after `b` has sent the picture, since the rule would refuse that upload too.
        dav.proxy.fail({ path: /p\.png/, times: Number.POSITIVE_INFINITY }, 403);
        for (let pass = 0; pass < 3; pass++) await a.engine.performSync();
        dav.proxy.reset();
      },
      (a) => a.readFile('images/p.png'),
      'picture',
    ],
    ['an emptied server', () => dav.reset(), () => dav.read(TEXT), 'base'],
    [
      'an index that was put back',
      async (a) => {
        // Only the index goes back, while the text on the server stays 'edited'. The older index
        // lacks the hash of 'edited', so `a` has to write it again.
        const older = dav.read(INDEX) ?? '';
        a.write('n', { content: 'edited' });
        for (let pass = 0; pass < 3; pass++) await a.sync();
        dav.write(INDEX, older);
      },
      () => dav.read(INDEX)?.includes(calculateMarkdownHash('edited')),
      true,
    ],
    [
      'secrets that an earlier edition sends',
      () => dav.write(SETTINGS, '{"ai_api_key":"secret"}'),
      () => dav.read(SETTINGS)?.includes('secret'),
      false,
    ],
    [
      'the loss of its own record',
      (a) => rmSync(path.join(a.folder, 'sync-manifest.json')),
      (a) => a.readFile('sync-manifest.json')?.includes('"n"'),
      true,
    ],
    [
      'that the server was emptied, filled anew and put back',
      async (a) => {
        // The contents are kept, `a` fills the emptied server anew and records that state, and
        // then the former files return. The record of `a` must end up equal to the index that is
        // on the server.
        const files = [INDEX, TEXT, TODOS, SETTINGS].map((file) => [file, dav.read(file) ?? ''] as const);
        dav.reset();
        await a.sync();
        for (const [file, content] of files) dav.write(file, content);
      },
      (a) => isDeepStrictEqual(JSON.parse(a.readFile('sync-manifest.json') ?? ''), readIndex()),
      true,
    ],
  ])('%s', async (_, make, see, expected) => {
    const [a, b] = await twoDevicesAtRest();
    await make(a, b);
    // Fails if the change alone already gives the expected result, which would make the check
    // after the pass worthless.
    expect(see(a)).not.toEqual(expected);
    await a.sync();
    expect(see(a)).toEqual(expected);
  });
});

it.each<[change: string, make: (a: TestDevice) => unknown]>([
  ['a text', (a) => a.write('n', { content: 'edited' })],
  ['a title', (a) => a.write('n', { title: '新名字' })],
  ['a date of creation', (a) => a.write('n', { created_at: '2020-02-02 08:00:00' })],
  ['a note in the trash', (a) => a.notes.softDelete(a.note('n').id)],
  ['a note deleted for good', (a) => a.notes.batchHardDelete([a.note('n').id])],
  ['a todo', (a) => a.todos.update(a.todoId('t'), { is_completed: 1 })],
  ['a setting', (a) => a.settings.set('theme', 'dark')],
  ['an entry of a widget', (a) => new WidgetDAO(a.manager).insertRecords('i', 'rows', [{ text: 'new' }])],
])('knows without asking the server that %s is unsent', async (_, make) => {
  const a = await createDevice('a', dav.account);
  a.write('n', { title: '计划', content: 'base' });
  a.todos.create({ sync_id: 't', content: '买菜', updated_at: later() });
  const widgets = new WidgetDAO(a.manager);
  widgets.insertWidget({ id: 'w', name: '习惯', code: '<p>one</p>' });
  widgets.insertInstance({ id: 'i', widgetId: 'w', name: '每天' });
  widgets.insertRecords('i', 'rows', [{ text: 'old' }]);
  await a.sync();
  // Drops the requests of the first pass, so that the empty list at the end covers both answers of
  // `hasUnsent`, before and after the change.
  dav.proxy.reset();
  expect(await a.engine.hasUnsent()).toBe(false);
  await make(a);
  expect(await a.engine.hasUnsent()).toBe(true);
  expect(dav.proxy.requests).toEqual([]);
});
