/*
 * Tests the indicator from the outside: a fake core answers the requests and pushes events, and
 * the checks read button names, toasts and the requests sent. The real SyncWatch and module
 * functions run in between; only the store's loadNotes is replaced. The cases cover a followed
 * pass, a pass with errors, a failed start and the choice between folder and calendar.
 */
import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import type { SyncCategory, SyncResult, SyncServiceStatus } from '../../../common/types/sync/syncService';
import { startFakeCore } from '../../api/fakeCore';
import { setLanguage } from '../../i18n/translate';
import { useStore } from '../../store/useStore';
import { subscribeNotify } from '../../ui/notify/notify';
import { SyncStatusIndicator } from './SyncStatusIndicator';

/**
 * One mock serves all the tests, so its calls are cleared before each. SyncWatch takes loadNotes
 * from the store at every reload and therefore finds this one.
 */
const loadNotes = vi.fn();
beforeEach(() => {
  setLanguage('zh-CN');
  loadNotes.mockClear();
  useStore.setState({ loadNotes });
});

/**
 * A successful pass that moved nothing; the tests spread it and change single counts.
 */
const IDLE: SyncResult = {
  success: true,
  uploaded: 0,
  downloaded: 0,
  deleted: 0,
  skipped: 0,
  errors: 0,
  errorDetails: [],
  duration: 1,
};

/**
 * Builds the core's answer with the given categories. The changes are spread last and replace
 * whole fields, so passing a config would also replace the categories.
 */
function status(syncCategories: readonly SyncCategory[], changes: Partial<SyncServiceStatus> = {}) {
  const v3: SyncServiceStatus = {
    ...{ serviceName: '', displayName: '', accountConfigured: true, enabled: true, syncing: false },
    ...{ status: 'idle', lastError: null, lastErrorCategory: null },
    ...{ lastSyncTime: 0, lastSyncDuration: 0, nextAutoSyncTime: 0, waitingUntil: 0 },
    config: {
      ...{ autoSync: false, autoSyncInterval: 5, autoSyncIntervalMs: 300_000, baseUrl: '', rootPath: '/' },
      ...{ username: 'me', hasSavedPassword: true, syncCategories, canEncryptCredentials: true },
    },
    ...changes,
  };
  return { v3 };
}

/**
 * Waits for the button, because the status arrives asynchronously and changes the name.
 */
const findButton = (name: string) => screen.findByRole('button', { name });

it('follows a pass, and reloads the notes only when it may have changed them', async () => {
  const core = startFakeCore({ 'sync:get-status': () => status(['notes', 'images']) });
  const { unmount } = render(<SyncStatusIndicator />);
  await findButton('全部就绪');

  act(() => core.push('sync:start', undefined));
  await findButton('笔记: 同步中... | 图片: 同步中...');
  // No progress was reported since the start, so this failure cannot have changed notes and must
  // not reload them.
  act(() => core.push('sync:error', { message: '连接被拒绝' }));
  await findButton('笔记: 异常 | 图片: 异常');
  act(() => core.push('sync:complete', IDLE));
  await findButton('全部就绪');
  expect(loadNotes).not.toHaveBeenCalled();

  // One downloaded item causes the first reload. The commit stage followed by an error causes the
  // second, because that pass may already have written.
  act(() => core.push('sync:complete', { ...IDLE, downloaded: 1 }));
  act(() => core.push('sync:progress', { stage: 'commit', progress: 0.9 }));
  act(() => core.push('sync:error', { message: '连接被重置' }));
  // Needs no waiting: reloadNotes calls loadNotes before its first await.
  expect(loadNotes).toHaveBeenCalledTimes(2);
  unmount();
  // Leaving the page must take every core listener along.
  expect(core.listenerCount()).toBe(0);
});

it('never calls a pass with errors ready', async () => {
  let answer = status(['notes']);
  const core = startFakeCore({ 'sync:get-status': () => answer });
  render(<SyncStatusIndicator />);
  await findButton('全部就绪');
  // Changed before the event is pushed, because a completion without success makes the watch ask
  // for the status again.
  answer = status(['notes'], { status: 'error', lastError: '同步完成但有 1 个错误' });
  act(() => core.push('sync:complete', { ...IDLE, success: false, errors: 1 }));
  await findButton('笔记: 异常');
});

it('shows a start that failed as an error, and offers to try again', async () => {
  const toasts: unknown[] = [];
  // Ends the subscription even when an expectation fails.
  onTestFinished(subscribeNotify((event) => toasts.push(event.message)));
  // The folder is off but carries an error, so its modules are still listed and can be started by
  // hand.
  startFakeCore({
    'sync:get-status': () =>
      status(['attachments'], { enabled: false, status: 'error', lastError: '连接被拒绝' }),
    'sync:manual-sync': () => ({ success: false, offline: true, error: '当前离线，已加入同步队列' }),
  });
  render(<SyncStatusIndicator />);
  await userEvent.click(await findButton('附件: 异常'));
  screen.getByText('连接被拒绝');
  await userEvent.click(await findButton('立即同步'));
  expect(toasts).toEqual(['当前离线，已加入同步队列']);
});

// Each row gives the folder switch, the expected label, the one channel that may be asked to
// synchronise, and the expected toasts. The calendar is on in both rows, so the first also proves
// that the folder hides it.
it.each([
  [true, '待办 (WebDAV)', 'sync:manual-sync', []],
  [false, '待办 (CalDAV)', 'caldav:sync', ['认证失败']],
])('with the folder on: %s, it shows "%s" and asks %s', async (enabled, label, channel, failures) => {
  const toasts: unknown[] = [];
  onTestFinished(subscribeNotify((event) => toasts.push(event.message)));
  const calendar = { enabled: true, calendarUrl: '' };
  const account = {
    serverUrl: '',
    username: '',
    password: '',
    syncInterval: '30',
    syncDirection: 'bidirectional',
  } as const;
  const core = startFakeCore({
    'sync:get-status': () => status(['todos'], { enabled }),
    'sync:manual-sync': () => IDLE,
    'caldav:get-config': () => ({ success: true, data: { ...calendar, ...account } }),
    'caldav:get-status': () => ({
      success: true,
      data: { ...calendar, syncing: false, lastSync: null, error: null, mappingCount: 0 },
    }),
    'caldav:sync': () => ({ success: false, error: '认证失败' }),
  });
  render(<SyncStatusIndicator />);
  await userEvent.click(await findButton('全部就绪'));
  screen.getByText(label);
  await userEvent.click(await findButton('立即同步'));
  // Keeps names such as "sync:manual-sync" and "caldav:sync" and drops "caldav:get-status", so an
  // extra pass would show up as a second entry.
  expect(core.requests.map((request) => request.channel).filter((name) => name.endsWith('sync'))).toEqual([
    channel,
  ]);
  // The toast comes only after the rejected request has been handled, hence the polling.
  await expect.poll(() => toasts).toEqual(failures);
});
