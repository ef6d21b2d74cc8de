import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import type { NoteRecord } from '../../../common/types/notes/note';
import { removeFolder } from '../../support/cleanUp';
import type { Program } from '../../support/program';
import { startWithSourceEditor } from '../../support/screens/editors';
import { waitForBridge } from '../../support/waitForBridge';

async function withProgram(
  use: (start: () => Promise<Program>, folder: string) => Promise<void>,
): Promise<void> {
  const userDataFolder = mkdtempSync(path.join(tmpdir(), 'zezar-data-'));
  try {
    await use(
      () => startWithSourceEditor({ userDataFolder, env: { LC_ALL: 'zh_CN.UTF-8' } }),
      userDataFolder,
    );
  } finally {
    await removeFolder(userDataFolder);
  }
}

const source = (page: Page) => page.getByPlaceholder('开始写笔记');
const listed = (page: Page, name: string) => page.getByRole('listitem').filter({ hasText: name });
const title = (page: Page) => page.getByPlaceholder('笔记标题');

async function startNote(page: Page, name: string): Promise<void> {
  await page.getByRole('button', { name: '新建', exact: true }).click();
  await title(page).fill(name);
  await source(page).click();
}

async function readNotes(page: Page): Promise<readonly NoteRecord[]> {
  await waitForBridge(page);
  const answer = (await page.evaluate('appBridge.notes.getAll({ limit: 1000 })')) as {
    readonly data: { readonly notes: readonly NoteRecord[] };
  };
  return answer.data.notes;
}

it('loses nothing when it quits in the middle of a sentence', async () => {
  await withProgram(async (start) => {
    const first = await start();
    await startNote(first.page, '计划');
    await first.page.keyboard.type('half a sen');
    await first.stop();

    const second = await start();
    await second.page.getByText('计划').first().click();
    await expect.poll(() => source(second.page).inputValue()).toBe('half a sen');
    await second.stop();
  });
});

it('loses at most the last second when it is killed', async () => {
  await withProgram(async (start) => {
    const first = await start();
    await startNote(first.page, '日记');
    await first.page.keyboard.type('written before the power failed');
    await sleep(1000);
    first.kill();
    await first.exitCode;

    const second = await start();
    await expect
      .poll(async () => (await readNotes(second.page)).map((note) => note.content))
      .toContain('written before the power failed');
    const notes = await readNotes(second.page);
    expect(notes.filter((note) => note.title.includes('（恢复草稿）')).length).toBeLessThan(2);
    await second.stop();
  });
});

it('writes no note that is only looked at', async () => {
  await withProgram(async (start) => {
    const { page, stop } = await start();
    const before = await readNotes(page);
    expect(before.length).toBeGreaterThan(1);
    for (const note of before) {
      await listed(page, note.title).click();
      await expect.poll(() => title(page).inputValue()).toBe(note.title);
    }
    await page.keyboard.press('Control+s');
    await sleep(2000);
    expect(await readNotes(page)).toEqual(before);
    await stop();
  });
});

it('brings back what was thrown away', async () => {
  await withProgram(async (start) => {
    const { page, stop } = await start();
    await startNote(page, '旧清单');
    await page.keyboard.type('milk');
    await listed(page, '旧清单').click({ button: 'right' });
    await page.getByRole('menuitem', { name: '删除笔记' }).click();
    await page.getByRole('button', { name: '回收站' }).click();
    await page.getByText('旧清单').first().click({ button: 'right' });
    await page.getByRole('menuitem', { name: '恢复', exact: true }).click();
    await page.getByRole('button', { name: '返回笔记' }).click();
    await listed(page, '旧清单').click();
    await expect.poll(() => source(page).inputValue()).toBe('milk');
    await stop();
  });
});
