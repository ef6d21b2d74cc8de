/*
 * Checks the cloud settings in two ways: the row builders as plain functions, and the pages
 * rendered against a fake core that answers by channel name. The page tests click and type, move a
 * fake clock forward, then look at the visible text and at the arguments the core was asked with.
 * Many handlers read a variable of their test, so reassigning it between two clicks changes what
 * the core says next. Nothing that waits on a timer goes on until a test advances the clock.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import type { ReactElement } from 'react';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { CloudBackupTarget } from '../../../common/types/files/backup';
import {
  CATEGORIES_ARE_IN_USE,
  type SyncCategory,
  type SyncServiceStatus,
} from '../../../common/types/sync/syncService';
import { startFakeCore } from '../../api/fakeCore';
import { setLanguage } from '../../i18n/translate';
import { renderInPage } from '../../theme/renderInPage';
import { ErrorProvider } from '../../ui/notify/ErrorProvider';
import { subscribeNotify } from '../../ui/notify/notify';
import { CloudBackupSettings } from './backup/CloudBackupSettings';
import { CalDavSettings } from './calendars/CalDavSettings';
import { GoogleCalendarSettings } from './calendars/GoogleCalendarSettings';
import { SyncOverview } from './overview/SyncOverview';
import { syncRowStatus } from './overview/syncRowStatus';
import { buildSyncRows, deriveTodoProvider } from './overview/syncRows';
import { returnAfterStart } from './overview/toggleSyncRow';
import { testSyncStatus } from './testSyncStatus';

const DONE = { success: true } as const;
const OPTIONS = { enabled: false, syncInterval: '30', syncDirection: 'bidirectional' };
/**
 * A full config, because the save test compares whole saved objects with it and changes the
 * username alone.
 */
const CALDAV = {
  ...OPTIONS,
  serverUrl: 'https://dav.example',
  username: 'me',
  password: 'pw',
  calendarUrl: '',
};
const CONNECTED = { success: true, data: { connected: true, calendars: [] } } as const;
const CALDAV_STATUS = {
  enabled: false,
  syncing: false,
  lastSync: null,
  error: null,
  mappingCount: 0,
  calendarUrl: '',
};
const GOOGLE = { ...OPTIONS, connected: false, calendarId: '' };

const answer = <Data,>(data: Data) => ({ success: true, data }) as const;
/**
 * A refusal is an ordinary reply with success false. The sync channels further down throw instead
 * when they refuse, so both ways of failing are covered.
 */
const refusal = (error: string) => ({ success: false, error }) as const;
/**
 * Even with 0 it runs the timers that are due and lets pending promises settle, and act makes
 * React apply the updates before the next check.
 */
const pass = (ms = 0) => act(() => vi.advanceTimersByTimeAsync(ms));
const type = (label: string, value: string) =>
  fireEvent.change(screen.getByLabelText(label), { target: { value } });
const isDisabled = (text: string) => screen.getByText<HTMLButtonElement>(text).disabled;

/**
 * Waits for what the click set off, but only up to the first timer with a real delay. Delayed
 * saves need a further pass.
 */
async function click(element: Element) {
  fireEvent.click(element);
  await pass();
}

/**
 * The extra pass lets the page's first load arrive, so callers see the loaded state. The result is
 * returned for its unmount.
 */
async function show(page: ReactElement) {
  const shown = renderInPage(<ErrorProvider>{page}</ErrorProvider>);
  await pass();
  return shown;
}

beforeEach(() => {
  vi.useFakeTimers();
  // This hides React's own warnings too. Take it out for a while when a test here fails for no
  // visible reason.
  vi.spyOn(console, 'error').mockReturnValue();
  // The tests find labels, buttons and messages by their Chinese wording.
  setLanguage('zh-CN');
});
afterEach(() => vi.useRealTimers());

