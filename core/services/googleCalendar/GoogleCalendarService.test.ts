import { once } from 'node:events';
import { createServer } from 'node:net';
import { addDays } from 'date-fns';
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { localDay } from '../../../common/dueDay';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { findFreePort } from '../../../tests/support/freePort';
import {
  failure,
  GOOGLE_CALENDAR_ID,
  GOOGLE_CLIENT,
  GoogleServer,
} from '../../../tests/support/peers/googleServer';
import { waitFor } from '../../../tests/support/waitFor';
import { SettingDAO } from '../../dao/SettingDAO';
import { TodoDAO } from '../../dao/TodoDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { useTestPages } from '../../ipc/testPages';
import { decryptValue } from '../../utils/secrets/secureValue';
import { eventIdOf } from './adopt';
import { convertTodoToEvent } from './events';
import { GoogleCalendarService } from './GoogleCalendarService';
import { GOOGLE } from './surroundings';

const CHOICE = { enabled: false, calendarId: GOOGLE_CALENDAR_ID, syncInterval: '', syncDirection: '' };

const manager = useTestDatabase();
const todos = new TodoDAO(manager);
const settings = new SettingDAO(manager);
/**
 * The database of a second computer. What it has in common with `manager` must come through the
 * calendar or be copied by the test.
 */
const otherComputer = useTestDatabase();
const pages = useTestPages(() => {});
let google: GoogleServer;
let service: GoogleCalendarService;
let redirectPorts: [number, number];
/**
 * The service is given this very object, so changing a field, as in `limits.exchangeMs = 20`, can
 * reach a running service. Assigning a new object cannot, and needs a `restart` after it.
 */
let limits = { ...GOOGLE.limits };

