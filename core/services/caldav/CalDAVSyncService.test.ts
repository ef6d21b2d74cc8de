import { randomBytes } from 'node:crypto';
import { createServer } from 'node:http';
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { localDay } from '../../../common/dueDay';
import { DAY_MS } from '../../../common/durations';
import { describeInTimeZones } from '../../../common/testTimeZones';
import type { CalDAVConfig } from '../../../common/types/todos/calendar';
import { findFreePort, listenOnFreePort } from '../../../tests/support/freePort';
import {
  CALDAV_LOGIN,
  type CalDAVServer,
  OtherCalendarProgram,
  startCalDAVServer,
} from '../../../tests/support/peers/caldavServer';
import { type FaultyProxy, startFaultyProxy } from '../../../tests/support/peers/faultyProxy';
import { startNginx } from '../../../tests/support/peers/nginx';
import { SettingDAO } from '../../dao/SettingDAO';
import { TodoDAO } from '../../dao/TodoDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { useTestPages } from '../../ipc/testPages';
import { SystemNetwork } from '../../shell/desktop/Network';
import { RepeatUtils } from '../../utils/repeatUtils';
import { CalDAVSyncService } from './CalDAVSyncService';

const manager = useTestDatabase();
const todos = new TodoDAO(manager);
const settings = new SettingDAO(manager);
let service: CalDAVSyncService;
/**
 * The service is made in this callback and kept in a variable of the file, which restart replaces
 * later. Tests must therefore read the variable when they need it and not keep a copy from before
 * a restart.
 */
const pages = useTestPages(() => {
  service = new CalDAVSyncService(todos, settings);
});
let server: CalDAVServer;
let proxy: FaultyProxy;
let other: OtherCalendarProgram;
let config: CalDAVConfig;
let calendarCount = 0;

beforeAll(async () => {
  server = await startCalDAVServer();
  proxy = await startFaultyProxy(server.serverUrl);
});
afterAll(() => Promise.all([server.stop(), proxy.stop()]));
// The faults and requests of the test before are cleared first. The calendar has to exist on the
// server before the settings name it, and they name it by the address of the proxy, so that
// proxy.requests and proxy.writes show what the service does.
beforeEach(async () => {
  proxy.reset();
  const place = `me/todo${++calendarCount}/`;
  other = await OtherCalendarProgram.makeCalendar(server.serverUrl + place);
  const addresses = { serverUrl: proxy.baseUrl, calendarUrl: proxy.baseUrl + place };
  config = {
    ...CALDAV_LOGIN,
    ...addresses,
    enabled: true,
    syncInterval: '30',
    syncDirection: 'bidirectional',
  };
  await service.saveConfig(config);
});
afterEach(() => {
  service.stopAutoSync();
  vi.useRealTimers();
});

/**
 * Stands for a new start of the program: the new service shares just the database with the old
 * one, so whatever it still knows must have been stored. The timers of the old one are stopped
 * first, or both would sync. Handlers that the new one registers are ignored, as those of the
 * first are in place.
 */
function restart(webDavCarriesTodos?: () => boolean): void {
  service.stopAutoSync();
  vi.spyOn(pages.recording.channels, 'handle').mockImplementation(() => {});
  service = new CalDAVSyncService(todos, settings, webDavCarriesTodos);
}

/**
 * Replaces the fetch of the recording shell by that of the SystemNetwork, for the tests that
 * depend on how it limits an answer or reports a lost connection. Without bind, the method would
 * run with the wrong "this".
 */
function askAsTheProgram(): void {
  const network = new SystemNetwork({});
  vi.spyOn(pages.recording.shell.network, 'fetch').mockImplementation(network.fetch.bind(network));
}

const titles = () => todos.findAll().map(({ content }) => content);
/**
 * Whole lines as they stand in the items, so expectations include the name "SUMMARY:" and the
 * escaping of commas and semicolons.
 */
const titlesOnServer = async () => (await other.read()).filter((line) => line.startsWith('SUMMARY'));
const idOf = (title: string) => todos.findAll().find(({ content }) => content === title)?.id ?? 0;

