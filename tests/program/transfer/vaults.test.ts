/*
 * Exports two notes into a folder, deletes them from the program, adds the files of a differently
 * built vault to that folder and imports everything. It then walks through the imported notes in
 * preview mode, where each link must open the right note and each picture must really load. The
 * folder dialogs are answered by a fake zenity, so export and import both use the same folder.
 */
import { copyFileSync, mkdirSync, mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import type { AppBridge } from '../../../common/bridge';
import { inProject } from '../../../scripts/paths.mjs';
import { FakePrograms } from '../../desktop/support/FakePrograms';
import { cleanUpOnce, removeFolder } from '../../support/cleanUp';
import { startWithSourceEditor } from '../../support/screens/editors';
import { openSettingsTab } from '../../support/screens/settings';

declare const appBridge: AppBridge;

/**
 * The first title has a colon, which some file systems refuse in file names. In the table the pipe
 * of the link is escaped, as a bare one would end the cell. No note is called 新想法, so that link
 * has no target.
 */
const NOTES = [
  { title: '计划: 春', content: '[[会议 A]]\n\n![图](images/logo.png)', tags: ['工作', 'a/b'] },
  { title: '会议 A', content: '| 去 | 到 |\n| --- | --- |\n| [[计划: 春\\|计划]] | [[新想法]] |' },
];
/** As people lay them out. */
const VAULT = {
  'Start.md': '[[People/Anna Smith]] [setup](Setup.md)\n\n![one](images/one.png)',
  'People/Anna Smith.md': '---\ntags: ["friends"]\n---\n# Anna\n\n[[Start|back]]',
  'Setup.md': '```sh\n# install the tools\n```\n\n[[People/Anna Smith|Anna]]',
};

it('takes notes out as a vault and back in, and a vault of others, with pictures and links that open', async () => {
  const vault = mkdtempSync(path.join(tmpdir(), 'zezar-vault-'));
  const dialogs = new FakePrograms();
  dialogs.install('zenity', { output: vault });
  // The folder and the fake program are also cleared away when the test fails halfway.
  cleanUpOnce(async () => {
    await removeFolder(vault);
    dialogs.uninstallAll();
  });
  // The folder of the fakes stands first in PATH, so the fake zenity is found before an installed
  // one.
  const { page, userDataFolder, stop } = await startWithSourceEditor({
    env: { LC_ALL: 'zh_CN.UTF-8', PATH: `${dialogs.env.PATH}:${process.env.PATH}` },
  });
  mkdirSync(path.join(userDataFolder, 'images'), { recursive: true });
  copyFileSync(inProject('logo.png'), path.join(userDataFolder, 'images/logo.png'));
  await page.evaluate(async (notes) => {
    // A new data folder comes with notes of its own. They are deleted, as the export below must
    // count exactly 2.
    const welcome = await appBridge.notes.getAll();
    for (const { id } of (welcome.success && welcome.data?.notes) || []) await appBridge.notes.delete(id);
    for (const note of notes) await appBridge.notes.create(note);
  }, NOTES);

  const panel = await openSettingsTab(page, '数据管理');
  await panel.getByRole('button', { name: '选择文件夹导出' }).click();
  await panel.getByText('导出完成！成功：2 个，失败：0 个').waitFor();
  // Once these are deleted, the notes opened later can only come from the folder.
  await page.evaluate(async () => {
    const exported = await appBridge.notes.getAll();
    for (const { id } of (exported.success && exported.data?.notes) || []) await appBridge.notes.delete(id);
  });
  for (const [name, text] of Object.entries(VAULT)) {
    mkdirSync(path.dirname(path.join(vault, name)), { recursive: true });
    writeFileSync(path.join(vault, name), text);
  }
  mkdirSync(path.join(vault, 'images'));
  copyFileSync(inProject('logo.png'), path.join(vault, 'images/one.png'));
  await panel.getByRole('button', { name: '选择 Vault 文件夹导入' }).click();
  // The 2 exported notes and the 3 files of VAULT make 5.
  await panel.getByText('导入完成！成功：5 个，失败：0 个').waitFor();

  await page.locator('[data-tour="notes"]').click();
  await page.getByRole('listitem').getByText('计划: 春', { exact: true }).first().click();
  await page.getByLabel('预览模式').click();
  await expectPicture(page);
  await follow(page, '会议 A', '会议 A');
  // The link shows its alias, while the note that opens has the full title, whose colon must have
  // survived the way through a file.
  await follow(page, '计划', '计划: 春');
  await page.getByRole('listitem').getByText('Start', { exact: true }).first().click();
  await expectPicture(page);
  await follow(page, 'Anna Smith', 'Anna Smith');
  await follow(page, 'back', 'Start');
  // This is a plain Markdown link to a file, not a wiki link. The title comes from the file name,
  // and the line with # inside the code block is no heading.
  await follow(page, 'setup', 'Setup');
  await follow(page, 'Anna', 'Anna Smith');
  // Still 5, so following the links has not created any note.
  expect(await page.getByRole('listitem').count()).toBe(5);
  await stop();
});

/**
 * Clicks the link with the given text in the preview and waits until the title field shows the
 * expected note. The two differ where a link has an alias. Without exact, a name would also match
 * links that merely contain it.
 */
async function follow(page: Page, name: string, title: string): Promise<void> {
  await page.locator('.markdown-preview').getByRole('link', { name, exact: true }).click();
  await expect.poll(() => page.getByPlaceholder('笔记标题').inputValue()).toBe(title);
}

/**
 * naturalWidth is 0 while an image loads or when it is broken, and undefined without an image, so
 * only a loaded picture passes.
 */
async function expectPicture(page: Page): Promise<void> {
  const widthOf = `document.querySelector('.markdown-preview img')?.naturalWidth`;
  await expect.poll(() => page.evaluate(widthOf)).toBeGreaterThan(0);
}