beforeEach(async () => {
  vi.stubEnv('GOOGLE_CLIENT_ID', GOOGLE_CLIENT.id);
  vi.stubEnv('GOOGLE_CLIENT_SECRET', GOOGLE_CLIENT.secret);
  // The server must be up and the ports chosen before `start`, which copies the endpoints and
  // hands over the ports when it builds the service.
  google = new GoogleServer();
  await google.start();
  redirectPorts = [await findFreePort(), await findFreePort()];
  limits = { ...GOOGLE.limits };
  start();
});
afterEach(() => {
  service.stopAutoSync();
  google.stop();
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

function start(): void {
  service = new GoogleCalendarService(todos, settings, undefined, {
    ...google.endpoints,
    redirectPorts,
    limits,
  });
}

/**
 * Stands for a new start of the program: what the former service held in memory is gone, and the
 * new one has to read the settings. The constructor would register the IPC channels a second time,
 * so that is muted; tests therefore call the new service directly.
 */
function restart(): void {
  vi.spyOn(pages.recording.channels, 'handle').mockImplementation(() => {});
  start();
}

/** Up to where the browser has been opened. */
async function beginAuthorization() {
  // Not awaited, since the answer settles only when the authorization ends. Callers get the
  // pending promise and decide how that happens.
  const answer = pages.ask('google-calendar:start-auth');
  const url = new URL(await waitFor('the browser', () => pages.recording.opened.pop()));
  const { redirect_uri: callback = '', state = '' } = Object.fromEntries(url.searchParams);
  return { answer, url, callback, state };
}

/**
 * Plays the consenting user: the server redirects to the local callback with a code, `fetch`
 * follows it there, and then the pending answer settles.
 */
async function authorize(): Promise<unknown> {
  const { answer, url } = await beginAuthorization();
  await visit(url);
  return answer;
}

/**
 * Resolves once the port is really taken. `once` rejects if the socket reports an error, so a port
 * still in use fails the test here.
 */
async function occupy(port: number): Promise<void> {
  const squatter = createServer().listen(port, 'localhost');
  onTestFinished(() => void squatter.close());
  await once(squatter, 'listening');
}

/**
 * Without `connection: close` a kept-alive socket could hold the callback server open after it was
 * told to close.
 */
const visit = async (url: string | URL) => (await fetch(url, { headers: { connection: 'close' } })).text();
const stored = (name: string) => String(settings.get(`google_calendar_${name}`)?.value ?? '');
const idOf = (title: string) => todos.findAll().find(({ content }) => content === title)?.id ?? 0;
const titles = () => todos.findAll().map(({ content }) => content);
const day = (daysAhead: number) => localDay(addDays(new Date(), daysAhead));
/** As earlier versions made it. */
const putUndated = (todo: TodoRecord) => google.put({ ...convertTodoToEvent(todo) }, eventIdOf(todo));
const later = () => new Date(Date.now() + 60_000).toISOString();

describe('authorization', () => {
  it('goes through the browser and the first free port, and stores the tokens encrypted', async () => {
    await occupy(redirectPorts[0]);
    const { answer, url, callback } = await beginAuthorization();
    expect(callback).toBe(`http://localhost:${redirectPorts[1]}/oauth2callback`);
    expect(Object.fromEntries(url.searchParams)).toMatchObject({ access_type: 'offline', prompt: 'consent' });
    // This request, the wrong state and the missing state are all answered without using up the
    // authorization, as the real visit below still succeeds.
    expect((await fetch(new URL('/favicon.ico', callback))).status).toBe(204);
    expect(await visit(`${callback}?code=planted&state=guessed`)).toContain('此窗口可以关闭');
    expect(await visit(`${callback}?error=planted`)).toContain('此窗口可以关闭');

    expect(await visit(url)).toContain('✓ 授权成功！');
    const calendar = { id: GOOGLE_CALENDAR_ID, displayName: '团队', description: '', primary: false };
    expect(await answer).toMatchObject({ success: true, data: { calendars: [calendar] } });
    expect(stored('refresh_token')).toMatch(/^enc:/);
    expect(stored('access_token')).toMatch(/^enc:/);
    expect(JSON.stringify(vi.mocked(console.log).mock.calls)).not.toMatch(
      /the-client|the-secret|-token|code\d/,
    );
    // The callback server may close a little after the answer, hence the polling. A refused
    // connection makes `visit` reject, which becomes 'closed'.
    await expect.poll(() => visit(callback).catch(() => 'closed')).toBe('closed');
  });

  it('fails without a port, and without a browser', async () => {
    vi.spyOn(pages.recording.shell.system, 'openExternal').mockRejectedValue(new Error('none'));
    await expect(service.startOAuthFlowWithLocalServer()).rejects.toThrow('无法打开浏览器');
    // Taking both ports works only if the failed attempt above has released its own, so this loop
    // checks that as well.
    for (const port of redirectPorts) await occupy(port);
    await expect(service.startOAuthFlowWithLocalServer()).rejects.toThrow('所有端口都已被占用');
  });

  it('warns of a missing client only when somebody connects', async () => {
    vi.stubEnv('GOOGLE_CLIENT_SECRET', '');
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    restart();
    await service.initialize();
    await service.getSyncStatus();
    expect(warn).not.toHaveBeenCalled();

    // The rejection handler is attached at once, because the promise may reject while the visit is
    // still awaited. Just the warning matters here, not how the authorization ends.
    const authorizing = service.startOAuthFlowWithLocalServer().catch(() => {});
    await visit(new URL(await waitFor('the browser', () => pages.recording.opened.pop())));
    await authorizing;
    expect(warn).toHaveBeenCalledWith('[GoogleCalendar] 警告: OAuth 凭据未配置');
  });

  it('shows a refusal as text', async () => {
    const { answer, callback, state } = await beginAuthorization();
    // The right `state` is needed for the refusal to count. The page must show the angle brackets
    // as character references 60 and 62, while the IPC answer keeps the plain text.
    const page = await visit(`${callback}?state=${state}&error=denied&error_description=<script>no`);
    expect(page).toContain('&#60;script&#62;no');
    expect(await answer).toEqual({
      success: false,
      error: expect.stringMatching(/^授权失败: <script>no\n\n可能/),
    });
  });

  it('is ended by a second one, which gets its port', async () => {
    const first = await beginAuthorization();
    const second = await beginAuthorization();
    // Starting the second ends the first without a visit and frees its port, so both callbacks are
    // equal. The first URL then leads to the second's server with a state that does not fit, and
    // must leave the second one waiting.
    expect(await first.answer).toMatchObject({ success: false });
    expect(second.callback).toBe(first.callback);
    expect(await visit(first.url)).toContain('此窗口可以关闭');
    await visit(second.url);
    expect(await second.answer).toMatchObject({ success: true });
  });

  it('gives up on a silent token endpoint', async () => {
    limits.exchangeMs = 20;
    // The promise never settles, so only the 20 ms limit can end the exchange. Returning undefined
    // lets other requests be answered as usual.
    google.beforeReply = (request) => (request === 'POST /token' ? new Promise(() => {}) : undefined);
    expect(await authorize()).toEqual({ success: false, error: expect.stringMatching(/^请求超时/) });
    expect((await service.getConfig()).connected).toBe(false);
  });

  it('can be completed by hand, and keeps the earlier refresh token', async () => {
    await expect(service.completeOAuthFlow('any')).rejects.toThrow(/^OAuth 客户端未初始化/);
    const { answer, url } = await beginAuthorization();
    await visit(url);
    await answer;
    await expect(service.completeOAuthFlow('wrong')).rejects.toThrow(/^授权失败: .*invalid_grant/);

    google.givesRefreshToken = false;
    // Not following the redirect leaves the code readable in the `location` header, so it can be
    // handed over without the callback server.
    const back = (await fetch(url, { redirect: 'manual' })).headers.get('location') ?? '';
    const code = new URL(back).searchParams.get('code');
    expect(await pages.ask('google-calendar:complete-auth', code)).toMatchObject({
      data: { connected: true },
    });
    // The server sent no refresh token this time, so the one from the first authorization must
    // still be stored.
    expect(decryptValue(stored('refresh_token'))).toBe('refresh-token');
  });

  it('is given up when it was withdrawn, but not for too many requests', async () => {
    await authorize();
    await service.saveConfig(CHOICE);
    // This limit arrives with status 403, which `listCalendars` would otherwise take for withdrawn
    // access and disconnect. It has to surface as 429 instead.
    google.beforeReply = () => [403, { error: { errors: [{ reason: 'userRateLimitExceeded' }] } }];
    await expect(service.listCalendars()).rejects.toThrow('429');

    // Now the server accepts neither the stored access token nor the refresh token, so renewing
    // fails too and the account is disconnected. The chosen calendar stays in the settings.
    Object.assign(google, { accessToken: 'other', refreshToken: 'other', beforeReply: undefined });
    await expect(service.listCalendars()).rejects.toThrow('授权已过期,请重新授权');
    expect(await service.getConfig()).toMatchObject({ connected: false, calendarId: GOOGLE_CALENDAR_ID });
    await expect(service.syncNow()).rejects.toThrow('未授权,请先完成 OAuth 授权');

    settings.set('google_calendar_access_token', 'enc:v9:locked');
    await expect(service.syncNow()).rejects.toThrow('密钥环');
  });
});

describe('with an account', () => {
  beforeEach(async () => {
    await authorize();
    await service.saveConfig(CHOICE);
  });

  it('writes open todos, renames their events and removes those of deleted ones', async () => {
    const kept = todos.create({ content: 'kept', description: '2\\*3', due_date: day(1) });
    const gone = [
      todos.create({ content: 'gone', due_date: day(1) }),
      todos.create({ content: 'gone on both sides', due_date: day(1) }),
    ];
    const done = todos.create({ content: 'done later', due_date: day(1) });
    todos.create({ content: 'done', is_completed: 1 });
    expect(await service.syncNow()).toMatchObject({ localToRemote: 4, deleted: 0 });
    expect([...google.events.values()].map(({ description }) => description)).toContain('2*3');

    const mapped: Record<string, string> = JSON.parse(stored('sync_mappings'));
    google.events.delete(mapped[`todo_${gone[1]?.id}`] ?? '');
    for (const { id } of gone) todos.softDelete(id);
    todos.update(kept.id, { content: 'renamed' });
    todos.update(done.id, { is_completed: 1 });
    restart();
    expect(await service.syncNow()).toMatchObject({ localToRemote: 1, deleted: 2 });
    expect([...google.events.values()].map(({ summary }) => summary).sort()).toEqual([
      'done later',
      'renamed',
    ]);
    expect(await service.getSyncStatus()).toMatchObject({ mappingCount: 2, lastSync: expect.any(String) });
  });

  it("changes nothing in the user's own events but what was changed here", async () => {
    const own = {
      location: 'Room 1',
      attendees: [{ email: 'a@group.example' }],
      reminders: { useDefault: false },
    };
    const times = { start: { date: day(1) }, end: { date: day(2) } };
    const { id } = google.put({ summary: 'meeting', ...times, ...own });
    const gone = google.put({ summary: 'cancelled', ...times });
    await service.syncNow();
    google.requests.length = 0;
    await service.syncNow();
    expect(google.requests.filter((request) => !request.startsWith('GET'))).toEqual([]);

    // Both sides changed the same pair, but in different fields: the date there, with an old
    // `updated` stamp, and the title here. Both changes must survive, which a mere comparison of
    // times would not give.
    google.patch({ start: { date: day(9) }, end: { date: day(10) }, updated: '2025-01-01T00:00:00Z' }, id);
    google.events.delete(gone.id);
    const [meeting, cancelled] = [idOf('meeting'), idOf('cancelled')];
    todos.update(meeting, { content: 'party' });
    todos.update(cancelled, { content: 'still here' });
    restart();
    expect((await service.syncNow()).errors).toEqual([]);
    expect([...google.events.values()]).toEqual([
      expect.objectContaining({ ...own, summary: 'party', start: { date: day(9) } }),
    ]);
    expect(todos.findAll()).toMatchObject([{ due_date: day(1) }, { content: 'party', due_date: day(9) }]);

    todos.update(meeting, { due_date: `${day(11)}T10:00:00.000Z` });
    expect((await service.syncNow()).errors).toEqual([]);
    expect(google.events.get(id)).toMatchObject({ ...own, start: { dateTime: expect.any(String) } });
  });

  it('gives a todo no date that only its event has', async () => {
    const undated = todos.create({ content: 'some day' });
    putUndated(undated);
    const timed = todos.create({ content: 'call', due_date: `${day(1)}T10:00:00.000Z` });
    google.beforeReply = () => {
      for (const { id, ...event } of google.events.values()) google.put({ ...event, updated: later() }, id);
      return undefined;
    };
    await service.syncNow();
    await service.syncNow();
    const dates = (all: readonly (TodoRecord | null)[]) => all.map((todo) => todo?.due_date);
    expect(dates([undated, timed].map(({ id }) => todos.findById(id)))).toEqual(dates([undated, timed]));
  });

  it('patches the event of an earlier version once', async () => {
    const { id } = todos.create({ content: 'ours', due_date: day(1) });
    const event = google.put({ summary: 'old', location: 'Room 1' });
    // A mapping without an event record: the service knows the event, but not its last known
    // state. The first run writes once and the second finds nothing to do. The surviving
    // `location` shows that the event was patched, not replaced.
    settings.set('google_calendar_sync_mappings', JSON.stringify({ [`todo_${id}`]: event.id }));
    restart();
    expect((await service.syncNow()).localToRemote).toBe(1);
    expect((await service.syncNow()).localToRemote).toBe(0);
    expect(google.events.get(event.id)).toMatchObject({ summary: 'ours', location: 'Room 1' });
  });

  it.each(['bidirectional', 'download'])(
    'doubles and reverts nothing with an older copy of the database (%s)',
    async (syncDirection) => {
      const longAgo = '2025-01-01 00:00:00';
      const { id } = todos.create({ content: 'old', due_date: day(1), updated_at: longAgo });
      const undated = todos.create({ content: 'of an earlier edition', updated_at: longAgo });
      putUndated(undated);
      const done = todos.create({ content: 'done', due_date: day(2), updated_at: longAgo });
      putUndated(todos.create({ content: 'undated', updated_at: longAgo }));
      await service.syncNow();
      todos.update(id, { content: 'new' });
      await service.syncNow();
      const mapped: Record<string, string> = JSON.parse(stored('sync_mappings'));
      const earlier = google.events.get(mapped[`todo_${undated.id}`] ?? '');
      google.events.delete(earlier?.id ?? '');
      // The same event under another id, so it can't be found again through `eventIdOf`.
      google.put({ ...earlier });

      // From here the database plays the older copy: no mappings, no records, and the former title
      // with its old stamp. The event still says `new`, and that has to win even when the
      // direction allows uploads.
      for (const name of ['sync_mappings', 'event_records']) settings.delete(`google_calendar_${name}`);
      todos.update(id, { content: 'old', updated_at: longAgo });
      todos.update(done.id, { is_completed: 1 });
      await service.saveConfig({ ...CHOICE, syncDirection });
      restart();
      await service.syncNow();
      expect((await service.syncNow()).errors).toEqual([]);
      expect(titles().sort()).toEqual(['done', 'new', 'of an earlier edition', 'undated']);
      expect(todos.findAll().flatMap(({ due_date }) => due_date ?? [])).toEqual([day(1), day(2)]);
      expect([...google.events.values()].map(({ summary }) => summary).sort()).toEqual(titles().sort());
    },
  );

  it('gives a todo that is back from the trash a new event', async () => {
    const { id } = todos.create({ content: 'back', due_date: day(1) });
    await service.syncNow();
    todos.softDelete(id);
    await service.syncNow();
    expect(google.events.size).toBe(0);
    todos.restore(id);
    await service.syncNow();
    // A second run would reveal a doubled event, or one removed again because of the earlier
    // deletion.
    await service.syncNow();
    expect([google.events.size, titles()]).toEqual([1, ['back']]);

    todos.softDelete(id);
    todos.hardDelete(id);
    await service.syncNow();
    expect(google.events.size).toBe(0);
  });

  it("leaves the user's meetings alone when their todos are cleared away", async () => {
    const meeting = google.put({ summary: 'meeting', start: { date: day(-9) }, end: { date: day(-8) } });
    await service.syncNow();
    const id = idOf('meeting');
    todos.softDelete(id);
    expect(await service.syncNow()).toMatchObject({ deleted: 0, errors: [] });
    todos.hardDelete(id);
    await service.syncNow();
    expect([[...google.events.values()], titles()]).toEqual([[meeting], []]);
  });

  it('takes the todos to another calendar, and finds them again in the former one', async () => {
    const { id } = todos.create({ content: 'ours', due_date: day(1) });
    google.put({ summary: 'meeting', start: { date: day(1) }, end: { date: day(2) } });
    await service.syncNow();
    const goBack = google.changeCalendar('other');
    // The settings still name the former calendar, which the server no longer has. The run must
    // stop before it takes the absent events for deleted ones.
    await expect(service.syncNow()).rejects.toThrow('没有所选的日历');

    await service.saveConfig({ ...CHOICE, calendarId: 'other' });
    const summaries = () => [...google.events.values()].map(({ summary }) => summary);
    expect([(await service.syncNow()).errors, summaries()]).toEqual([[], ['ours']]);
    todos.update(id, { content: 'renamed' });
    await service.syncNow();
    expect(summaries()).toEqual(['renamed']);

    // Back here the event still has its old title. It has to be recognized and renamed, not joined
    // by a second one.
    goBack();
    await service.saveConfig(CHOICE);
    await service.syncNow();
    for (const side of [summaries(), titles()]) expect(side.sort()).toEqual(['meeting', 'renamed']);
  });

  it('brings a todo to its calendar for which an earlier version took it for deleted there', async () => {
    const { id } = todos.create({ content: 'ours', due_date: day(1) });
    await service.syncNow();
    const records: Record<string, object> = JSON.parse(stored('event_records'));
    const [[name = '', record] = []] = Object.entries(records);
    google.changeCalendar('other');
    const lost = { [name.replace(GOOGLE_CALENDAR_ID, 'other')]: { ...record, event: {} } };
    settings.set('google_calendar_event_records', JSON.stringify({ ...records, ...lost }));
    await service.saveConfig({ ...CHOICE, calendarId: 'other' });
    restart();
    await service.syncNow();
    expect([google.events.size, todos.findById(id)?.content]).toEqual([1, 'ours']);
  });

  it('makes the same todos on another computer, and follows an event that is made anew', async () => {
    const ours = todos.create({ content: 'ours', due_date: day(1) });
    const [start, end] = [{ date: day(1) }, { date: day(2) }];
    google.put({ summary: 'meeting', start, end });
    await service.syncNow();
    const event = google.events.get(eventIdOf(ours));
    google.put({ ...event, summary: 'occurrence' }, `${event?.id}_20260101`);
    google.put({ ...event, summary: 'copy' });
    await service.syncNow();

    const [otherTodos, otherSettings] = [new TodoDAO(otherComputer), new SettingDAO(otherComputer)];
    for (const name of ['access_token', 'refresh_token', 'calendar_id', 'sync_direction'])
      otherSettings.set(`google_calendar_${name}`, stored(name));
    vi.spyOn(pages.recording.channels, 'handle').mockImplementation(() => {});
    const surroundings = { ...google.endpoints, redirectPorts, limits };
    const other = new GoogleCalendarService(otherTodos, otherSettings, undefined, surroundings);
    // Equal maps mean that both computers hold the same titles under the same `sync_id`, so they
    // agree on identity as well.
    const names = (dao: TodoDAO) =>
      Object.fromEntries(dao.findAll().map(({ content, sync_id }) => [content, sync_id]));
    expect((await other.syncNow()).errors).toEqual([]);
    expect(names(otherTodos)).toEqual(names(todos));
    expect(names(todos)).toMatchObject({ ours: ours.sync_id, copy: expect.any(String) });

    todos.softDelete(ours.id);
    await service.syncNow();
    todos.restore(ours.id);
    todos.update(ours.id, { content: 'ours again' });
    for (const computer of [service, other, service, other])
      expect((await computer.syncNow()).errors).toEqual([]);
    expect(names(otherTodos)).toEqual(names(todos));
    expect(names(todos)).toMatchObject({ 'ours again': ours.sync_id });
    expect(google.events.size).toBe(4);
  });

  it('leaves out what has no date, and takes an event away with it', async () => {
    todos.create({ content: 'some day' });
    const dated = todos.create({ content: 'on a day', due_date: day(1) });
    await service.syncNow();
    expect(google.events.size).toBe(1);
    todos.update(dated.id, { content: 'some other day', due_date: null });
    expect(await service.syncNow()).toMatchObject({ deleted: 1, errors: [] });
    expect(google.events.size).toBe(0);
    todos.update(dated.id, { due_date: day(2) });
    await service.syncNow();
    await service.syncNow();
    expect([...google.events.values()]).toMatchObject([
      { summary: 'some other day', start: { date: day(2) } },
    ]);
    expect(titles()).toHaveLength(2);
  });

  it('tells of a refused todo, and records no time for the run', async () => {
    todos.create({ content: 'refused', due_date: day(1) });
    google.beforeReply = (request) => (request.startsWith('POST') ? failure(403, 'Forbidden') : undefined);
    const errors = [expect.stringMatching(/refused.*Forbidden/)];
    expect(await service.syncNow()).toMatchObject({ localToRemote: 0, errors });
    expect(await service.getSyncStatus()).toMatchObject({ lastSync: null, error: errors[0] });
    google.beforeReply = undefined;
    await service.syncNow();
    expect(await service.getSyncStatus()).toMatchObject({ lastSync: expect.any(String), error: null });
  });

  it('makes one todo of an event, follows it when it is newer, and leaves it deleted', async () => {
    await service.saveConfig({ ...CHOICE, syncDirection: 'download' });
    // The import has to supply a title, turn the marker into `is_urgent` and the bold HTML into
    // Markdown, and escape the asterisk in 2*3.
    const { id } = google.put({ start: { date: day(1) }, description: '[紧急]<br><b>带</b> 2*3' });
    expect((await service.syncNow()).remoteToLocal).toBe(1);
    const announced = pages.pushed('todo:changed').length;
    expect(announced).toBeGreaterThan(0);
    expect((await service.syncNow()).remoteToLocal).toBe(0);
    expect(pages.pushed('todo:changed')).toHaveLength(announced);
    expect(todos.findAll()).toMatchObject([
      { content: '无标题事件', description: '**带** 2\\*3', due_date: day(1), is_urgent: 1 },
    ]);

    google.put({ summary: 'newer', updated: later() }, id);
    await service.syncNow();
    expect(titles()).toEqual(['newer']);
    todos.batchDelete(todos.findAll().map((todo) => todo.id));
    await service.syncNow();
    expect(titles()).toEqual([]);
  });

  it('brings what is still to come from a calendar that is full of meetings', async () => {
    // From 80 days back to 199 ahead are 280 days, which with six events each make 1680. A list
    // cut short would lose some of them.
    for (let ahead = -80; ahead < 200; ahead++) {
      for (const hour of [10, 11, 12, 13, 14, 15]) {
        const time = (minute: string) => ({ dateTime: `${day(ahead)}T${hour}:${minute}:00Z` });
        google.put({ summary: day(ahead), start: time('00'), end: time('30') });
      }
    }
    expect(await service.syncNow()).toMatchObject({ remoteToLocal: 6 * 280, errors: [] });
    expect(titles().filter((title) => title === day(7))).toHaveLength(6);

    // Each answer now promises a further page, so reading would have no end. The run has to stop
    // by itself and report that something was left out.
    google.beforeReply = () => [200, { items: [], nextPageToken: 'more' }];
    expect((await service.syncNow()).errors).toEqual([expect.stringContaining('没有读入')]);
  });

  it('keeps an edit that was made during the run', async () => {
    const { id } = todos.create({ content: 'before', due_date: day(1) });
    google.beforeReply = (request) => {
      if (!request.startsWith('POST')) return undefined;
      for (const event of google.events.values()) google.put({ ...event, updated: later() }, event.id);
      todos.update(id, { content: 'meanwhile' });
      return undefined;
    };
    await service.syncNow();
    expect(titles()).toEqual(['meanwhile']);
  });

  it('doubles neither todo nor event when an insert answers late', async () => {
    todos.create({ content: 'slow', due_date: day(1) });
    limits.writeMs = 20;
    // The server carries out the insert but holds back its answer until `release` is called. With
    // the 20 ms limit the run counts nothing as written, although the event comes to exist.
    let release = () => {};
    const held = new Promise<undefined>((resolve) => {
      release = () => resolve(undefined);
    });
    google.beforeReply = (request) => (request.startsWith('POST') ? held : undefined);
    expect((await service.syncNow()).localToRemote).toBe(0);
    await waitFor('the event', () => google.events.size || undefined);
    await service.syncNow();
    release();
    await expect.poll(() => stored('sync_mappings')).toContain('todo_');

    limits = { ...GOOGLE.limits };
    restart();
    await service.syncNow();
    expect([titles(), google.events.size]).toEqual([['slow'], 1]);
  });

  it('remembers new events also when the run then fails', async () => {
    todos.create({ content: 'once', due_date: day(1) });
    google.beforeReply = (request) =>
      request.includes('timeMin') ? failure(500, 'Backend Error') : undefined;
    await expect(service.syncNow()).rejects.toThrow('Backend Error');
    expect((await service.getSyncStatus()).lastSync).toBeNull();
    google.beforeReply = undefined;
    restart();
    await service.syncNow();
    expect([titles(), google.events.size]).toEqual([['once'], 1]);
  });

  it('renews a token that has run out once for all requests', async () => {
    for (const content of 'abc') todos.create({ content, due_date: day(1) });
    // An expiry of 1 is long past, so a new token is needed. Clearing `requests` drops the
    // exchange made by `authorize`; the single one left shows that the three uploads share a
    // renewal.
    settings.set('google_calendar_expiry_date', '1');
    restart();
    google.requests.length = 0;
    expect((await service.syncNow()).localToRemote).toBe(3);
    expect(google.requests.filter((request) => request === 'POST /token')).toHaveLength(1);
  });

  it('runs by itself after a second and then at each interval, until the authorization is lost', async () => {
    vi.useFakeTimers();
    const sync = vi.spyOn(service, 'syncNow').mockRejectedValue(new Error('offline'));
    // `soon` parses to NaN, so the interval has to fall back to a usable one. Two further runs
    // within the hour fit one every 30 minutes, and a failure such as `offline` does not end them.
    await service.saveConfig({ ...CHOICE, enabled: true, syncInterval: 'soon' });
    await vi.advanceTimersByTimeAsync(1000);
    expect(sync).toHaveBeenCalledTimes(1);
    await vi.advanceTimersByTimeAsync(60 * 60_000);
    expect(sync).toHaveBeenCalledTimes(3);
    // At that pace 120 minutes would bring four more runs. Just one comes, because its error tells
    // of lost authorization and stops the timer.
    sync.mockRejectedValue(new Error('授权已过期,请重新授权'));
    await vi.advanceTimersByTimeAsync(120 * 60_000);
    expect(sync).toHaveBeenCalledTimes(4);
  });

  it('sends at the end of the program what the calendar lacks, and asks for nothing otherwise', async () => {
    const awaited = new AbortController().signal;
    await service.saveConfig({ ...CHOICE, enabled: true, syncDirection: 'bidirectional' });
    const { id } = todos.create({ content: '买菜', due_date: day(1) });
    await service.finish(awaited);
    const summaries = () => [...google.events.values()].map(({ summary }) => summary);
    expect(summaries()).toEqual(['买菜']);
    google.requests.length = 0;
    // With nothing left to send, `finish` must find that out from local data, without a request. A
    // deletion the calendar has not seen, as below, counts as unsent too.
    await service.finish(awaited);
    expect(google.requests).toEqual([]);
    todos.softDelete(id);
    await service.finish(awaited);
    expect(google.requests).not.toEqual([]);
    expect(summaries()).toEqual([]);
  });
});