describe('the overview', () => {
  // The rows also fix the precedence: a running sync hides an old error, and an error hides the
  // time of the last success.
  it.each<[Partial<SyncServiceStatus>, string]>([
    [{ enabled: false, accountConfigured: false }, '坚果云未配置'],
    [{ enabled: false, lastError: '401' }, '坚果云已停用'],
    [{ status: 'syncing', lastError: '401' }, '同步中...'],
    [{ lastError: '401', lastSyncTime: 1 }, '同步失败'],
    [{}, '从未同步'],
    [{ lastSyncTime: 1 }, '23小时前'],
  ])('tells %o as %s', (status, text) => {
    // The clock stands at 86,400,000 ms and lastSyncTime is 1, so the age is one millisecond short
    // of 24 hours and is told as 23.
    vi.setSystemTime(24 * 3600_000);
    const rows = buildSyncRows({ nutcloud: testSyncStatus(status) }, 'nutcloud');
    // Index 0 is the notes row, the first of the categories, which WebDAV alone can carry.
    expect(rows.map((row) => syncRowStatus(row).text)[0]).toBe(text);
  });

  it('locks the switches of a paused account, but not once all were switched off one by one', () => {
    // The account is off in both cases. With notes still listed it was paused as a whole, so the
    // switch is locked. With an empty list the switch is the way back on and must stay usable.
    const isLocked = (syncCategories: readonly SyncCategory[]) =>
      buildSyncRows({ nutcloud: testSyncStatus({ enabled: false }, { syncCategories }) }, 'nutcloud').map(
        (row) => row.controlDisabled,
      )[0];
    expect([isLocked(['notes']), isLocked([])]).toEqual([true, false]);
  });

  it('names the service that carries the todos, and its failure', () => {
    const nutcloud = testSyncStatus({ enabled: false, accountConfigured: false });
    const caldav = { ...CALDAV, enabled: true };
    const provider = deriveTodoProvider({ nutcloud, caldav });
    expect([provider, deriveTodoProvider({ nutcloud: testSyncStatus(), caldav })]).toEqual([
      'caldav',
      'nutcloud',
    ]);
    expect(buildSyncRows({ nutcloud: testSyncStatus(), caldav }, 'caldav').at(-1)?.enabled).toBe(false);
    const caldavStatus = { ...CALDAV_STATUS, enabled: true, error: 'HTTP 403' };
    const todos = buildSyncRows({ nutcloud, caldav, caldavStatus }, provider).at(-1);
    expect(todos && syncRowStatus(todos).text).toBe('同步失败');
  });

  it('keeps the chosen service through the polls, and the former one until the new one answers', async () => {
    // The config handler reads this at each request, so the reassignment below is what the next
    // toggle finds.
    let caldav = CALDAV;
    const core = startFakeCore({
      'sync:get-status': () => ({ v3: testSyncStatus({}, { syncCategories: ['notes'] }) }),
      'sync:disable-category': () => DONE,
      'google-calendar:get-config': () => answer({ ...GOOGLE, enabled: true }),
      'google-calendar:get-status': () => refusal(''),
      'google-calendar:save-config': () => DONE,
      'caldav:get-config': () => answer(caldav),
      'caldav:get-status': () => refusal(''),
      'caldav:test-connection': () => refusal('用户名或密码错误'),
    });
    const open = vi.fn();
    const { unmount } = await show(<SyncOverview onOpenSettings={open} />);
    screen.getByText('未连接');

    // The select of Material UI opens on mouse down, so a plain click event would not show its
    // options.
    fireEvent.mouseDown(screen.getByText('Google Calendar'));
    await click(screen.getByText('CalDAV'));
    // Time enough for a poll, which must neither reset the choice of CalDAV nor switch Google off.
    await pass(5000);
    expect(core.asked('google-calendar:save-config')).toEqual([]);
    // No calendar has been picked for CalDAV yet, so the switch leads to its settings page instead
    // of turning anything on.
    await click(screen.getByLabelText('待办参与同步'));
    expect(open).toHaveBeenCalledWith('caldav');

    caldav = { ...CALDAV, calendarUrl: 'https://dav.example/todo/' };
    // Now there is a calendar, but the server refuses the login. The connection is tested before
    // the former service is given up, so neither WebDAV nor Google has been asked to stop.
    await click(screen.getByLabelText('待办参与同步'));
    screen.getByText('切换同步状态失败：用户名或密码错误');
    expect(core.asked('sync:disable-category')).toEqual([]);
    expect(core.asked('google-calendar:save-config')).toEqual([]);

    unmount();
    await pass(20_000);
    // One request on opening and one more while the page was shown. Twenty seconds after leaving
    // there is no third, so the polling ends with the page.
    expect(core.asked('sync:get-status')).toHaveLength(2);
  });

  it('gives the todos back to WebDAV when their calendar is switched off, and lets a paused account rest', async () => {
    let caldav = { ...CALDAV, calendarUrl: 'https://dav.example/' };
    let syncCategories: readonly SyncCategory[] = ['todos'];
    let isPaused = false;
    let isInUse = false;
    const core = startFakeCore({
      'sync:get-status': () => ({
        v3: testSyncStatus({ enabled: !isPaused && syncCategories.length > 0 }, { syncCategories }),
      }),
      'sync:disable-category': (gone) => {
        // Only the removal of a category that is really listed is refused during a pass. Removing
        // an absent one still succeeds, while enabling below is refused in any case.
        if (isInUse && syncCategories.includes(gone)) throw new Error(CATEGORIES_ARE_IN_USE);
        syncCategories = syncCategories.filter((category) => category !== gone);
        return DONE;
      },
      'sync:enable-category': (category) => {
        if (isInUse) throw new Error(CATEGORIES_ARE_IN_USE);
        syncCategories = [...syncCategories, category];
        return DONE;
      },
      'google-calendar:get-config': () => answer(GOOGLE),
      'google-calendar:get-status': () => refusal(''),
      'caldav:get-config': () => answer(caldav),
      'caldav:get-status': () => refusal(''),
      'caldav:test-connection': () => CONNECTED,
      'caldav:save-config': (saved) => {
        // Keeps what was saved, so that later reads see the calendar switched on or off.
        caldav = saved as typeof caldav;
        return DONE;
      },
    });
    const { unmount } = await show(<SyncOverview onOpenSettings={vi.fn()} />);
    const chooseCalDav = async () => {
      fireEvent.mouseDown(screen.getByRole('combobox'));
      await click(screen.getByRole('option', { name: 'CalDAV' }));
    };
    const toggle = () => click(screen.getByLabelText('待办参与同步'));
    await chooseCalDav();
    await toggle();
    expect(syncCategories).toEqual([]);
    await toggle();
    expect(syncCategories).toEqual(['todos']);
    expect(screen.getByRole('combobox').textContent).toBe('坚果云');

    // While a pass runs the core refuses, and the settings may be gone when it ends.
    await chooseCalDav();
    isInUse = true;
    await toggle();
    screen.getByText(`切换同步状态失败：${CATEGORIES_ARE_IN_USE}`);
    expect([caldav.enabled, syncCategories]).toEqual([false, ['todos']]);
    isInUse = false;
    await toggle();
    isInUse = true;
    fireEvent.mouseDown(screen.getByRole('combobox'));
    await click(screen.getByRole('option', { name: '坚果云' }));
    await toggle();
    expect([caldav.enabled, syncCategories]).toEqual([true, []]);
    await chooseCalDav();
    await toggle();
    expect([caldav.enabled, syncCategories]).toEqual([false, []]);
    unmount();
    await pass(60_000);
    isInUse = false;
    await pass(1000);
    expect(syncCategories).toEqual(['todos']);

    await show(<SyncOverview onOpenSettings={vi.fn()} />);
    await chooseCalDav();
    await toggle();
    syncCategories = ['notes'];
    isPaused = true;
    // Counts the requests so far, since earlier steps have asked too. Switching CalDAV off while
    // the account is paused must not add one.
    const asked = core.asked('sync:enable-category').length;
    await toggle();
    expect(core.asked('sync:enable-category')).toHaveLength(asked);

    // Whatever has ended the program before they could return: the next start makes up for it.
    isPaused = false;
    caldav = { ...caldav, enabled: true };
    await returnAfterStart();
    expect(syncCategories).toEqual(['notes']);
    caldav = { ...caldav, enabled: false };
    await returnAfterStart();
    await pass();
    expect(syncCategories).toEqual(['notes', 'todos']);
  });
});

