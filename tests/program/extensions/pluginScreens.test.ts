/*
 * Follows a sample plugin through the screens of the program: its theme, its toolbar button, its
 * palette entry, its windows and the note it writes. The plugin's windows are frames, so the test
 * switches between locators of the page and locators inside the frame. At the end it turns the
 * plugin off and checks that what it added has gone, while the note stays.
 */
import { cpSync, mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { inProject } from '../../../scripts/paths.mjs';
import { removeFolder } from '../../support/cleanUp';
import { startProgram } from '../../support/program';
import { RICH_TEXT } from '../../support/screens/editors';

it('shows what a plugin adds to the window, and none of it once the plugin is off', async () => {
  const userDataFolder = mkdtempSync(path.join(tmpdir(), 'zezar-data-'));
  // Vitest runs these callbacks in reverse order, so the program registered below is stopped
  // before its folder is removed.
  onTestFinished(() => removeFolder(userDataFolder));
  // The plugin has to be in place before the start, since nothing in the test installs it later.
  cpSync(inProject('tests/support/samplePlugin'), path.join(userDataFolder, 'plugins/sample'), {
    recursive: true,
  });
  const { page, stop } = await startProgram({ userDataFolder, env: { LC_ALL: 'zh_CN.UTF-8' } });
  onTestFinished(stop);
  const main = page.getByRole('main');
  const frame = page.frameLocator('iframe');
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  // Matches the start of the attribute, so an entry is found even if more follows the id.
  const openView = (id: string) => page.locator(`[data-tour^="${id}"]`).click();
  const waitForTheme = (value: string) =>
    expect
      .poll(() => page.evaluate(`getComputedStyle(document.body).getPropertyValue('--sample-theme')`))
      .toBe(value);
  await waitForTheme('on');

  // From the toolbar: a window with the hooks, under the plugin's permissions.
  await page.emulateMedia({ colorScheme: 'light' });
  await button('打开待办窗口').click();
  // One line of text shows both that the colour scheme reached the frame and that a call without
  // its permission was refused.
  await frame.getByText('light · 插件 sample 没有权限: tags:read').waitFor();
  await frame.getByRole('button', { name: '添加' }).click();
  await frame.getByRole('button', { name: '浇花' }).click();
  await frame.getByText('浇花 ✓').waitFor();
  // The scheme changes while the window is open, and the frame has to follow without being opened
  // again.
  await page.emulateMedia({ colorScheme: 'dark' });
  await frame.getByText('dark · ').waitFor();
  await button('close').click();

  // From the palette: a window with the elements.
  await page.keyboard.press('Control+Shift+P');
  await page.getByRole('dialog').getByText('打开元素窗口').click();
  // Angle brackets and quotes have to come back unchanged in the message after writing, not be
  // taken for markup.
  await frame.locator('input').fill('<"标题">');
  await frame.getByText('回到顶部').click();
  await frame.getByText('第一篇笔记').click();
  // The editor is looked for in the page and not in the frame: a click on a note in the plugin's
  // window opens it in the program.
  await page.locator(RICH_TEXT).waitFor();
  await frame.getByRole('button', { name: '删除' }).click();
  await frame.getByText('草稿').waitFor({ state: 'detached' });
  for (const part of ['.pn-alert-success', '.pn-card-body', '.pn-spinner-sm'])
    await frame.locator(part).waitFor();
  await frame.getByRole('button', { name: '写入' }).click();
  await page.getByText('已写入: <"标题">').waitFor();
  // With the focus inside the frame, Escape has to find its way out to the window around it, which
  // then closes.
  await frame.locator('input').focus();
  await page.keyboard.press('Escape');
  await page.locator('iframe').waitFor({ state: 'detached' });

  // The note that it wrote is open, and leads to its view.
  await main.getByText('插件写的正文').waitFor();
  await main.getByRole('button', { name: '更多操作' }).click();
  await page.getByRole('menuitem', { name: '在图谱中查看' }).click();
  await main.getByText(/图谱中的笔记 \d/).waitFor();

  await openView('plugins');
  await button('已安装').click();
  await page.getByLabel('搜索插件').fill('每一样');
  // The plugin has been on since the start, so this click turns it off.
  await page.getByLabel('启用「样例」').click();
  await waitForTheme('');
  await page.locator('[data-tour^="graph"]').waitFor({ state: 'detached' });
  await openView('notes');
  // The note belongs to the user's data and outlives the plugin. Waiting for it also gives the
  // view time to appear before the button is counted once.
  await main.getByText('插件写的正文').waitFor();
  expect(await button('打开待办窗口').count()).toBe(0);
});
