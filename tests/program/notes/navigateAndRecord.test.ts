/*
 * Checks recording into notes and the timeline, and that search and outline lead the caret to the
 * right place. The tests share one program and one page. `WATCH_MICROPHONE`, set by the first,
 * still counts the pieces of sound for the next two, which merely set `heard` back, so the order
 * counts. Texts are read back through the bridge, independent of what the editor shows.
 */
import { readFileSync } from 'node:fs';
import path from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { withMicrophone } from '../../support/microphone';
import { type Program, startProgram } from '../../support/program';
import { chooseSourceEditor, RICH_TEXT } from '../../support/screens/editors';

let program: Program;
let page: Page;

beforeAll(async () => {
  program = await startProgram({ env: { LC_ALL: 'zh_CN.UTF-8', ...withMicrophone() } });
  page = program.page;
  await page.getByRole('listitem').first().waitFor();
});
afterAll(() => program.stop());

const read = (id: number) =>
  page.evaluate<string>(`appBridge.notes.getById(${id}).then(({ data }) => data.content)`);

/**
 * Stores the note through the bridge, then opens it from the list. The click does not wait for the
 * editor, so a test first has to touch something in the note's text.
 */
async function openNew(title: string, content: string): Promise<number> {
  const id = await page.evaluate<number>(
    `appBridge.notes.create(${JSON.stringify({ title, content })}).then(({ data }) => data.id)`,
  );
  await page.getByRole('listitem').getByText(title, { exact: true }).click();
  return id;
}

/** Keeps the streams that the page opens, and counts the pieces of sound that it is given. */
const WATCH_MICROPHONE = `
  window.heard = 0;
  window.MediaRecorder = class extends MediaRecorder {
    constructor(stream, options) {
      super(stream, options);
      window.stream = stream;
      this.addEventListener('dataavailable', ({ data }) => (heard += data.size > 0));
    }
  };
  undefined`;

it('records into the text at the caret, and frees the microphone', async () => {
  const id = await openNew('Spoken', 'before\n\nafter');
  await page.locator(RICH_TEXT).getByText('before').click();
  await page.keyboard.press('End');
  // Replaces the class that the page builds its recorder from, so it has to come before the
  // recording starts. The script ends in `undefined`, as `evaluate` would otherwise try to send
  // the class back.
  await page.evaluate(WATCH_MICROPHONE);
  await page.getByRole('button', { name: '录音', exact: true }).click();
  // Pieces without content add 0, so more than one shows that sound really arrives.
  await expect.poll(() => page.evaluate('heard')).toBeGreaterThan(1);
  await page.getByRole('button', { name: '点击停止' }).click();
  await page.locator(`${RICH_TEXT} .markdown-audio`).waitFor();
  await page.evaluate('__flushEditorSaves()');

  // The link must stand between the two words, where the caret was. Without a match `file` is
  // empty, and reading the folder in its place fails the test.
  const [, file = ''] = /^before\s+!\[录音]\((audio\/rec_\d+\.\w+)\)\s+after$/.exec(await read(id)) ?? [];
  expect(readFileSync(path.join(program.userDataFolder, file)).includes('Opus')).toBe(true);
  // A stream stays active as long as one of its tracks is live, so this tells that the microphone
  // was let go.
  expect(await page.evaluate('stream.active')).toBe(false);
  expect(await page.getByRole('alert').count()).toBe(0);
});

it('goes on recording in another view, where its sign ends it', async () => {
  const id = await openNew('Meeting', 'minutes');
  await page.locator(RICH_TEXT).getByText('minutes').waitFor();
  await page.getByRole('button', { name: '录音', exact: true }).click();
  await page.locator('[data-tour="todo"]').click();
  // Set back after the change of view, so that the pieces counted next were recorded there.
  await page.evaluate('heard = 0');
  await expect.poll(() => page.evaluate('heard')).toBeGreaterThan(1);
  // Nothing is written while the recording runs. The link comes when it is stopped, at the end of
  // the note, though another view is shown.
  expect(await read(id)).toBe('minutes');
  await page.getByRole('button', { name: '停止录音' }).click();
  await expect.poll(() => read(id)).toMatch(/^minutes\n\n!\[录音]\(audio\/rec_\d+\.\w+\)\n$/);
  await page.locator('[data-tour="notes"]').click();
});