describe('CalDAV', () => {
  // The type argument on answer pins its generic, so the stored reply is either a whole CalDAV
  // config or a refusal. Saves are recorded but not stored: the config reads the same throughout a
  // test.
  const startCore = (stored: ReturnType<typeof answer<typeof CALDAV> | typeof refusal>) =>
    startFakeCore({
      'caldav:get-config': () => stored,
      'caldav:get-status': () => answer(CALDAV_STATUS),
      'caldav:save-config': () => DONE,
    });

  it('saves a real difference once the typing has paused, and the last edit on leaving', async () => {
    const core = startCore(answer(CALDAV));
    const { unmount } = await show(<CalDavSettings />);
    // A save waits for 600 ms without typing. "m" and "y" are replaced after 599 ms. "me" waits
    // long enough but equals the loaded name, so there is nothing to save. "you" is saved, and
    // "last" is saved by the unmount without any wait.
    for (const [name, wait] of [
      ['m', 599],
      ['me', 600],
      ['y', 599],
      ['you', 600],
      ['last', 0],
    ] as const) {
      type('用户名', name);
      await pass(wait);
    }
    unmount();
    await pass();
    expect(core.asked('caldav:save-config')).toEqual(
      ['you', 'last'].map((username) => [{ ...CALDAV, username }]),
    );
  });

  it('gives the todos back to WebDAV when it is switched off again', async () => {
    let config = { ...CALDAV, calendarUrl: 'https://dav.example/todo/' };
    const core = startFakeCore({
      'caldav:get-config': () => answer(config),
      'caldav:get-status': () => answer(CALDAV_STATUS),
      'caldav:test-connection': () => CONNECTED,
      'caldav:save-config': (saved) => {
        // The second click has to start from the config that the first one saved.
        config = saved as typeof config;
        return DONE;
      },
      'google-calendar:get-config': () => answer(GOOGLE),
      'sync:get-status': () => ({ v3: testSyncStatus({ enabled: true }, { syncCategories: ['todos'] }) }),
      'sync:disable-category': () => DONE,
      'sync:enable-category': () => DONE,
    });
    await show(<CalDavSettings />);
    for (const asked of [[], [['todos']]]) {
      await click(screen.getByLabelText('启用日历同步'));
      await pass(600);
      await pass(100);
      expect(core.asked('sync:enable-category')).toEqual(asked);
    }
  });

  it('switches the other ways off before its own goes on, and tells what failed last and what a sync left out', async () => {
    // Read at each connection test: the first attempt is refused, the second goes through.
    let connection: ReturnType<typeof refusal> | typeof CONNECTED = refusal('用户名或密码错误');
    const core = startFakeCore({
      'caldav:get-config': () => answer({ ...CALDAV, calendarUrl: 'https://dav.example/todo/' }),
      'caldav:get-status': () => answer({ ...CALDAV_STATUS, enabled: true, error: 'HTTP 500' }),
      'caldav:test-connection': () => connection,
      'caldav:save-config': () => DONE,
      'caldav:sync': () =>
        answer({
          timestamp: '',
          localToRemote: 0,
          remoteToLocal: 2,
          conflicts: 0,
          errors: ['买菜: HTTP 403'],
        }),
      'google-calendar:get-config': () => answer({ ...GOOGLE, enabled: true }),
      'google-calendar:save-config': () => DONE,
      'sync:disable-category': async () => {
        // A slow answer, so that there is a gap in which the user can click before the other
        // services are off.
        await new Promise((resolve) => setTimeout(resolve, 100));
        return DONE;
      },
    });
    await show(<CalDavSettings />);
    // The status is on and carries an error, the two conditions under which a page tells the last
    // failure when it opens.
    expect(screen.getByRole('alert').textContent).toBe('HTTP 500');
    await click(screen.getByLabelText('启用日历同步'));
    await pass(600);
    screen.getByText('用户名或密码错误');
    // A refused login must leave the other services alone.
    expect(core.asked('sync:disable-category')).toEqual([]);
    // Drops the requests of the failed attempt, so the order checked below belongs to the second
    // one.
    core.requests.length = 0;
    connection = CONNECTED;
    await click(screen.getByLabelText('启用日历同步'));
    await pass(600);
    // The user is quicker than that.
    await click(screen.getByText('立即同步'));
    await pass(100);
    // Keeps the requests that save, disable or sync, and drops the reads and connection tests,
    // whose order does not matter here.
    const steps = core.requests
      .map(({ channel }) => channel)
      .filter((name) => /save|disable|sync$/.test(name));
    // CalDAV is saved once before the others are switched off and once after. The sync clicked in
    // between comes last, so it has waited for the whole changeover.
    expect(steps).toEqual([
      ...['caldav:save-config', 'sync:disable-category', 'google-calendar:save-config'],
      ...['caldav:save-config', 'caldav:sync'],
    ]);
    // Google gets its own settings back with only enabled turned to false, so its calendar choice
    // is not lost.
    expect(core.asked('google-calendar:save-config')).toEqual([[GOOGLE]]);
    // The sync reply counts as a success but lists an error, so the page shows the counts together
    // with what was left out.
    expect(screen.getByRole('alert').textContent).toMatch(
      /^同步未全部完成.*上传: 0, 下载: 2\s买菜: HTTP 403/,
    );
  });

  it('stays off when the page is left after its server has refused it', async () => {
    const core = startFakeCore({
      'caldav:get-config': () => answer({ ...CALDAV, calendarUrl: 'https://dav.example/todo/' }),
      'caldav:get-status': () => answer(CALDAV_STATUS),
      'caldav:test-connection': () =>
        core.asked('caldav:test-connection')[1] ? DONE : refusal('用户名错误'),
      'caldav:save-config': () => DONE,
    });
    const { unmount } = await show(<CalDavSettings />);
    await click(screen.getByLabelText('启用日历同步'));
    await pass(600);
    screen.getByText('用户名错误');
    expect(screen.getByLabelText<HTMLInputElement>('启用日历同步').checked).toBe(false);
    unmount();
    await pass();
    expect(core.asked('caldav:test-connection')).toHaveLength(1);
    // Exactly one save, and it says off.
    expect(core.asked('caldav:save-config')).toMatchObject([[{ enabled: false }]]);
  });

  it('tells a refusal also where the user has gone meanwhile', async () => {
    startFakeCore({
      'caldav:get-config': () => answer({ ...CALDAV, calendarUrl: 'https://dav.example/todo/' }),
      'caldav:get-status': () => answer(CALDAV_STATUS),
      'caldav:test-connection': () => refusal('用户名错误'),
      'caldav:save-config': () => DONE,
    });
    const told: string[] = [];
    // Listens outside the page, because the page can show nothing once it is unmounted.
    const stop = subscribeNotify((event) => told.push(event.message));
    const { unmount } = await show(<CalDavSettings />);
    await click(screen.getByLabelText('启用日历同步'));
    // Leaves before the 600 ms are over, so the pending switch is carried out on leaving and its
    // refusal arrives when the page is gone.
    unmount();
    await pass();
    expect(told).toEqual(['日历同步没有启用：用户名错误']);
    // Without this the listener would go on collecting in later tests.
    stop();
  });

  it('saves nothing after a failed load', async () => {
    const core = startCore(refusal('读不了'));
    await show(<CalDavSettings />);
    type('用户名', 'you');
    // Longer than the 600 ms wait, so a save would have shown by now. The form never received the
    // stored settings, and saving it would replace them.
    await pass(1000);
    screen.getByText('读不了');
    expect(core.asked('caldav:save-config')).toEqual([]);
  });
});