describe('the account', () => {
  it.each(['caldav_server_url', 'caldav_calendar_url'])(
    'gives nothing to a %s that came from outside',
    async (key) => {
      // A second proxy before the same server: it would answer properly if it were asked. That it
      // records no request therefore shows that the service held back, and not that the address
      // was dead.
      const stranger = await startFaultyProxy(server.serverUrl);
      todos.create({ content: 'private' });
      await service.syncNow();
      // Written past saveConfig, as a value would arrive that the user never entered here.
      settings.set(key, stranger.baseUrl);
      const told = { enabled: true, error: expect.stringContaining('另一台电脑') };
      expect(await service.getSyncStatus()).toMatchObject(told);
      await expect(service.syncNow()).rejects.toThrow('另一台电脑');
      expect([stranger.requests, (await service.getConfig()).password]).toEqual([[], '']);

      // A switch saves back what it has read.
      await service.saveConfig(await service.getConfig());
      await expect(service.syncNow()).rejects.toThrow('CalDAV 未配置或未启用');
      // The user enters the account again, in a form that doesn't show the calendar's address.
      const { serverUrl, password } = config;
      await service.saveConfig({ ...(await service.getConfig()), serverUrl, password });
      // Whether this run succeeds doesn't matter, and it may differ between the two keys. What
      // counts is that even a newly entered password doesn't reach the stranger.
      await Promise.allSettled([service.syncNow()]);
      expect(stranger.requests).toEqual([]);
      await stranger.stop();
    },
  );

  it('lists the calendars that take todos', async () => {
    await OtherCalendarProgram.makeEventCalendar(`${server.calendarHome}events/`);
    const { connected, calendars } = await service.testConnection(config);
    const urls = calendars.map(({ url }) => url);
    expect([connected, urls.includes(config.calendarUrl)]).toEqual([true, true]);
    expect(urls).not.toContain(`${proxy.baseUrl}me/events/`);
    // Of thousands, each would be asked.
    expect(proxy.requests.filter(({ method }) => method === 'REPORT')).toEqual([]);
  });

  it('explains a wrong password, a silent address and a wrong one', async () => {
    await expect(service.testConnection({ ...config, password: 'no' })).rejects.toThrow(/^认证失败/);
    // The port was free a moment ago, so nobody listens there and the connection is refused at
    // once. The user gets the same explanation as for a server that never answers.
    const serverUrl = `http://127.0.0.1:${await findFreePort()}/`;
    await expect(service.testConnection({ ...config, serverUrl })).rejects.toThrow(/^连接超时/);
    await expect(service.testConnection({ ...config, serverUrl: 'caldav.example' })).rejects.toThrow(
      'https://',
    );
    proxy.fail({ times: Number.POSITIVE_INFINITY }, 'hang');
    const startLimit = AbortSignal.timeout;
    // Shortens just the first time limit to 100 ms, so that the hanging server is given up
    // quickly. Later limits are the real ones again.
    vi.spyOn(AbortSignal, 'timeout').mockImplementationOnce(() => startLimit(100));
    await expect(service.testConnection(config)).rejects.toThrow(/^连接超时/);
    // The status 207 is a success by its number, and still has to be explained as an address
    // without a calendar service when no account can be found through it.
    for (const [status, explanation] of [
      [404, '服务器地址不正确或日历不存在'],
      [405, '没有日历服务'],
      [207, '没有日历服务'],
      [503, '稍后再试'],
    ] as const) {
      proxy.reset();
      proxy.fail({ times: Number.POSITIVE_INFINITY }, status);
      await expect(service.testConnection(config)).rejects.toThrow(explanation);
    }
  });

  it('refuses a list that would hold up everybody', async () => {
    // Each "<response/>" takes 11 bytes, so 900,000 of them make 9.9 million, beyond the 8 * 2 **
    // 20 = 8,388,608 that CalDAVClient accepts for a list.
    const list = `<multistatus xmlns="DAV:">${'<response/>'.repeat(900_000)}</multistatus>`;
    const flood = createServer((_, response) =>
      response.writeHead(207, { 'content-type': 'text/xml' }).end(list),
    );
    const serverUrl = `http://127.0.0.1:${await listenOnFreePort(flood)}/`;
    // Closing alone waits for open connections, and a client that has stopped reading in the
    // middle may leave one.
    onTestFinished(() => void flood.close().closeAllConnections());
    askAsTheProgram();
    await expect(service.testConnection({ ...config, serverUrl })).rejects.toThrow('回复过大');
  });

  it.each([
    // Behind a proxy that ends TLS, servers take themselves for "http".
    ['its own host without TLS', '127.0.0.1', true, /^https:/],
    ['a stranger', 'localhost', false, /另一台服务器.*没有发送/],
  ])('keeps the password to itself when the server leads to %s', async (_, host, hasCalendars, outcome) => {
    // Makes Node accept the certificate of the local nginx without verifying it. The variable
    // holds for the whole process, so it is taken back when the test ends.
    vi.stubEnv('NODE_TLS_REJECT_UNAUTHORIZED', '0');
    onTestFinished(() => void vi.unstubAllEnvs());
    const listener = await startFaultyProxy(server.serverUrl);
    // Both names lead to this machine, but a client that compares hosts sees "localhost" as
    // another server than 127.0.0.1. In the first case only the scheme and the port differ, and
    // the calendars are then found under https at the original port.
    const leak = listener.baseUrl.replace('127.0.0.1', host);
    const port = await findFreePort();
    const nginx = await startNginx(
      port,
      `location = /.well-known/caldav { return 301 ${leak}; }
       location / { ${hasCalendars ? `proxy_pass ${server.serverUrl}` : 'return 404'}; }`,
    );
    onTestFinished(async () => void (await Promise.all([nginx.stop(), listener.stop()])));

    // Success and failure both become a string, the address of the first calendar or the message,
    // so one pattern per case can check either outcome.
    const found = await service.testConnection({ ...config, serverUrl: `https://127.0.0.1:${port}` }).then(
      ({ calendars }) => calendars[0]?.url,
      (error: Error) => error.message,
    );
    expect(found).toMatch(outcome);
    // Counts in both cases: neither the plain address on the same host nor the stranger may be
    // asked for anything, since a request could carry the login.
    expect(listener.requests).toEqual([]);
  });

  it('keeps the password encrypted, also while the keyring is closed, and says so', async () => {
    const { program, shell } = pages.recording;
    const key = randomBytes(32);
    program.platform = 'linux';
    shell.secureStorage.unlock(key);
    await service.saveConfig(config);
    expect(settings.get('caldav_password')?.value).toMatch(/^enc:v1:/);
    expect(await pages.ask('caldav:get-config')).toEqual({ success: true, data: config });

    // Without a key the stored password cannot be decrypted. The new service has to read it from
    // the database and shows it as empty, which must not be taken for a password that the user has
    // cleared.
    shell.secureStorage.unlock(undefined);
    restart();
    const read = await service.getConfig();
    expect(read).toEqual({ ...config, password: '' });
    const server = { serverUrl: 'https://other.example', calendarUrl: 'https://other.example/todo/' };
    // The address goes to another server and back while the password can't be read. Saving the
    // empty one that was shown must not wipe the stored one: once the keyring opens again, the run
    // below succeeds with it.
    await service.saveConfig({ ...read, ...server });
    await service.saveConfig(read);
    expect((await service.getSyncStatus()).error).toContain('密钥环');
    await expect(service.syncNow()).rejects.toThrow('密钥环');

    shell.secureStorage.unlock(key);
    restart();
    expect((await service.syncNow()).errors).toEqual([]);
    shell.secureStorage.unlock(undefined);
    // This time the other address is the last one saved. The stored password belongs to the
    // earlier server, so it must not come back for this one when the keyring opens.
    await service.saveConfig({ ...read, ...server });
    shell.secureStorage.unlock(key);
    expect((await service.getConfig()).password).toBe('');
  });

  it('follows what was saved last', async () => {
    await service.syncNow();
    // The run before succeeded with the right password. That this one fails shows that no
    // connection or login of an earlier configuration is used again.
    await service.saveConfig({ ...config, password: 'no' });
    await expect(service.syncNow()).rejects.toThrow(/^认证失败/);
    expect((await service.getSyncStatus()).error).toMatch(/^认证失败/);
    expect(await pages.ask('caldav:save-config', { ...config, enabled: false })).toEqual({ success: true });
    expect(await pages.ask('caldav:sync')).toEqual({ success: false, error: 'CalDAV 未配置或未启用' });
  });

  it.each([
    ['5', 5],
    ['soon', 30],
    ['0', 30],
  ])('resumes the interval %s after a start', async (syncInterval, minutes) => {
    await service.saveConfig({ ...config, syncInterval });
    restart();
    vi.useFakeTimers();
    // Failing runs show that an error doesn't end the schedule. The clock is faked before
    // initialize, which starts the interval, or the timer would be a real one.
    const sync = vi.spyOn(service, 'syncNow').mockRejectedValue(new Error('offline'));
    await service.initialize();
    // Stops one millisecond before the third run. For 5 minutes that is 899,999 ms, with runs due
    // at 300,000 and 600,000, so two calls prove the length of the interval. Text and zero fall
    // back to 30 minutes.
    await vi.advanceTimersByTimeAsync(3 * minutes * 60_000 - 1);
    expect(sync).toHaveBeenCalledTimes(2);
  });
});

