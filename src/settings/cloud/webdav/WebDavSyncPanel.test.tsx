/*
 * Runs the whole panel against a fake core and judges it by its captions and by the requests that
 * reach the core. A test opens the panel with its own answers by channel name, presses and types
 * as a user would, and then reads the screen or the list of requests. Unless a test says
 * otherwise, the core reports a stored account at a custom server. Syncs are played in by pushing
 * an event, which makes the panel read its status again in the middle of typing.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import type { SyncResult } from '../../../../common/types/sync/syncService';
import { startFakeCore } from '../../../api/fakeCore';
import { PAGE_ANSWERS, renderTab } from '../../shared/renderTab';
import { testSyncStatus } from '../testSyncStatus';
import { WebDavSyncPanel } from './WebDavSyncPanel';

/**
 * The address isn't the preset provider's, so the password field of the stored account is labelled
 * "更新密码" and not "更新应用密码".
 */
const account = { username: 'me', baseUrl: 'https://old.example/dav', rootPath: '/Zezar/' };
const status = testSyncStatus({}, account);
const synced: SyncResult = {
  success: true,
  uploaded: 1,
  downloaded: 2,
  deleted: 0,
  skipped: 3,
  errors: 0,
  errorDetails: [],
  duration: 1,
};

/**
 * The selector passes over the same words in titles and running text, such as "清理未引用图片", which
 * also heads the dialog. The async act lets the promises that a click starts settle before the
 * next step looks at the screen.
 */
const press = (name: string) =>
  act(async () => void fireEvent.click(screen.getByText(name, { selector: 'button, button *, label *' })));
const field = (label: string) => screen.getByLabelText<HTMLInputElement>(label);
const type = (label: string, value: string) => fireEvent.change(field(label), { target: { value } });
/**
 * Leaving a field is what saves it in the advanced section; there is no save button to press.
 */
const leave = (label: string) => act(async () => void fireEvent.blur(field(label)));

async function open(answers: Parameters<typeof startFakeCore>[0] = {}) {
  // The order of the spreads matters: a test's answers come last and so replace the page's own and
  // the stored status.
  const core = startFakeCore({ ...PAGE_ANSWERS, 'sync:get-config': () => status, ...answers });
  await renderTab(<WebDavSyncPanel />);
  const hearSync = () => act(async () => core.push('sync:complete', synced));
  return { ...core, hearSync };
}

it('keeps what is typed into the wizard through a sync, and goes back a step when the account is refused', async () => {
  const core = await open({
    'sync:test-connection': () => true,
    'sync:switch-service': () => Promise.reject(new Error('认证失败')),
  });
  for (const name of ['高级设置', '更换服务器或账号']) await press(name);
  type('用户名', 'you');
  // The user name plays no part in isDirty. It outlives this sync only because the flow is
  // "switch" and no longer "auto".
  await core.hearSync();
  type('密码', 'new');
  type('WebDAV 地址', 'ftp://new.example');
  expect(screen.getByText<HTMLButtonElement>('下一步').disabled).toBe(true);
  screen.getByText('地址要以 https:// 或 http:// 开头');
  type('WebDAV 地址', 'https://new.example');
  await core.hearSync();
  for (const name of ['下一步', '测试连接并继续', '切换并同步']) await press(name);

  // The root path was never typed, so the stored one has to come along with the three new values.
  const typed = { ...account, username: 'you', password: 'new', baseUrl: 'https://new.example' };
  expect(core.asked('sync:switch-service')).toEqual([['Zezar-v3', typed]]);
  // The refusal stands both in the banner and in the wizard's test result. Its word "认证" is also
  // what brings the button for clearing leftovers into the banner.
  for (const text of ['切换失败：认证失败', '连接被拒绝：认证失败', '重新测试连接', '清除残留配置'])
    screen.getByText(text);
});

it('leaves the todos to a calendar that is on when an account is set up', async () => {
  const calendar = {
    enabled: true,
    calendarId: 'c',
    connected: true,
    syncInterval: '30',
    syncDirection: 'upload',
  };
  const core = await open({
    'sync:get-config': () => testSyncStatus({ enabled: false, accountConfigured: false }),
    'google-calendar:get-config': () => ({ success: true, data: calendar }),
    'sync:test-connection': () => true,
    'sync:disable-category': () => ({ success: true }),
    'sync:switch-service': () => ({ success: true }),
    'sync:toggle-auto-sync': () => ({ success: true }),
  });
  await press('开始配置');
  type('坚果云账号（邮箱）', 'you');
  type('应用密码', 'pw');
  for (const name of ['下一步', '测试连接并继续', '启用同步']) await press(name);
  // Only the channels that turn something off or switch the service are kept, which leaves their
  // order to be compared without the readings in between.
  const changes = core.requests.map(({ channel }) => channel).filter((name) => /disable|switch/.test(name));
  expect(changes).toEqual(['sync:disable-category', 'sync:switch-service']);
});