it('keeps what is being recorded in the timeline when the window is about to close', async () => {
  await page.locator('[data-tour="timeline"]').click();
  await page.getByRole('textbox', { name: '新记录' }).fill('On the way');
  await page.evaluate('heard = 0');
  await page.getByRole('button', { name: '录音', exact: true }).click();
  await expect.poll(() => page.evaluate('heard')).toBeGreaterThan(1);
  // Calls the page's hook directly, as if the window were to close. The window stays, so the page
  // can still be asked what was stored.
  await page.evaluate(`__saveBeforeClose({ reason: 'close' })`);

  const stored = await page.evaluate('appBridge.notes.getAll().then(JSON.stringify)');
  // The notes come as JSON text, where a line break is a backslash and an `n`, hence the doubled
  // backslashes.
  expect(stored).toContain('On the way\\n\\n![录音](audio/rec_');
  await page.locator('[data-tour="notes"]').click();
});

it('lets who has searched a note that the search of the list has found write on at the match', async () => {
  const id = await openNew('Searched', 'one\n\ntwo\n\nthree');
  const search = page.getByPlaceholder('搜索笔记...');
  await search.fill('Searched');
  await page.getByRole('listitem').getByText('Searched', { exact: true }).click();
  await page.keyboard.press('Control+f');
  await page.getByPlaceholder('搜索大纲').pressSequentially('two');
  await page.getByText('正文内容（1/1）').waitFor();
  await page.keyboard.press('Escape');
  // `Escape` has to give the focus back to the text with the caret behind the match. Were `two`
  // still selected, the `!` would replace it.
  await page.keyboard.type('!');
  await expect.poll(() => read(id)).toBe('one\n\ntwo!\n\nthree');
  // The list would otherwise stay filtered, and the next tests have to find their notes in it.
  await search.fill('');
});

type Scrolling = Record<'scrollTop' | 'clientHeight' | 'scrollHeight', number>;
/**
 * Copies the three numbers into a plain object, which `evaluate` can hand over, unlike the element
 * itself.
 */
const READ_SCROLLING = `(({ scrollTop, clientHeight, scrollHeight }) => ({ scrollTop, clientHeight, scrollHeight }))(
  document.querySelector('[data-zezar-note-editor] textarea'))`;

it('leads to a heading in the source, and the next words go there', async () => {
  await chooseSourceEditor(page);
  // 28 characters 300 times make one line of 8400, which wraps many times. Counting line breaks
  // would therefore give a wrong height.
  const line = 'many words that wrap around '.repeat(300);
  const id = await openNew('Chapters', `# One\n${line}\n\n# Two\n${line}`);
  await page.locator('[data-zezar-note-editor] textarea').click();
  await page.keyboard.press('Control+f');
  await page.getByRole('button', { name: 'Two', exact: true }).click();
  await page.keyboard.type('!');
  await expect.poll(() => read(id)).toContain('\n# Two!\n');
  const { scrollTop, clientHeight, scrollHeight } = await page.evaluate<Scrolling>(READ_SCROLLING);
  // The same long line stands before and after the second heading, so that is about halfway down.
  // It may be off by less than one visible height.
  expect(Math.abs(scrollHeight / 2 - scrollTop)).toBeLessThan(clientHeight);
  await page.keyboard.press('Control+f');
  await page.keyboard.press('Escape');
});

it('brings matches in wrapped source lines into sight, and changes nothing', async () => {
  await chooseSourceEditor(page);
  const line = 'many words that wrap around '.repeat(300);
  // Three long lines of nearly the same height, with the second match at the end of the second.
  // `Needle` counts as a match in spite of its capital.
  const content = `${line}needle\n${line}Needle\n${line}`;
  const id = await openNew('Long', content);
  const source = page.locator('[data-zezar-note-editor] textarea');
  await source.click();
  await page.keyboard.press('Control+f');
  await page.getByPlaceholder('搜索大纲').pressSequentially('needle');
  // From the first of two matches, three steps lead to 2, 1 and 2, so the search also has to go
  // round.
  for (let step = 0; step < 3; step++) await page.keyboard.press('Enter');
  await page.getByText('正文内容（2/2）').waitFor();

  const { scrollTop, clientHeight, scrollHeight } = await page.evaluate<Scrolling>(READ_SCROLLING);
  // Two of three equal parts lie above the match, and it has to be between the upper and the lower
  // edge of what is shown.
  const matchTop = (scrollHeight * 2) / 3;
  expect(matchTop).toBeGreaterThan(scrollTop);
  expect(matchTop).toBeLessThan(scrollTop + clientHeight);
  expect(await source.inputValue()).toBe(content);

  // Typing on in the note must not be thrown back to a match.
  await page.getByRole('button', { name: '下一个 (Enter)' }).click();
  await page.keyboard.press('Control+End');
  await page.keyboard.type('needle');
  await page.keyboard.press('Control+s');
  // The typed word is a third match, so the search has counted again by now. The `!` that follows
  // must still land at the end of the note.
  await page.getByText('正文内容（1/3）').waitFor();
  await page.keyboard.type('!');
  await page.keyboard.press('Control+s');
  await expect.poll(() => read(id)).toBe(`${content}needle!`);
});