describe('the program', () => {
  it('fetches soon after its start, or once the network is there', async () => {
    await other.writeTodo('theirs.ics', 'UID:theirs', 'SUMMARY:浇花');
    restart();
    await service.initialize();
    askAsTheProgram();
    proxy.fail({ times: Number.POSITIVE_INFINITY }, 'drop');
    // Just these two are faked, so that the waits of the service can be skipped while the requests
    // themselves take their real course. That is why the results are polled for and not expected
    // at once.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    service.catchUp();
    await vi.advanceTimersByTimeAsync(1000);
    await expect.poll(async () => (await service.getSyncStatus()).error).toContain('网络');
    expect(titles()).toEqual([]);
    proxy.reset();
    // The first attempt has failed, and nothing but time passes here: the service has to try again
    // by itself within 10 seconds.
    await vi.advanceTimersByTimeAsync(10_000);
    await expect.poll(titles).toEqual(['浇花']);
  });

  it('sends at its end what the calendar lacks, and asks for nothing otherwise', async () => {
    // Nobody keeps the controller, so this signal never aborts and finish may take the time it
    // needs.
    const awaited = new AbortController().signal;
    const { id } = todos.create({ content: '买菜' });
    await service.finish(awaited);
    expect(await titlesOnServer()).toEqual(['SUMMARY:买菜']);
    await other.writeTodo('theirs.ics', 'UID:theirs', 'SUMMARY:浇花');
    await service.syncNow();
    // Emptied in place, because the proxy goes on adding to the same array. What follows then
    // shows the requests of finish alone: none while here and there agree, and a write again after
    // the next change.
    proxy.requests.length = 0;
    await service.finish(awaited);
    expect(proxy.requests).toEqual([]);
    todos.update(id, { is_completed: 1 });
    await service.finish(awaited);
    expect(await other.read()).toContain('STATUS:COMPLETED');
  });

  it('ends as soon as somebody waits for that, whatever the server does', async () => {
    todos.create({ content: '买菜' });
    proxy.fail({ times: Number.POSITIVE_INFINITY }, 'hang');
    const awaited = new AbortController();
    const finished = service.finish(awaited.signal);
    // Aborting before a request is under way would prove little. Once one hangs at the proxy,
    // finish can end only by giving it up, or the test runs into its time limit.
    await expect.poll(() => proxy.requests.length).toBeGreaterThan(0);
    awaited.abort();
    await finished;
    expect(await titlesOnServer()).toEqual([]);
  });
});

