/*
 * Takes one device through the life of a sync account on a WebDAV server: a refused password, the
 * first upload, a conflict, a pause and the end of the connection. Each stage needs the state that
 * the one before has left. The page is operated through `press` and `see`, while `dav` reads and
 * writes the server's files directly and so also plays the other device.
 */
import { expect, it } from 'vitest';
import { useWebDav } from '../../support/peers/useWebDav';
import { findUnknownNames, openSettingsTab, readNames } from '../../support/screens/settings';
import { startSyncDevice } from '../../support/screens/syncDevice';

const dav = useWebDav('apache');

it('sets up WebDAV after a wrong password, asks about a conflict, pauses, resumes and disconnects', async () => {
  const device = await startSyncDevice();
  const { page } = device.program;
  // Clicks in the given order. Each click waits for its button, so one call can walk through
  // several steps of a dialog.
  const press = async (...names: string[]) => {
    for (const name of names) await page.getByRole('button', { name, exact: true }).click();
  };
  const see = (text: string | RegExp) => page.getByText(text).first().waitFor();
  const password = page.getByLabel('密码', { exact: true });
  await device.ask('notes.create', { title: '旅行', content: '第一稿' });

  const panel = await openSettingsTab(page, '云同步');
  await press('配置同步', '开始配置');
  await page.getByRole('radio', { name: '自建或其他 WebDAV' }).click();
  await page.getByLabel('WebDAV 地址').fill(dav.account.baseUrl);
  await page.getByLabel('用户名').fill(dav.account.username);
  await password.fill('wrong');
  await press('下一步', '测试连接并继续');
  await see(/^连接失败：.*认证失败/);
  await press('上一步');
  await password.fill(dav.account.password);
  // The button of the test has another name now, because one test has already failed.
  await press('下一步', '重新测试连接', '启用同步');
  await see('上次同步：刚刚');
  await see('下次自动同步：');
  await page.getByRole('button', { name: /^危险操作/ }).click();
  const names = (await readNames(panel)).filter((name) => !/^(全部|超过 \d+ 天)$/.test(name)); // choices
  expect(await findUnknownNames(page, names, '云同步')).toEqual([]);
  const id = (await device.findNote('旅行')).sync_id;
  expect(dav.read(`Zezar/notes/${id}.md`)).toBe('第一稿');

  // Another device changes the note, and so does this one.
  const manifest = JSON.parse(dav.read('Zezar/manifest.json') ?? '');
  // The note's file and its entry in the manifest are changed together, as a sync from elsewhere
  // would leave them. With the edit that follows here, both sides differ from the 第一稿 they last
  // had in common, which makes it a conflict.
  Object.assign(manifest.files[id], { v: 9, t: Date.now(), h: 'changed', dev: 'other' });
  dav.write(`Zezar/notes/${id}.md`, '那边写的');
  dav.write('Zezar/manifest.json', JSON.stringify(manifest));
  await device.edit('旅行', { content: '这边写的' });
  // The full check, since an ordinary sync is only queued on a machine without a network.
  await press('检查', '确认检查');
  await page.getByRole('tab', { name: '对比' }).click();
  await see('那边写的');
  await press('使用本地版本');
  await see('全量检查已完成');
  // Choosing the local version has to replace the text on the server as well.
  expect(dav.read(`Zezar/notes/${id}.md`)).toBe('这边写的');

  await press('停用同步', '恢复同步');
  await see('同步运行中');
  await press('断开账户', '确认断开');
  await see('连接云端，开始多端同步');
  expect(await device.ask('sync.getConfig')).toMatchObject({ accountConfigured: false, enabled: false });
});
