/*
 * Drives the real program through its Chinese interface to check what becomes of notes when it
 * quits, is killed, or when notes are merely opened or deleted. withProgram hands each test a new
 * data folder and a start function; starting twice runs the program again on the same folder, so
 * what the second run shows must have come from disk. The first run has to be over before the
 * second begins. Results are read from the page's fields or, as whole records, through the bridge
 * with readNotes.
 */
import { existsSync, mkdtempSync, readdirSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { toPageAddress } from '../../../common/addresses';
import type { NoteRecord } from '../../../common/types/notes/note';
import { removeFolder } from '../../support/cleanUp';
import { withMicrophone } from '../../support/microphone';
import type { Program, ProgramOptions } from '../../support/program';
import { startWithSourceEditor } from '../../support/screens/editors';
import { waitForBridge } from '../../support/waitForBridge';

/**
 * The folder outlives single runs, as start passes the same one however often it is called. It is
 * removed even when an assertion throws. Entries of env are spread after LC_ALL and can therefore
 * replace it.
 */
async function withProgram(
  use: (start: () => Promise<Program>, folder: string) => Promise<void>,
  env: ProgramOptions['env'] = {},
): Promise<void> {
  const userDataFolder = mkdtempSync(path.join(tmpdir(), 'zezar-data-'));
  try {
    await use(
      () => startWithSourceEditor({ userDataFolder, env: { LC_ALL: 'zh_CN.UTF-8', ...env } }),
      userDataFolder,
    );
  } finally {
    await removeFolder(userDataFolder);
  }
}

const source = (page: Page) => page.getByPlaceholder('开始写笔记');
const listed = (page: Page, name: string) => page.getByRole('listitem').filter({ hasText: name });
const title = (page: Page) => page.getByPlaceholder('笔记标题');

/**
 * Leaves the keyboard in the text field, so that callers can go on with page.keyboard.type.
 */
async function startNote(page: Page, name: string): Promise<void> {
  await page.getByRole('button', { name: '新建', exact: true }).click();
  await title(page).fill(name);
  await source(page).click();
}

/**
 * The question is a string because appBridge exists only in the page. A page that has just started
 * may not have it yet, hence the wait.
 */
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
    // Nothing waits between the last key and the stop, so the words have to be saved as part of
    // quitting.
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
    // This second is the loss that the test allows: text older than that must already be on disk.
    await sleep(1000);
    first.kill();
    // The second run may open the folder only after the first has ended.
    await first.exitCode;

    const second = await start();
    // The text may come back in the note itself or in a recovered draft, so the contents are
    // searched and not one title.
    await expect
      .poll(async () => (await readNotes(second.page)).map((note) => note.content))
      .toContain('written before the power failed');
    const notes = await readNotes(second.page);
    // None is right if the note itself held the text, one if a draft was made of it; two would be
    // a duplicate.
    expect(notes.filter((note) => note.title.includes('（恢复草稿）')).length).toBeLessThan(2);
    await second.stop();
  });
});

it('makes a note of a recording during which it is killed', async () => {
  await withProgram(async (start, folder) => {
    const first = await start();
    await startNote(first.page, '会议');
    await first.page.getByRole('button', { name: '录音', exact: true }).click();
    const pieces = path.join(folder, 'unfinished-recordings');
    // Gives false while the folder is missing, which has no length, so the poll goes on until
    // there is exactly one entry.
    await expect.poll(() => existsSync(pieces) && readdirSync(pieces)).toHaveLength(1);
    // Longer than the one second demanded below, which leaves room for losing the end of the
    // recording.
    await sleep(2000);
    first.kill();
    await first.exitCode;

    const second = await start();
    await listed(second.page, '录音（恢复草稿）').click();
    const [note] = (await readNotes(second.page)).filter(({ content }) => content.startsWith('![录音]'));
    // From "![录音](audio/a.webm)" this takes "audio/a.webm". A failed match gives null, which can't
    // be destructured, hence the empty array.
    const [, file = ''] = /\((audio\/.+)\)/.exec(note?.content ?? '') ?? [];
    // Decoding shows that the file can be played and not only that it exists. The duration is in
    // seconds.
    const seconds = second.page.evaluate<number>(`fetch('${toPageAddress(`app://${file}`)}')
      .then((answer) => answer.arrayBuffer())
      .then((bytes) => new AudioContext().decodeAudioData(bytes))
      .then(({ duration }) => duration)`);
    expect(await seconds).toBeGreaterThan(1);
    // The recovered pieces must be gone, while the folder itself stays: readdirSync would throw
    // without it.
    expect(readdirSync(pieces)).toEqual([]);
    await second.stop();
  }, withMicrophone());
});

it('writes no note that is only looked at', async () => {
  await withProgram(async (start) => {
    const { page, stop } = await start();
    const before = await readNotes(page);
    // With an empty list the loop and the comparison would pass without testing anything, and it
    // takes two notes to switch between them.
    expect(before.length).toBeGreaterThan(1);
    for (const note of before) {
      await listed(page, note.title).click();
      await expect.poll(() => title(page).inputValue()).toBe(note.title);
    }
    await page.keyboard.press('Control+s');
    // Gives a delayed save time to happen, so that it would show in the comparison of whole
    // records.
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