describe('todos made here', () => {
  it('go out once, without subtasks, and are untouched by their way back', async () => {
    // Chosen for what can go wrong on the way: characters that iCalendar escapes, a line break of
    // two characters, a control character, an emoji, and times long past that a careless run would
    // replace by the present.
    const todo = todos.create({
      content: '买菜, 做饭; <a & b>',
      description: '一\r\n二 \\ \u0007😀',
      is_completed: 1,
      is_important: 1,
      is_urgent: 1,
      completed_at: '2025-01-02 03:04:05',
      updated_at: '2025-01-02 03:04:05',
    });
    todos.create({ content: 'subtask', parent_todo_id: todo.sync_id });
    expect(await service.syncNow()).toMatchObject({ localToRemote: 1, remoteToLocal: 1 });
    restart();
    await service.syncNow();

    expect(await titlesOnServer()).toEqual(['SUMMARY:买菜\\, 做饭\\; <a & b>']);
    expect(await other.read()).toEqual(
      expect.arrayContaining(['STATUS:COMPLETED', 'PRIORITY:1', 'CATEGORIES:URGENT']),
    );
    expect(todos.findAll()).toEqual([todo]);
    expect(pages.pushed('todo:changed')).toEqual([]);
    expect(await service.getSyncStatus()).toMatchObject({ mappingCount: 1, lastSync: expect.any(String) });
  });

  it('describe themselves there without the marks of Markdown, and keep these here', async () => {
    // The text holds 2\*3\*4, and the server gets 2*3*4. The second run reads that plain form back
    // and must not mistake it for an edit from elsewhere, which would lose the backslashes.
    const todo = todos.create({ content: 'wood', description: '2\\*3\\*4' });
    await service.syncNow();
    await service.syncNow();
    expect(await other.read()).toContain('DESCRIPTION:2*3*4');
    expect(todos.findAll()).toEqual([todo]);
  });

  // After some of these faults the server may have stored the item although the run counts it as
  // not sent. The next run comes from a new service, which has to arrive at one item in any case,
  // neither sending a second nor taking the first for a foreign one.
  it.each(['lose-reply', 'drop', 504, 507] as const)(
    'get one item when the first write meets %s',
    async (fault) => {
      todos.create({ content: 'once' });
      proxy.fail({ method: 'PUT' }, fault);
      expect((await service.syncNow()).localToRemote).toBe(0);
      restart();
      expect((await service.syncNow()).localToRemote).toBe(1);
      expect([titles(), await titlesOnServer()]).toEqual([['once'], ['SUMMARY:once']]);
    },
  );

  it('keep an edit that the server refused, and one made during the run', async () => {
    const { id } = todos.create({ content: 'first' });
    await service.syncNow();
    todos.update(id, { content: 'refused' });
    const { lastSync } = await service.getSyncStatus();
    proxy.fail({ method: 'PUT' }, 403);
    const errors = [expect.stringMatching(/refused.*403/)];
    expect(await service.syncNow()).toMatchObject({ localToRemote: 0, errors });
    expect(await service.getSyncStatus()).toMatchObject({ lastSync, error: errors[0] });
    expect(titles()).toEqual(['refused']);

    // Given a function, the proxy calls it when the second REPORT of the run comes by. The edit
    // thus falls into a run that has already begun: the server gets the text from the start,
    // "refused", while "meanwhile" must survive here.
    proxy.fail({ method: 'REPORT', skip: 1 }, () => todos.update(id, { content: 'meanwhile' }));
    await service.syncNow();
    expect([titles(), await titlesOnServer()]).toEqual([['meanwhile'], ['SUMMARY:refused']]);
    expect((await service.getSyncStatus()).error).toBeNull();
  });

  it('by an earlier version keep what other programs add, and are written anew only once', async () => {
    const { id } = todos.create({ content: 'ours', due_date: '2025-11-12' });
    const name = 'Zezar-todo-1-1@zezar.ics';
    settings.set('caldav_sync_mappings', JSON.stringify({ [`todo_${id}`]: name.slice(0, -4) }));
    await other.writeTodo(
      name,
      `UID:${name.slice(0, -4)}`,
      'SUMMARY:old',
      'DUE:20251112T080000',
      'X-THEIRS:1',
    );
    todos.update(id, { is_important: 1 });
    restart();
    await service.syncNow();
    await service.syncNow();
    expect(await other.read(name)).toEqual(
      expect.arrayContaining(['SUMMARY:ours', 'DUE;VALUE=DATE:20251112', 'X-THEIRS:1']),
    );
    // Two runs make a single write: after the item has been rewritten with its due day as a plain
    // date, the next run has to find nothing to do.
    expect([titles(), proxy.writes().length]).toEqual([['ours'], 1]);
  });

  it('by an earlier version are recognised by a database that is older than them', async () => {
    const { id } = todos.create({ content: 'ours' });
    const uid = `Zezar-todo-${id}-1700000000000@zezar.example`;
    await other.writeTodo('a.ics', `UID:${uid}`, 'SUMMARY:ours');
    await other.writeTodo('b.ics', `UID:${uid.replace('00@', '01@')}`, 'SUMMARY:of another computer');
    await service.syncNow();
    expect([titles().sort(), (await titlesOnServer()).sort()]).toEqual([
      ['of another computer', 'ours'],
      ['SUMMARY:of another computer', 'SUMMARY:ours'],
    ]);
  });

  it.each(['bidirectional', 'download'])(
    'that repeat are done for a day when their item is ticked elsewhere (%s)',
    async (syncDirection) => {
      const yesterday = localDay(new Date(Date.now() - DAY_MS));
      const { id } = todos.create({ content: 'water', due_date: yesterday, repeat_type: 'daily' });
      await service.syncNow();
      await service.saveConfig({ ...config, syncDirection });
      const [[name] = ['']] = [...(await other.readAll())];
      // Noon of yesterday on the local clock, as UTC in the short form of iCalendar: the pattern
      // drops hyphens, colons and milliseconds, so 2025-01-02T12:00:00.000Z would become
      // 20250102T120000Z.
      const time = new Date(`${yesterday}T12:00:00`).toISOString().replace(/[-:]|\.\d+/g, '');
      await other.change(name, 'STATUS:NEEDS-ACTION', `STATUS:COMPLETED\r\nCOMPLETED:${time}`);
      await service.syncNow();
      await service.syncNow();
      const today = localDay(new Date());
      const done = { is_completed: 0, due_date: today, completions: JSON.stringify([yesterday]) };
      expect(todos.findById(id)).toMatchObject(done);
      // When only downloading, nothing is written back and the item stays ticked on the server, so
      // what follows applies to both directions together.
      if (syncDirection === 'download') return;
      const next = ['STATUS:NEEDS-ACTION', `DUE;VALUE=DATE:${today.replaceAll('-', '')}`];
      expect(await other.read(name)).toEqual(expect.arrayContaining(next));
      expect(await other.read(name)).not.toContain(`COMPLETED:${time}`);
    },
  );

  it('that repeat are done for the day of their item when it is ticked ahead of it', async () => {
    const [today, tomorrow, next] = [0, 1, 2].map((days) => localDay(new Date(Date.now() + days * DAY_MS)));
    const { id } = todos.create({ content: 'water', due_date: tomorrow, repeat_type: 'daily' });
    await service.syncNow();
    const [[name] = ['']] = [...(await other.readAll())];
    const time = new Date(`${today}T12:00:00`).toISOString().replace(/[-:]|\.\d+/g, '');
    await other.change(name, 'STATUS:NEEDS-ACTION', `STATUS:COMPLETED\r\nCOMPLETED:${time}`);
    for (let run = 0; run < 2; run++) await service.syncNow();
    expect(todos.findById(id)).toMatchObject({ due_date: next, completions: JSON.stringify([tomorrow]) });
    expect(await other.read(name)).toContain(`DUE;VALUE=DATE:${next?.replaceAll('-', '')}`);
  });

  it('that repeat take the tick of a program that keeps nothing of ours, also when they were moved meanwhile', async () => {
    // Months count from 0 here, so this is the 29th of September 2026. Just the date is faked, and
    // the timers that the requests need keep running.
    vi.useFakeTimers({ now: new Date(2026, 8, 29, 9), toFake: ['Date'] });
    const { id } = todos.create({ content: 'rent', due_date: '2026-09-30', repeat_type: 'monthly' });
    todos.update(id, { completions: '["2026-08-31"]' });
    await service.syncNow();
    todos.update(id, { due_date: '2026-10-02' });
    const [[name] = ['']] = [...(await other.readAll())];
    await other.change(name, /X-ZEZAR-DONE-ON.*\r\n/, '');
    await other.change(name, 'STATUS:NEEDS-ACTION', 'STATUS:COMPLETED\r\nCOMPLETED:20260930T120000Z');
    vi.setSystemTime(new Date(2026, 8, 30, 22));
    for (let run = 0; run < 2; run++) await service.syncNow();
    // The completion from August and one for this tick. Three would mean that the second run had
    // counted the same tick again.
    expect(RepeatUtils.parseCompletions(todos.findById(id)?.completions)).toHaveLength(2);
  });

  it('go out whatever they say', async () => {
    todos.create({ content: 'supported-report-set' });
    expect((await service.syncNow()).errors).toEqual([]);
    expect(await titlesOnServer()).toEqual(['SUMMARY:supported-report-set']);
  });

  it('stay deleted', async () => {
    const { id } = todos.create({ content: 'gone' });
    await service.syncNow();
    todos.softDelete(id);
    expect((await service.syncNow()).remoteToLocal).toBe(0);
    expect(titles()).toEqual([]);
  });
});