it('explains an invalid consent, and syncs with Google only once a calendar is chosen', async () => {
  const calendars = [{ id: 'c', displayName: '团队', description: '', primary: true, accessRole: 'owner' }];
  const startAuth = vi
    .fn()
    .mockReturnValueOnce(refusal('Invalid client'))
    .mockReturnValue(answer({ calendars }));
  // The first request for the list fails, the later ones succeed. The consent brings its own list,
  // so this failure is met only when a calendar is picked.
  const list = vi.fn().mockReturnValueOnce(refusal('Google 没有回应')).mockReturnValue(answer({ calendars }));
  let connected = false;
  const core = startFakeCore({
    'google-calendar:get-config': () => answer({ ...GOOGLE, connected }),
    'google-calendar:start-auth': startAuth,
    'google-calendar:list-calendars': list,
    'google-calendar:save-config': () => DONE,
    'caldav:get-config': () => answer(CALDAV),
    'sync:disable-category': () => DONE,
  });
  await show(<GoogleCalendarSettings />);
  await click(screen.getByText('连接 Google 账号'));
  screen.getByText(/GOOGLE_CALENDAR_OAUTH_SETUP/);
  await click(screen.getByText('连接 Google 账号'));
  screen.getByText('授权成功！找到 1 个日历');
  // From here on the config read from the core says connected, as it would after a granted
  // consent.
  connected = true;

  await click(screen.getByLabelText('启用同步'));
  expect(isDisabled('立即同步')).toBe(true);
  expect(core.asked('sync:disable-category')).toEqual([]);
  await click(screen.getByText('访问权限: owner'));
  screen.getByText('Google 没有回应');
  expect(core.asked('sync:disable-category')).toEqual([]);
  await click(screen.getByLabelText('启用同步'));
  expect(isDisabled('立即同步')).toBe(false);
  expect(core.asked('sync:disable-category')).toEqual([['todos']]);
  expect(core.asked('google-calendar:save-config').at(-1)).toMatchObject([
    { enabled: true, calendarId: 'c' },
  ]);
});

