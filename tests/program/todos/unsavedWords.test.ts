import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { cleanUpOnce, removeFolder } from '../../support/cleanUp';
import { startProgram } from '../../support/program';
import { openView } from '../../support/screens/views';
import { waitForBridge } from '../../support/waitForBridge';

/** Longer than a draft waits for the next key. */
const PAUSE_MS = 1500;

it('keeps what is typed about todos and in the timeline when it is killed, or a note is gone', async () => {
  // Made here and not left to startProgram, as the three runs must share it.
  const userDataFolder = mkdtempSync(path.join(tmpdir(), 'zezar-data-'));
  const removeData = cleanUpOnce(() => removeFolder(userDataFolder));
  const start = async () => {
    const program = await startProgram({ userDataFolder, env: { LC_ALL: 'zh_CN.UTF-8' } });
    await waitForBridge(program.page);
    return program;
  };
  const openTodo = async (page: Page) => {
    await openView(page, 'todo');
    await page.getByText('Pack').first().dblclick();
    return page.getByRole('dialog', { name: '编辑待办事项' });
  };

  const first = await start();
  await first.page.evaluate("appBridge.todos.create({ content: 'Pack' })");
  await openView(first.page, 'todo');
  await first.page.getByRole('button', { name: '新建' }).first().click();
  await first.page.keyboard.type('call mum');
  // Escape before the dialog stands would keep them only for this run.
  await expect.poll(() => first.page.getByLabel('待办内容').inputValue()).toBe('call mum');
  await first.page.keyboard.press('Escape');
  const typed = await openTodo(first.page);
  await typed.getByLabel('待办内容').fill('Pack light');
  await typed.locator('.wysiwyg-editor-content').click();
  await first.page.keyboard.type('no boots');
  await typed.getByPlaceholder('添加子任务...').fill('socks');
  // A kill leaves no chance to save on the way out, so the drafts have to be written before it.
  await sleep(PAUSE_MS);
  first.kill();
  await first.exitCode;

  const second = await start();
  const { page } = second;
  const again = await openTodo(page);
  await again.getByText('no boots').waitFor();
  // The dialog was never saved, so these words can come only from the draft.
  expect(await again.getByLabel('待办内容').inputValue()).toBe('Pack light');
  expect(await again.getByPlaceholder('添加子任务...').inputValue()).toBe('socks');
  await again.getByRole('button', { name: '取消' }).click();
  await page.getByRole('button', { name: '新建' }).first().click();
  await page.getByRole('button', { name: '接着写' }).click();
  await expect.poll(() => page.getByLabel('待办内容').inputValue()).toBe('call mum');
  await page.keyboard.type(' today');
  // Typing without a click shows that the restored field has the focus with the caret at its end:
  // 'call mum' + ' today'.
  expect(await page.getByLabel('待办内容').inputValue()).toBe('call mum today');
  await page.keyboard.press('Escape');

  const id = await page.evaluate<number>(
    "appBridge.notes.create({ content: 'record' }).then(({ data }) => data.id)",
  );
  await openView(page, 'timeline');
  await page.locator('[data-timeline-bubble]').getByText('record').click({ button: 'right' });
  await page.getByRole('menuitem', { name: '编辑' }).click();
  await page.getByLabel('编辑记录').fill('record of the day');
  // Deleted through the bridge while the editor is open, so the save below has no note left to
  // change.
  await page.evaluate(`appBridge.notes.delete(${id})`);
  await page.locator('[data-timeline-bubble]').getByText('record').waitFor({ state: 'detached' });
  await page.keyboard.press('Control+Enter');
  await page.getByLabel('编辑记录').waitFor({ state: 'detached' });
  // An orderly end this time, unlike the kill above, so the exit code has to be 0.
  await second.stop();
  expect(await second.exitCode).toBe(0);

  const third = await start();
  const contents = 'appBridge.notes.getAll({}).then(({ data }) => data.notes.map(({ content }) => content))';
  expect(await third.page.evaluate(contents)).toContain('record of the day');
  await third.stop();
  await removeData();
});