describe.each(['their-name', 'theirs.ics'])("another program's item called %s", (name) => {
  const kept = [
    'RRULE:FREQ=WEEKLY',
    'PRIORITY:5',
    'BEGIN:VALARM',
    'ACTION:DISPLAY',
    'TRIGGER:-PT15M',
    'END:VALARM',
  ];
  beforeEach(async () => {
    // Berlin is one hour ahead of UTC in November, so the item is due at 08:00 UTC on the 12th.
    // The start lies two days earlier, which lets the tests see whether both dates move together.
    const times = ['DTSTART;TZID=Europe/Berlin:20251110T090000', 'DUE;TZID=Europe/Berlin:20251112T090000'];
    await other.writeTodo(name, 'UID:theirs', 'SUMMARY:浇花', 'CATEGORIES:home', ...times, ...kept);
    await service.syncNow();
  });

  it('becomes one todo, which follows it and writes nothing back', async () => {
    expect(todos.findAll()).toMatchObject([
      { due_date: '2025-11-12T08:00:00.000Z', is_important: 1, is_urgent: 0 },
    ]);
    expect(pages.pushed('todo:changed')).toHaveLength(2);
    await other.change(name, 'SUMMARY:浇花', 'SUMMARY:浇树\r\nSTATUS:COMPLETED');
    restart();
    await service.syncNow();
    await service.syncNow();
    expect(todos.findAll()).toMatchObject([{ content: '浇树', is_completed: 1 }]);
    expect(proxy.writes()).toEqual([]);
  });

  it('takes an edit at its own address and keeps the rest', async () => {
    todos.update(idOf('浇花'), { content: '施肥', is_urgent: 1, due_date: '2025-11-14T08:00:00.000Z' });
    // Both sides have changed the item since the last run, in different properties. The edit from
    // here goes out without overwriting the new description, which comes in as well.
    await other.change(name, 'PRIORITY', 'DESCRIPTION:theirs\r\nPRIORITY');
    restart();
    expect((await service.syncNow()).localToRemote).toBe(1);
    await service.syncNow();

    // The new time was set in UTC and is written in the zone that the item had before: 08:00 UTC
    // becomes 09:00 in Berlin.
    const due = 'DUE;TZID=Europe/Berlin:20251114T090000';
    const written = ['SUMMARY:施肥', 'CATEGORIES:URGENT,home', due, 'DESCRIPTION:theirs'];
    expect(await other.read(name)).toEqual(expect.arrayContaining([...written, ...kept]));
    expect(todos.findAll()).toMatchObject([{ content: '施肥', description: 'theirs' }]);
    expect(proxy.writes()).toHaveLength(1);
  });

  it('keeps what its program writes at the very moment', async () => {
    todos.update(idOf('浇花'), { content: '施肥' });
    // The item changes after the service has read it and just before its write arrives, so the
    // etag that the write carries is no longer the current one. The service has to read again and
    // join both edits without reporting an error.
    proxy.fail({ method: 'PUT' }, () => other.change(name, 'PRIORITY', 'DESCRIPTION:theirs\r\nPRIORITY'));
    expect((await service.syncNow()).errors).toEqual([]);
    expect(todos.findAll()).toMatchObject([{ content: '施肥', description: 'theirs' }]);
    expect(await other.read(name)).toEqual(expect.arrayContaining(['SUMMARY:施肥', 'DESCRIPTION:theirs']));
  });

  it('takes the time from here when its program writes the old one in another form later', async () => {
    // The old time of change makes the server's version look newer. Yet 09:00 in Berlin and 08:00
    // UTC are the same moment, so the other side hasn't moved the item, and the new date from here
    // has to win.
    todos.update(idOf('浇花'), { due_date: '2025-11-14T08:00:00.000Z', updated_at: '2025-01-01 00:00:00' });
    await other.change(name, 'DUE;TZID=Europe/Berlin:20251112T090000', 'DUE:20251112T080000Z');
    await service.syncNow();
    expect(todos.findAll()).toMatchObject([{ due_date: '2025-11-14T08:00:00.000Z' }]);
  });

  it('moves on to its next occurrence when it is ticked here, and so does its todo', async () => {
    todos.update(idOf('浇花'), { is_completed: 1 });
    await service.syncNow();
    await service.syncNow();
    const moved = ['DTSTART;TZID=Europe/Berlin:20251117T090000', 'DUE;TZID=Europe/Berlin:20251119T090000'];
    expect(await other.read(name)).toEqual(
      expect.arrayContaining([...moved, 'STATUS:NEEDS-ACTION', ...kept]),
    );
    expect(todos.findAll()).toMatchObject([{ is_completed: 0, due_date: '2025-11-19T08:00:00.000Z' }]);
    expect(proxy.writes()).toHaveLength(1);
  });

  it('keeps no date once that was taken away here, although its series has a start', async () => {
    todos.update(idOf('浇花'), { due_date: null });
    for (let run = 0; run < 2; run++) {
      await service.syncNow();
      expect(todos.findAll()).toMatchObject([{ due_date: null }]);
    }
  });

  it('skips no occurrence when one is ticked both there and here', async () => {
    // Changes the beginning of both dates, so that 20251110 becomes 20251120 and 20251112 becomes
    // 20251122, as if the other program had moved on already. The tick here was meant for the
    // 12th, so the item must stay at the 22nd and not go on to the 29th.
    await other.change(name, /(?<=DTSTART.*|DUE.*)2025111/g, '2025112');
    todos.update(idOf('浇花'), { is_completed: 1 });
    await service.syncNow();
    expect(await other.read(name)).toContain('DUE;TZID=Europe/Berlin:20251122T090000');
    expect(todos.findAll()).toMatchObject([{ is_completed: 0, due_date: '2025-11-22T08:00:00.000Z' }]);
  });

  it('keeps the rest also when the calendar has another address', async () => {
    const move = (url: string) => url.replace('127.0.0.1', 'localhost');
    await service.saveConfig({
      ...config,
      serverUrl: move(config.serverUrl),
      calendarUrl: move(config.calendarUrl),
    });
    await service.syncNow();
    expect(proxy.writes()).toEqual([]);
    todos.update(idOf('浇花'), { content: '施肥' });
    await service.syncNow();
    expect(await other.read(name)).toEqual(expect.arrayContaining(['SUMMARY:施肥', ...kept]));
    expect(titles()).toEqual(['施肥']);
  });

  it('goes to a calendar that is chosen later, and takes the changes back when the first one is chosen again', async () => {
    const place = `me/later${calendarCount}/`;
    // Kept because the variable is about to stand for the second calendar, and the first one is
    // read again at the end.
    const first = other;
    other = await OtherCalendarProgram.makeCalendar(server.serverUrl + place);
    await service.saveConfig({ ...config, calendarUrl: proxy.baseUrl + place });
    await service.syncNow();
    expect(await titlesOnServer()).toEqual(['SUMMARY:浇花']);

    todos.update(idOf('浇花'), { content: '施肥' });
    await service.syncNow();
    // The first calendar still holds the old title, with mappings from before the change. The new
    // service has to see the edit as newer and send it, and must not bring the old title back.
    await service.saveConfig(config);
    restart();
    await service.syncNow();
    expect(titles()).toEqual(['施肥']);
    expect(await first.read(name)).toEqual(expect.arrayContaining(['SUMMARY:施肥', ...kept]));
  });
});