it('offers a new consent to Google once the last one has run out', async () => {
  const settings = { ...GOOGLE, calendarId: 'c' };
  // The config says connected on the first read only. The list then fails, and the connect button
  // has to appear without the page being opened again.
  startFakeCore({
    'google-calendar:get-config': vi
      .fn()
      .mockReturnValueOnce(answer({ ...settings, enabled: true, connected: true }))
      .mockReturnValue(answer(settings)),
    'google-calendar:list-calendars': () => refusal('授权已过期,请重新授权'),
  });
  await show(<GoogleCalendarSettings />);
  screen.getByText('授权已过期,请重新授权');
  screen.getByText('连接 Google 账号');
});

describe('cloud backups', () => {
  // hasPassword tells that one is stored. The password itself is not part of what the page
  // receives.
  const target: CloudBackupTarget = {
    id: 'nas',
    name: 'NAS',
    baseUrl: 'https://nas.example',
    rootPath: '/b/',
    username: 'me',
    hasPassword: true,
    auto: true,
  };

  it('follows a run that began elsewhere', async () => {
    let busy = false;
    startFakeCore({ 'cloud-backup:config': () => answer({ busy, targets: [target] }) });
    await show(<CloudBackupSettings />);
    // The loop assigns the outer variable, which the config handler reads. Declaring a new one
    // here would cut that link.
    for (busy of [true, false]) {
      // Nothing is clicked, so the change can reach the buttons only through a poll within these
      // five seconds.
      await pass(5000);
      expect(['添加网盘', '立即备份', '下载最近备份'].map(isDisabled)).toEqual([busy, busy, busy]);
    }
  });

  it('leaves out a password that was not retyped, and keeps the dialog open after a refusal', async () => {
    const core = startFakeCore({
      'cloud-backup:config': () => answer({ busy: false, targets: [target] }),
      'cloud-backup:save': () => refusal('备份文件夹不能包含 ..'),
    });
    await show(<CloudBackupSettings />);
    await click(screen.getByLabelText('编辑网盘'));
    type('备份文件夹', '..');
    await click(screen.getByText('保存连接'));
    // The strict comparison also fails on a password key that is present but undefined, which
    // toEqual would let pass.
    expect(core.asked('cloud-backup:save')).toStrictEqual([[{ ...target, rootPath: '..' }]]);
    expect(screen.getByRole('dialog').textContent).toContain('备份文件夹不能包含 ..');
  });
});
