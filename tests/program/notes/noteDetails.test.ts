/*
 * Drives one running program through its window and checks two features of a note: going back to a
 * stored version, and turning a plain mention of a title into a link. Notes are made and read
 * through the page's appBridge, while the steps under test go through the visible buttons, whose
 * names depend on the locale given at the start. Both tests share the program and its notes.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Program, startProgram } from '../../support/program';
import { RICH_TEXT } from '../../support/screens/editors';

let program: Program;
let page: Page;

beforeAll(async () => {
  program = await startProgram({ env: { LC_ALL: 'zh_CN.UTF-8' } });
  page = program.page;
  await page.getByRole('listitem').first().waitFor();
});
afterAll(() => program.stop());

const create = (title: string, content: string) =>
  page.evaluate<number>(
    `appBridge.notes.create(${JSON.stringify({ title, content })}).then(({ data }) => data.id)`,
  );
const read = (id: number) => page.evaluate(`appBridge.notes.getById(${id}).then(({ data }) => data.content)`);
const open = (title: string) => page.getByRole('listitem').getByText(title, { exact: true }).click();

/**
 * Picks no version by hand, so it takes the one that is offered first. The dialog must be gone
 * before the next call can reach the menu button.
 */
async function restoreNewest(): Promise<void> {
  await page.getByRole('main').getByRole('button', { name: '更多操作' }).click();
  await page.getByRole('menuitem', { name: '历史版本' }).click();
  await page.getByRole('button', { name: '恢复此版本' }).click();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
}

it('restores a version, and then what was typed just before', async () => {
  await page.evaluate(`appBridge.settings.set('noteHistoryEnabled', true)`);
  const id = await create('Diary', 'yesterday');
  await open('Diary');
  await page.locator(RICH_TEXT).getByText('yesterday').click();
  await page.keyboard.press('End');
  await page.keyboard.type(' and today');

  await restoreNewest();
  expect(await read(id)).toBe('yesterday');
  await expect.poll(() => page.locator(RICH_TEXT).textContent()).toBe('yesterday');
  // The first restore must have left 'yesterday and today' as the newest version, or this one
  // could not bring it back.
  await restoreNewest();
  expect(await read(id)).toBe('yesterday and today');
});

it('turns a mention into a backlink', async () => {
  await create('Plan', 'the goal');
  const id = await create('Meeting', 'Our plan is at https://site.example/Plan');
  await open('Plan');
  await page.getByRole('button', { name: '显示笔记详情' }).click();
  await page.getByRole('button', { name: '将该笔记中所有"Plan"转为双链' }).click();
  await page.getByText('反向链接 · 1').waitFor();
  // The word in the sentence takes the spelling of the title, while the same word inside the
  // address stays as it is.
  expect(await read(id)).toBe('Our [[Plan]] is at https://site.example/Plan');
});