describe('a run', () => {
  it.each([
    ['upload', 1, 0],
    ['download', 0, 1],
    ['sideways', 0, 0],
  ])('in the direction %s sends %i and takes %i', async (syncDirection, localToRemote, remoteToLocal) => {
    todos.create({ content: 'ours' });
    await other.writeTodo('a.ics', 'UID:a', 'SUMMARY:theirs');
    await other.writeTodo('b.ics', 'UID:without-title');
    await service.saveConfig({ ...config, syncDirection });
    expect(await service.syncNow()).toMatchObject({ localToRemote, remoteToLocal });
    expect([proxy.writes().length, titles().length]).toEqual([localToRemote, 1 + remoteToLocal]);
  });

  it('reads the rest when an item vanishes meanwhile or has a sharp name', async () => {
    for (const name of ['a', 'b', 'c#1'])
      await other.writeTodo(`${encodeURIComponent(name)}.ics`, `UID:${name}`, `SUMMARY:${name}`);
    // The item goes away between the first and the second REPORT. When a joint read fails over a
    // missing address, CalDAVClient halves the list: of three, 3 >> 1 = 1 is read alone and the
    // other two together, until the missing one gives nothing and the rest is there.
    proxy.fail({ method: 'REPORT', skip: 1 }, () => other.delete('a.ics'));
    expect((await service.syncNow()).errors).toEqual([]);
    expect(titles().sort()).toEqual(['b', 'c#1']);
    todos.update(idOf('c#1'), { content: 'sharp' });
    await service.syncNow();
    // Unescaped, the sharp would begin the fragment of the address and the write would go to "c".
    // The name therefore has to stay encoded as c%231.ics on the way back.
    expect(await other.read('c%231.ics')).toContain('SUMMARY:sharp');
  });

  it('says in words that its calendar is missing', async () => {
    await service.saveConfig({ ...config, calendarUrl: `${proxy.baseUrl}me/gone/` });
    await expect(service.syncNow()).rejects.toThrow('服务器地址不正确或日历不存在');
  });

  it('refuses while the todos travel through WebDAV, and says so', async () => {
    let isPaused = true;
    // Passed as a function, so the service asks anew each time. The refusal must come before any
    // request, and the error has to vanish as soon as the answer changes, without another run or a
    // restart.
    restart(() => isPaused);
    await expect(service.syncNow()).rejects.toThrow('WebDAV');
    expect((await service.getSyncStatus()).error).toContain('WebDAV');
    expect(proxy.requests).toEqual([]);
    isPaused = false;
    expect((await service.getSyncStatus()).error).toBeNull();
  });

  it('admits no second one, and records no time when it fails', async () => {
    proxy.fail({ method: 'REPORT' }, 500);
    // Not awaited, so that the second call meets a run under way. Its failure is checked
    // afterwards, and has to leave the service free again and the time of the last sync empty.
    const first = service.syncNow();
    await expect(service.syncNow()).rejects.toThrow('同步正在进行中');
    await expect(first).rejects.toThrow(/暂时无法处理.*HTTP 500[^.]*$/);
    expect(await service.getSyncStatus()).toMatchObject({ syncing: false, lastSync: null });
  });
});

