/*
 * Takes a device through backup, later changes, and a restore, with a second device syncing
 * through the same WebDAV account. The archive is made before the second note exists and before
 * the first one is spoiled, so the restored state can be told from the synced one. Restoring ends
 * the program and a new one comes up on the same debugging port, to which the test connects
 * afresh. Only then is the server let through again, and both devices must agree.
 */
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { createDevice } from '../../../core/services/sync/testDevices';
import { FakePrograms } from '../../desktop/support/FakePrograms';
import { cleanUpOnce, removeFolder } from '../../support/cleanUp';
import { useWebDav } from '../../support/peers/useWebDav';
import { findWindowPage } from '../../support/program';
import { endProgramIn } from '../../support/programInFolder';
import { openSettingsTab } from '../../support/screens/settings';
import { SyncDevice, startSyncDevice } from '../../support/screens/syncDevice';

const FILES = { 'images/whiteboard/图.png': 'a picture', 'audio/rec_1.webm': 'a recording' };

const dav = useWebDav('apache');

it('backs up to a server, restores from there, and brings the same to another device', async () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-data-'));
  const inData = (name: string) => path.join(folder, name);
  const dialogs = new FakePrograms();
  // Stands in for the system's file dialog and answers with this path, where the download is then
  // expected.
  dialogs.install('zenity', { output: inData('fetched.zip') });
  // The restore replaces the process that the test started, so whatever runs on the folder is
  // ended first and the folder removed after it.
  cleanUpOnce(async () => {
    await endProgramIn(folder);
    await removeFolder(folder);
    dialogs.uninstallAll();
  });
  // The folder of the fakes comes first, so its zenity is found before an installed one.
  const env = { LC_ALL: 'zh_CN.UTF-8', PATH: `${dialogs.env.PATH}:${process.env.PATH}` };
  const before = await startSyncDevice({ userDataFolder: folder, env });
  for (const [name, content] of Object.entries(FILES)) {
    mkdirSync(path.dirname(inData(name)), { recursive: true });
    writeFileSync(inData(name), content);
  }
  await before.ask('notes.create', { title: '备份之前', content: '旧' });
  await backUpAndDownload(before.program.page);
  await expect.poll(() => existsSync(inData('fetched.zip'))).toBe(true);

  await before.ask('notes.create', { title: '备份之后', content: '新' });
  await before.connect(dav.account);
  await before.sync();
  const other = await createDevice('other', dav.account);
  const titlesOfOther = () => Object.values(other.state().notes).map(({ title }) => title);
  await other.sync();
  const titles = titlesOfOther().sort();
  expect(titles).toEqual(expect.arrayContaining(['备份之前', '备份之后']));
  const contentOfOther = () => other.notes.findAll().notes.find(({ title }) => title === '备份之前')?.content;
  const { id } = await before.findNote('备份之前');
  // Spoiled after the backup and synced to both devices, so that the old content can come back
  // only from the archive.
  await before.ask('notes.update', id, { content: '写坏了' });
  await before.sync();
  await other.sync();
  expect(contentOfOther()).toBe('写坏了');

  // Without the account's server the program shows what the archive holds, and nothing that a sync has brought.
  dav.proxy.fail({ method: 'GET', times: Number.POSITIVE_INFINITY }, 403);
  // With the files deleted, finding them again shows that the archive holds them too.
  for (const name of Object.keys(FILES)) rmSync(inData(name));
  const browser = before.program.page.context().browser();
  // Listens before the click, as the old browser may be gone before anyone waits for it. Until it
  // has gone, the port could still lead to the old window.
  const browserIsGone = new Promise((resolve) => browser?.once('disconnected', resolve));
  const dataTab = await openSettingsTab(before.program.page, '数据管理');
  await dataTab.getByRole('button', { name: '从备份恢复' }).click();
  expect(await before.program.exitCode).toBe(0);
  await browserIsGone;

  const page = await findWindowPage(before.program.debuggingPort);
  await page.getByRole('button').first().waitFor();
  const after = new SyncDevice({ ...before.program, page });
  const restored = (await after.readNotes()).map(({ title }) => title);
  expect(restored.sort()).toEqual(titles.filter((title) => title !== '备份之后'));
  expect(Object.keys(FILES).map((name) => readFileSync(inData(name), 'utf8'))).toEqual(Object.values(FILES));

  dav.proxy.reset();
  // A rejected call becomes a string, which does not match, so the poll tries again.
  await expect.poll(() => after.ask('sync.forceFullSync').catch(String)).toMatchObject({ errors: 0 });
  await other.sync();
  expect(titlesOfOther().sort()).toEqual(titles);
  expect(await after.findNote('备份之后')).toMatchObject({ content: '新' });
  // The restored text must win on both devices, although the spoiled one was written later.
  expect([(await after.findNote('备份之前')).content, contentOfOther()]).toEqual(['旧', '旧']);
});

/**
 * Adds the account as a backup drive in the settings and waits for the success message before
 * downloading, so that the latest backup is the one just made.
 */
async function backUpAndDownload(page: Page): Promise<void> {
  const press = (name: string) => page.getByRole('button', { name }).click();
  await openSettingsTab(page, '云同步');
  await press('添加网盘');
  await page.getByLabel('WebDAV 地址').fill(dav.account.baseUrl);
  await page.getByLabel('用户名').fill(dav.account.username);
  await page.getByLabel('应用密码').fill(dav.account.password);
  await press('保存连接');
  await press('备份到所有网盘');
  await page.getByText('备份已完成，每个网盘各保留一份。').waitFor();
  await press('下载最近备份');
}
