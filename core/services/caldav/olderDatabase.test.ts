/*
 * Lets two databases with a common past sync with one calendar, on Radicale and on Xandikos. A
 * computer is built either empty or from a backup of another one, so the copy grows stale as soon
 * as the live one changes and syncs. In the first test the stale copy has to take over what is
 * newer, and its titles are compared with the items that a second program reads. The second test
 * wants the reverse: a restored row has to win over a newer item.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, beforeAll, describe, expect, it, onTestFinished, vi } from 'vitest';
import {
  CALDAV_LOGIN,
  type CalDAVServer,
  OtherCalendarProgram,
  startCalDAVServer,
  startXandikos,
} from '../../../tests/support/peers/caldavServer';
import { DatabaseManager } from '../../dao/DatabaseManager';
import { SettingDAO } from '../../dao/SettingDAO';
import { TodoDAO } from '../../dao/TodoDAO';
import { useTestPages } from '../../ipc/testPages';
import { settleOutwardServices } from '../backup/outwardServices';
import { CalDAVSyncService } from './CalDAVSyncService';

/**
 * Far older than any change made while a test runs, so a row with this time counts as stale beside
 * one that was changed without naming a time.
 */
const LONG_AGO = '2025-01-01 00:00:00';
const pages = useTestPages(() => {
  vi.spyOn(pages.recording.channels, 'handle').mockImplementation(() => {});
});

describe.each([
  ['Radicale', startCalDAVServer],
  ['Xandikos', startXandikos],
])('an older copy of the database, on %s', (_name, start) => {
  let server: CalDAVServer;
  beforeAll(async () => {
    server = await start();
  });
  afterAll(() => server.stop());

  it.each([
    ['before the calendar was connected', 'bidirectional'],
    ['before the calendar was connected', 'download'],
    ['from a computer that got its todos in another way', 'bidirectional'],
    ['after it was connected', 'bidirectional'],
    ['after it was connected', 'download'],
  ])('%s, doubles and reverts nothing (%s)', async (moment, syncDirection) => {
    // All cases share one server, so each needs a calendar of its own. The lengths of the three
    // moments differ (33, 49 and 22), which gives names such as 33bidirectional.
    const calendarUrl = `${server.calendarHome}${moment.length}${syncDirection}/`;
    const other = await OtherCalendarProgram.makeCalendar(calendarUrl);
    const connect = async ({ service }: Computer, direction = 'bidirectional') => {
      const way = { syncInterval: '30', syncDirection: direction, enabled: true };
      await service.saveConfig({ ...CALDAV_LOGIN, ...way, serverUrl: server.serverUrl, calendarUrl });
      // Leaves syncing to the explicit calls below, as one in between would upset the order that
      // the cases depend on.
      service.stopAutoSync();
    };
    const sync = async ({ service }: Computer) => expect((await service.syncNow()).errors).toEqual([]);

    const live = await startComputer();
    for (const content of ['same', 'old']) live.todos.create({ content, updated_at: LONG_AGO });
    if (moment.startsWith('after')) {
      await connect(live);
      await sync(live);
      // These two changes stay unsent until the copy is made. It therefore has one row without an
      // item, and one whose text differs from its item.
      live.todos.create({ content: 'not sent yet', updated_at: LONG_AGO });
      const { id = 0 } = live.find('old') ?? {};
      live.todos.update(id, { content: 'old, not sent yet', updated_at: LONG_AGO });
    }
    const copy = await startComputer(live);
    if (moment.startsWith('from')) copy.manager.getDatabase().exec('UPDATE todos SET id = id + 100');

    await connect(live);
    await sync(live);
    for (const title of ['old', 'not sent yet']) {
      // Finds "old" as well as "old, not sent yet". Where the calendar wasn't connected before the
      // copy, there is no "not sent yet", and that title is passed over.
      const todo = live.todos.findAll().find(({ content }) => content.startsWith(title));
      if (todo) live.todos.update(todo.id, { content: `new ${title}` });
    }
    live.todos.create({ content: 'later' });
    await sync(live);
    const newest = live.titles();

    await connect(copy, syncDirection);
    await sync(copy);
    // The second pass shows whether the first one left something behind that would be doubled or
    // reverted later.
    await sync(copy);
    expect(copy.titles()).toEqual(newest);
    const items = [...(await other.readAll()).values()].flat().filter((line) => line.startsWith('SUMMARY:'));
    expect(items.map((line) => line.slice(8)).sort()).toEqual(newest);
    if (syncDirection !== 'bidirectional') return;

    // Both go on, as after a move to another computer. The rows of the new todos have the same number.
    live.todos.create({ content: 'from the first computer' });
    copy.todos.create({ content: 'from the copy' });
    for (const computer of [live, copy, live]) await sync(computer);
    const all = [...newest, 'from the copy', 'from the first computer'].sort();
    expect([live.titles(), copy.titles()]).toEqual([all, all]);
  });

  it('brings what a restored backup has to the calendar', async () => {
    const calendarUrl = `${server.calendarHome}restored/`;
    const other = await OtherCalendarProgram.makeCalendar(calendarUrl);
    const live = await startComputer();
    const { id } = live.todos.create({ content: 'good', updated_at: LONG_AGO });
    const account = { ...CALDAV_LOGIN, serverUrl: server.serverUrl, calendarUrl };
    await live.service.saveConfig({
      ...account,
      syncDirection: 'bidirectional',
      syncInterval: '30',
      enabled: true,
    });
    live.service.stopAutoSync();
    await live.service.syncNow();
    // The backup knows only "good". What follows on the live computer, "bad" and "later", reaches
    // the calendar but not this database.
    const restored = await startComputer(live);
    live.todos.update(id, { content: 'bad' });
    const later = live.todos.create({ content: 'later' });
    await live.service.syncNow();
    restored.todos.create({ content: 'next' });
    // Another computer has sent it back.
    restored.todos.create({ content: 'later', sync_id: later.sync_id, created_at: later.created_at });

    // Must come before the first sync. The restored "good" has the older time, and still has to
    // replace "bad" in the calendar.
    settleOutwardServices(restored.settings, live.settings);
    const service = new CalDAVSyncService(restored.todos, restored.settings);
    for (const _ of ['first', 'second']) expect((await service.syncNow()).errors).toEqual([]);
    expect(restored.titles()).toEqual(['good', 'later', 'next']);
    const items = [...(await other.readAll()).values()].flat().filter((line) => line.startsWith('SUMMARY:'));
    expect(items.sort()).toEqual(['SUMMARY:good', 'SUMMARY:later', 'SUMMARY:next']);
  });
});

type Computer = Awaited<ReturnType<typeof startComputer>>;

/** With a copy of another one's database, as a backup is. */
async function startComputer(source?: { readonly manager: DatabaseManager }) {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-calendar-'));
  const manager = new DatabaseManager();
  const file = path.join(folder, 'zezar.db');
  await source?.manager.backup(file);
  await manager.initialize(file);
  // Belongs to the running test, so a computer can only be started inside one. The database is
  // closed first, since Windows doesn't delete a file that is still open.
  onTestFinished(() => {
    manager.close();
    rmSync(folder, { recursive: true, force: true });
  });
  const todos = new TodoDAO(manager);
  const find = (title: string) => todos.findAll().find(({ content }) => content === title);
  const titles = () =>
    todos
      .findAll()
      .map(({ content }) => content)
      .sort();
  const settings = new SettingDAO(manager);
  return { manager, todos, settings, find, titles, service: new CalDAVSyncService(todos, settings) };
}