describeInTimeZones('due dates', () => {
  it('stay as they are over several runs, and keep their time of day when the item moves', async () => {
    // The forms in which a due date can be stored: a plain day, local time without a zone, UTC,
    // and an offset. The late and early hours fall on another day in some time zones, where a
    // careless conversion would move the date.
    const times = ['', 'T07:00:00', 'T23:30:00', 'T22:30:00.000Z', 'T01:00:00.000Z', 'T07:00:00+08:00'];
    const ids = times.map(
      (time) => todos.create({ content: `at ${time}`, due_date: `2025-11-12${time}` }).id,
    );
    const dueDates = () => ids.map((id) => todos.findById(id)?.due_date);
    await service.syncNow();
    await service.syncNow();
    // Compared as text and not as moments, since two runs must not even rewrite one form into
    // another.
    expect(dueDates()).toEqual(times.map((time) => `2025-11-12${time}`));
    expect(await other.read()).toContain('DUE:20251112T070000');

    for (const [name, lines] of await other.readAll()) {
      // Takes the first eight digits of the DUE line, whatever stands before them. Adding 2 to
      // them as a number is enough, because these dates lie in the middle of a month: 20251112
      // becomes 20251114.
      const day = /^DUE\D*(\d{8})/m.exec(lines.join('\n'))?.[1] ?? '';
      await other.change(name, new RegExp(`(?<=^DUE.*)${day}`, 'm'), `${Number(day) + 2}`);
    }
    await service.saveConfig({ ...config, syncDirection: 'download' });
    await service.syncNow();
    // The form may change once the item has moved, so moments are compared: each has to lie
    // exactly two days later. The plain day has to remain one, as the next line checks.
    const moved = dueDates().map((due) => new Date(due ?? '').getTime());
    expect(moved).toEqual(times.map((time) => new Date(`2025-11-12${time}`).getTime() + 2 * DAY_MS));
    expect(dueDates()[0]).toBe('2025-11-14');

    for (const [name] of await other.readAll())
      await other.change(name, /(?<=^DUE:\d{8})T070000/m, 'T213000');
    await service.syncNow();
    expect(new Date(dueDates()[1] ?? '')).toEqual(new Date('2025-11-14T21:30:00'));
  });
});

