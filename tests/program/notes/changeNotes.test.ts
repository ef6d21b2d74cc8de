/*
 * Checks that title, text, undo steps and caret stay with their own note while the user changes
 * between notes and views. One program with the source editor serves the whole file, and notes are
 * stored through the bridge, opened from the list and read back by id. Notes stay from test to
 * test: the last one opens `Other`, which the second has made, so the order counts.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { Program } from '../../support/program';
import { startWithSourceEditor } from '../../support/screens/editors';
import { openView } from '../../support/screens/views';

let program: Program;
let page: Page;

beforeAll(async () => {
  program = await startWithSourceEditor({ env: { LC_ALL: 'zh_CN.UTF-8' } });
  page = program.page;
  await page.getByRole('listitem').first().waitFor();
});
afterAll(() => program.stop());

const title = () => page.getByPlaceholder('笔记标题');
const source = () => page.locator('[data-zezar-note-editor] textarea');
/**
 * Stores a note past the screen and gives its id. It is not opened by this, so `open` has to
 * follow.
 */
const create = (title: string, content: string) =>
  page.evaluate<number>(
    `appBridge.notes.create(${JSON.stringify({ title, content })}).then(({ data }) => data.id)`,
  );
const read = (id: number) => page.evaluate(`appBridge.notes.getById(${id}).then(({ data }) => data)`);

/**
 * Returns once the title field shows the note, so that the next keys cannot land in the former
 * one. The title must be unique in the list, as Playwright refuses to click when several entries
 * match.
 */
async function open(name: string): Promise<void> {
  await page.getByRole('listitem').getByText(name, { exact: true }).click();
  await expect.poll(() => title().inputValue()).toBe(name);
}

it('undoes nothing of another note in the title', async () => {
  await create('Alpha', 'one');
  await create('Beta', 'two');
  await open('Alpha');
  await title().press('Control+a');
  await title().press('Backspace');
  await title().pressSequentially('Gamma');
  await open('Beta');
  // Clearing and typing in Alpha has left steps to undo. Had they outlived the change of note,
  // these keys would put Alpha's words into Beta's title.
  await title().press('Control+z');
  await title().press('Control+z');
  expect(await title().inputValue()).toBe('Beta');
});

it('brings a deleted line back after a look at another note', async () => {
  const text = '- milk\n- more\n- meat';
  const id = await create('Shopping', text);
  await create('Other', 'two');
  await open('Shopping');
  await source().focus();
  // `- milk` and its line break take up 0 to 6, so 7 to 14 is the whole middle line with its
  // break.
  await page.evaluate('document.activeElement.setSelectionRange(7, 14)');
  await page.keyboard.press('Delete');
  await open('Other');
  // Gives the other note a step of its own, later than the deletion. The undo in `Shopping` must
  // pass it by.
  await source().press('End');
  await page.keyboard.type('!');
  await open('Shopping');
  expect(await source().inputValue()).toBe('- milk\n- meat');
  await source().press('Control+z');
  expect(await source().inputValue()).toBe(text);
  // Lands behind `more`, so the undo must also leave the caret there, at 13, with nothing selected
  // that the stroke would replace.
  await page.keyboard.type('!');
  await page.keyboard.press('Control+s');
  await expect.poll(() => read(id)).toMatchObject({ content: '- milk\n- more!\n- meat' });
});

it('keeps the caret while links on both sides of it are renamed', async () => {
  const id = await create('Road', '[[Road]] first half, second half [[Road]]');
  await open('Road');
  await title().fill('Street');
  await source().focus();
  // The first link is 8 long and ` first half,` 12, so the caret stands right behind the comma.
  // `[[Street]]` is 2 longer, so the caret has to move to keep its place.
  await page.evaluate('document.activeElement.setSelectionRange(20, 20)');
  // Types one more `x` at each poll, so the renaming falls between strokes. How many it takes is
  // open, hence `x+` in the pattern below.
  const typeOn = async () => {
    await page.keyboard.type('x');
    return source().inputValue();
  };
  await expect.poll(typeOn).toContain('[[Street]]');
  // Typed after the renaming: a caret that had jumped would put the `y` apart from the row of `x`.
  await page.keyboard.type('y');
  await page.keyboard.press('Control+s');
  const content = expect.stringMatching(/^\[\[Street]] first half,x+y second half \[\[Street]]$/);
  await expect.poll(() => read(id)).toMatchObject({ title: 'Street', content });
});

it('lets the user write on after the preview, also after a look at another view or note', async () => {
  const id = await create('Preview', 'one\ntwo');
  await open('Preview');
  await source().focus();
  await page.evaluate('document.activeElement.setSelectionRange(3, 3)');
  await page.getByRole('button', { name: '预览模式' }).click();
  await openView(page, 'todo');
  await openView(page, 'notes');
  // Nobody clicks into the text here. The focus has to return by itself, with the caret still at
  // 3, behind `one`.
  await expect.poll(() => page.evaluate('document.activeElement.tagName')).toBe('TEXTAREA');
  await page.keyboard.type('!');

  await page.getByRole('button', { name: '预览模式' }).click();
  // This time the note itself is left and opened again, and the `?` ends up at the end of the
  // text, not behind the `!`.
  await open('Other');
  await open('Preview');
  await page.getByRole('button', { name: '编辑模式' }).click();
  await page.keyboard.type('?');
  await page.keyboard.press('Control+s');
  await expect.poll(() => read(id)).toMatchObject({ content: 'one!\ntwo?' });
});
