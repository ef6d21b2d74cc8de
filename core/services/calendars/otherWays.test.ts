import { afterAll, afterEach, beforeAll, describe, expect, it, vi } from 'vitest';
import { HOUR_MS } from '../../../common/durations';
import {
  CALDAV_LOGIN,
  type CalDAVServer,
  OtherCalendarProgram,
  startXandikos,
} from '../../../tests/support/peers/caldavServer';
import { useWebDav } from '../../../tests/support/peers/useWebDav';
import { WEBDAV_SERVERS } from '../../../tests/support/peers/webdavServer';
import { useTestPages } from '../../ipc/testPages';
import { CalDAVSyncService } from '../caldav/CalDAVSyncService';
import { createDevice, syncInTurn, type TestDevice } from '../sync/testDevices';

const dav = useWebDav(WEBDAV_SERVERS[0]);
const pages = useTestPages(() => {
  // Both computers live in one process, which has one desktop.
  vi.spyOn(pages.recording.channels, 'handle').mockImplementation(() => {});
});

afterEach(() => void vi.useRealTimers());

/**
 * Stored times count whole seconds. With an old date, a change made later in the test is clearly
 * the newer one.
 */
const EARLIER = { created_at: '2025-01-01 08:00:00', updated_at: '2025-01-01 08:00:00' } as const;
const titles = ({ todos }: TestDevice) =>
  todos
    .findAll()
    .map(({ content }) => content)
    .sort();

describe('todos of two computers that go by a calendar for a while', () => {
  let server: CalDAVServer;
  beforeAll(async () => {
    server = await startXandikos();
  });
  afterAll(() => server.stop());

  it('are the same ones by WebDAV, and by the calendar again', async () => {
    // Only the date is faked: real timers go on, so that waiting for the servers still works.
    vi.useFakeTimers({ toFake: ['Date'] });
    const calendarUrl = `${server.calendarHome}both/`;
    const other = await OtherCalendarProgram.makeCalendar(calendarUrl);
    const [a, b] = [await createDevice('a', dav.account), await createDevice('b', dav.account)];
    const services = [a, b].map(({ todos, settings }) => new CalDAVSyncService(todos, settings));
    for (const service of services) {
      const way = { syncInterval: '30', syncDirection: 'bidirectional', enabled: true };
      await service.saveConfig({ ...CALDAV_LOGIN, ...way, serverUrl: server.serverUrl, calendarUrl });
      service.stopAutoSync();
    }
    const syncCalendars = async () => {
      // Two rounds, in the order a, b, a, b: what b uploads in the first can reach a only in the
      // second.
      for (const service of [...services, ...services]) {
        vi.setSystemTime(Date.now() + HOUR_MS);
        expect((await service.syncNow()).errors).toEqual([]);
      }
    };
    const expectSame = (...expected: readonly string[]) => {
      expect([titles(a), titles(b)]).toEqual([expected, expected]);
      expect(b.state().todos).toEqual(a.state().todos);
    };

    // A todo has another row on each of them.
    b.todos.hardDelete(b.todos.create({ content: 'row' }).id);
    a.todos.create({ content: 'before' });
    const { sync_id: trashed } = a.todos.create({ content: 'trashed', ...EARLIER });
    await syncInTurn(a, b);
    b.todos.softDelete(b.todoId(trashed));
    const daily = { content: 'water', due_date: '2025-01-04', repeat_type: 'daily' } as const;
    const italic = { description: '大杯，*下午*' } as const;
    const { sync_id } = a.todos.create({ ...daily, ...italic, tags: 'home', ...EARLIER });
    const { sync_id: letter } = a.todos.create({ content: 'write', description: 'A&lt;B', ...EARLIER });
    const gone = b.todos.create({ content: 'deleted', ...EARLIER });
    await other.writeTodo('phone.ics', 'UID:phone', 'SUMMARY:phone');
    await syncCalendars();
    expect(titles(b)).toEqual(['before', 'deleted', 'phone', 'water', 'write']);
    // It came to b through the calendar, yet under the same `sync_id`, by which WebDAV can then
    // match the two copies.
    expect(b.todos.findBySyncId(sync_id)).toMatchObject({ content: 'water', ...italic });
    b.todos.update(b.todoId(sync_id), { is_important: 1 });
    b.todos.softDelete(gone.id);

    await syncInTurn(a, b);
    expectSame('before', 'phone', 'water', 'write');
    // Once, though the calendar has made other signs of it.
    expect(a.todos.findBySyncId(letter)?.description).toBe('A\\<B');
    expect(a.todos.findBySyncId(sync_id)).toMatchObject({ ...daily, tags: 'home', is_important: 1 });
    // With nothing changed since, another turn must write nothing, or the computers would keep
    // answering each other's writes.
    dav.proxy.reset();
    await syncInTurn(a, b);
    expect(dav.proxy.writes()).toEqual([]);

    b.todos.create({ content: 'between' });
    await syncInTurn(a, b);
    await syncCalendars();
    expect([titles(a), titles(b)]).toEqual(Array(2).fill(['before', 'between', 'phone', 'water', 'write']));
    const items = [...(await other.readAll()).values()].flat().filter((line) => line.startsWith('SUMMARY:'));
    const all = ['before', 'between', 'deleted', 'phone', 'trashed', 'water', 'write'];
    expect(items.map((line) => line.slice(8)).sort()).toEqual(all);
  });
});