it('stays due at the same moment when the computer travels', async () => {
  vi.stubEnv('TZ', 'Asia/Shanghai');
  onTestFinished(() => void vi.unstubAllEnvs());
  // Seven in the morning in Shanghai is 23:00 UTC on the day before. After the move to London the
  // sync must leave this moment alone, and must not turn the birthday, a day without a time, into
  // a moment either.
  const flight = todos.create({ content: 'flight', due_date: new Date('2025-11-13T07:00').toISOString() });
  const birthday = todos.create({ content: 'birthday', due_date: '2025-11-13' });
  await other.writeTodo('a.ics', 'UID:a', 'SUMMARY:pills', 'DUE:20251113T070000', 'RRULE:FREQ=DAILY');
  await service.syncNow();
  vi.stubEnv('TZ', 'Europe/London');
  await service.syncNow();
  expect([flight, birthday].map(({ id }) => todos.findById(id))).toEqual([flight, birthday]);

  // The item of the other program has a time without a zone, which means 07:00 wherever one is.
  // Ticked in London, it has to move on by one day and stay at 07:00, not shift by the eight hours
  // between the two places.
  todos.update(idOf('pills'), { is_completed: 1 });
  await service.syncNow();
  expect(await other.read('a.ics')).toContain('DUE:20251114T070000');
});