it.each([
  [false, '连接失败：该地址不是 WebDAV 服务', '请检查地址、用户名和密码。'],
  ['服务器错误 (503)', '连接失败：服务器错误 (503)', /^稍后再试/],
])('does not let the wizard go on after the test has answered %j', async (answer, report, advice) => {
  // The core can fail a test in two ways, by answering false or by rejecting, and both must hold
  // the wizard back.
  await open({
    'sync:test-connection': () => (answer === false ? answer : Promise.reject(new Error(String(answer)))),
  });
  for (const name of ['高级设置', '更换服务器或账号']) await press(name);
  type('密码', 'new');
  for (const name of ['下一步', '测试连接并继续']) await press(name);
  for (const text of [report, advice, '重新测试连接']) screen.getByText(text);
});

it('saves only a changed field, sends a password only when one is typed, and loses nothing typed meanwhile', async () => {
  let finishSave = () => {};
  const core = await open({
    'sync:save-config': ({ password: _, ...place }) =>
      new Promise((resolve) => {
        // The save stays open until the test ends it, so that typing can go on meanwhile. The
        // answer takes over the place that was sent, without the password.
        finishSave = () => resolve({ ...status, config: { ...status.config, ...place } });
      }),
  });
  await press('高级设置');
  // Nothing has been typed yet, so this must send nothing; a request from here would show up as a
  // third one below.
  await leave('更新密码');
  type('远程根目录', '/新/');
  await core.hearSync();
  await leave('远程根目录');
  // Typed while the first save is still under way, so its answer must not empty this field.
  type('更新密码', 'new');
  await act(async () => finishSave());
  await leave('更新密码');
  await act(async () => finishSave());

  const moved = { ...account, rootPath: '/新/' };
  // The strict comparison also tells a missing password from one that is present but undefined.
  expect(core.asked('sync:save-config').flat()).toStrictEqual([moved, { ...moved, password: 'new' }]);
  expect(field('更新密码').value).toBe('');
});

it.each([
  [synced, '同步完成：上传 1，下载 2，跳过 3'],
  [{ ...synced, success: false, errorDetails: ['空间不足'] }, '同步失败：空间不足'],
  [{ success: false, offline: true, error: '离线' } as const, '内容已保存在本机，联网后会自动重试同步'],
])('tells how a sync has ended: %#', async (result, report) => {
  await open({ 'sync:manual-sync': () => result });
  await press('立即同步');
  screen.getByText(report);
});

it('does not disconnect an account that could not be paused', async () => {
  const core = await open({ 'sync:disable': () => Promise.reject(new Error('请等待')) });
  // This button has only an icon and an aria-label, so `press`, which looks for text, can't find
  // it.
  fireEvent.click(screen.getByLabelText('断开账户'));
  await press('确认断开');
  screen.getByText('断开失败：请等待');
  expect(core.asked('sync:disconnect')).toEqual([]);
});

it('deletes unused pictures of the chosen age, and only when that is confirmed', async () => {
  const core = await open({
    'sync:get-unused-images-stats': () => ({ success: true, data: { orphanedCount: 2, totalSizeMB: 1.5 } }),
    'sync:cleanup-unused-images': () => ({ success: true, data: { deletedCount: 1, totalSize: 2 ** 19 } }),
  });
  await press('清理未引用图片');
  // The line break in the message is matched as a space. The 30 days are the choice that the card
  // starts with.
  screen.getByText(/^发现 2 个未引用图片，共 1.50 MB，超过 30 天未被使用 此操作/);
  for (const name of ['取消', '全部', '清理未引用图片']) await press(name);
  screen.getByText(/1.50 MB 此操作/);
  await press('确认删除');
  screen.getByText('已清理 1 个文件，释放 0.50 MB');
  // One request in all: the dialog that was cancelled sent none, and "全部" arrives as the number 0.
  expect(core.asked('sync:cleanup-unused-images')).toEqual([[0]]);
});
