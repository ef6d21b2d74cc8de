/*
 * Plays through passes between two devices, a and b, in which one holds words that the other never
 * got, and checks that none are lost. The awkward moments are a change during a running pass, a
 * pass that is cut off, missing or wrong agreed copies after an update, and a move to a new
 * server. Changes are placed at exact points by hooking the proxy's requests, and then the devices
 * take turns until they should agree.
 */
import { rmSync } from 'node:fs';
import path from 'node:path';
import { describe, expect, it } from 'vitest';
import { useWebDav } from '../../../tests/support/peers/useWebDav';
import { WEBDAV_SERVERS } from '../../../tests/support/peers/webdavServer';
import { forgetSyncState } from './stateFiles';
import { createDevice, later, syncInTurn, type TestDevice } from './testDevices';

/**
 * The common start of both sides. Additions go above it on one device and below it on the other,
 * so a correct join holds both.
 */
const UNCHANGED = '第一行\n第二行\n第三行';

describe.each(WEBDAV_SERVERS)('with %s', (kind) => {
  const dav = useWebDav(kind);

  // Equality with the first device comes before the search for words: both could hold a word and
  // still differ.
  async function expectWords(devices: readonly TestDevice[], ids: readonly string[], ...words: string[]) {
    await syncInTurn(...devices);
    for (const device of devices) {
      expect(device.state().notes).toEqual(devices[0]?.state().notes);
      for (const id of ids) for (const word of words) expect(device.note(id).content).toContain(word);
    }
  }

  it.each(['runs', 'is cut off'])(
    'keeps what is written in a note that has come while the first pass %s',
    async (fate) => {
      const [a, b] = [await createDevice('a', dav.account), await createDevice('b', dav.account)];
      for (const id of ['1', '2', '3']) a.write(id, { content: UNCHANGED });
      await a.sync();

      // Runs when b asks for note 2, so it changes note 1 in the middle of the pass that fetched
      // it.
      const change = () => b.write('1', { content: `${UNCHANGED}\n路上写的` });
      dav.proxy.fail({ method: 'GET', path: /notes\/2\.md/ }, change);
      if (fate === 'is cut off') {
        dav.proxy.fail({ method: 'GET', path: /notes\/3\.md/ }, 'drop');
        // The dropped request for note 3 makes the engine wait for another attempt. That wait
        // never ends, so the pass stands still there, and the outer promise goes on in its place.
        await new Promise<void>((stopped) => {
          const wait = () => new Promise<void>(() => stopped());
          void b.restart({}, { wait }).performSync();
        });
        // The halted pass never gets to remove its lock, which would stand in the way of the new
        // engine.
        rmSync(path.join(b.folder, 'sync-manifest.lock'), { force: true });
        b.restart();
      } else await b.sync();
      b.write('1', { content: `${UNCHANGED}\n路上写的\n后来写的` });
      a.write('1', { content: `别处写的\n${UNCHANGED}` });
      await a.sync();
      await expectWords([a, b], ['1'], '路上写的', '后来写的', '别处写的');
      // The exact text also shows a line that was joined in twice, which a search for words would
      // miss.
      expect(a.note('1').content).toBe(`别处写的\n${UNCHANGED}\n路上写的\n后来写的`);
    },
  );

  it.each([
    ['had no agreed copies', () => {}],
    [
      'took for agreed what it found',
      ({ notes, manager }: TestDevice) => {
        // Builds a table of agreed notes that already holds the unsent line, because this runs
        // after that line was written. Relied on, it would make the line look like something b had
        // seen and removed.
        const db = manager.getDatabase();
        db.exec('CREATE TABLE sync_agreed_notes (note_id INTEGER PRIMARY KEY, note TEXT NOT NULL)');
        const note = JSON.stringify(notes.findBySyncId('1'));
        db.prepare('INSERT INTO sync_agreed_notes VALUES (?, ?)').run(notes.findBySyncId('1')?.id, note);
      },
    ],
  ])('keeps what was not sent before an update from an edition that %s', async (_, leaveTraces) => {
    const [a, b] = [await createDevice('a', dav.account), await createDevice('b', dav.account)];
    for (const id of ['1', '2']) a.write(id, { content: UNCHANGED });
    a.todos.create({ sync_id: 't', content: '买菜', description: '土豆', updated_at: later() });
    await syncInTurn(a, b);
    const unsent = `${UNCHANGED}\n更新前写的`;
    a.todos.update(a.todoId('t'), { description: '土豆\n番茄', updated_at: later() });
    // This comes before the notes are written, so neither the trigger nor the table can record
    // anything about the unsent words.
    a.manager.getDatabase().exec(`
      DROP TRIGGER sync_keep_agreed;
      DROP TABLE sync_agreed_notes;
      DELETE FROM sync_agreed_todos;
      DELETE FROM settings WHERE key = 'sync_agreed_folder'`);
    for (const id of ['1', '2']) a.write(id, { content: unsent });
    leaveTraces(a);
    a.restart();

    // Note 1 changes again after the restart and note 2 doesn't, so both a fresh change and an old
    // unsent one are covered.
    a.write('1', { content: `${unsent}\n更新后写的` });
    for (const id of ['1', '2']) b.write(id, { content: `别处写的\n${UNCHANGED}` });
    b.todos.update(b.todoId('t'), { content: '去买菜', is_important: 1, updated_at: later() });
    await b.sync();
    await expectWords([a, b], ['1', '2'], '更新前写的', '别处写的');
    await expectWords([a, b], ['1'], '更新后写的');
    expect(a.note('1').content).toBe(`别处写的\n${unsent}\n更新后写的`);
    for (const { todos } of [a, b]) {
      // Title and importance come from b, the description from a, although b's change is the later
      // one.
      const todo = { content: '去买菜', description: '土豆\n番茄', is_important: 1 };
      expect(todos.findBySyncId('t')).toMatchObject(todo);
    }
  });

  it('keeps what is written in a todo while the first list after an update is on its way', async () => {
    const [a, b] = [await createDevice('a', dav.account), await createDevice('b', dav.account)];
    a.todos.create({ sync_id: 't', content: '买菜', description: '土豆', updated_at: later() });
    await syncInTurn(a, b);
    const write = (device: TestDevice, description: string) =>
      device.todos.update(device.todoId('t'), { description, updated_at: later() });
    write(b, '番茄\n土豆');
    await b.sync();

    a.manager.getDatabase().exec('DELETE FROM sync_agreed_todos');
    a.restart();
    // The local change falls between a's request for the list and its answer, with no agreed copy
    // left to tell what either side has added.
    dav.proxy.fail({ method: 'GET', path: /todos/ }, () => write(a, '土豆\n黄瓜'));
    await syncInTurn(a, b);
    for (const { todos } of [a, b]) expect(todos.findBySyncId('t')?.description).toBe('番茄\n土豆\n黄瓜');
  });

  it.each([0, 1])(
    'joins at a new server what the former one never got to the other computer (%i)',
    async (first) => {
      const [a, b] = [await createDevice('a', dav.account), await createDevice('b', dav.account)];
      a.write('n', { content: UNCHANGED });
      await syncInTurn(a, b);
      a.write('n', { content: `${UNCHANGED}\n只送到旧服务器` });
      await a.sync();
      // The former server took a's line, but b never fetched it. With the sync state forgotten and
      // another root folder, a must not count it as delivered.
      for (const device of [a, b]) {
        forgetSyncState(device.folder);
        device.restart({ rootPath: '/New/' });
      }
      a.write('n', { content: `${UNCHANGED}\n只送到旧服务器\n后来写的` });
      b.write('n', { content: `别处写的\n${UNCHANGED}` });
      await expectWords(first ? [b, a] : [a, b], ['n'], '只送到旧服务器', '后来写的', '别处写的');
    },
  );

  it.each([0, 1])('keeps at a new server a new title here and new words there (%i)', async (order) => {
    const [a, b] = [await createDevice('a', dav.account), await createDevice('b', dav.account)];
    a.write('n', { title: '计划', content: UNCHANGED });
    await syncInTurn(a, b);
    const changes = [
      () => a.write('n', { title: '新计划', is_pinned: 1 }),
      () => b.write('n', { content: `${UNCHANGED}\n新的话` }),
    ];
    // Each write gets a later time than the one before, so the order decides whose version is
    // newer. Taking the newer note whole would lose the title in one order and the words in the
    // other.
    for (const change of order ? changes.reverse() : changes) change();
    for (const device of [a, b]) {
      forgetSyncState(device.folder);
      device.restart({ rootPath: '/New/' });
    }
    await syncInTurn(b, a);
    const both = { title: '新计划', is_pinned: 1, content: `${UNCHANGED}\n新的话` };
    for (const device of [a, b]) expect(device.note('n')).toMatchObject(both);
  });
});
