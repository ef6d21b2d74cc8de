/*
 * Tests the note windows and the focus companion that open beside the main window. All windows are
 * pages of one browser context: findPage waits for one by the type in its address, and ask calls
 * the window bridge from inside a given page, so the answer concerns that page's window. Each test
 * starts its own program. The expected positions fit a screen 1600 pixels wide.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import type { Bounds } from '../../common/types/system/window';
import { type Program, startProgram } from '../support/program';
import { RICH_TEXT, startWithSourceEditor } from '../support/screens/editors';
import { waitFor } from '../support/waitFor';

const findPage = ({ page }: Program, kind: string): Promise<Page> =>
  waitFor(`the ${kind} window`, () =>
    page
      .context()
      .pages()
      .find((candidate) => candidate.url().includes(`type=${kind}`)),
  );
/**
 * The question is the name of a bridge method, so this also gives orders such as close and
 * minimize.
 */
const ask = (page: Page, question: string) => page.evaluate(`appBridge.window.${question}()`);

const source = (page: Page) => page.getByPlaceholder('开始写笔记');

it('opens a note where it was dropped, and closes it only once it is saved', async () => {
  const program = await startProgram();
  await expect.poll(() => ask(program.page, 'isVisible')).toBe(true);
  await program.page.evaluate('appBridge.createNoteWindow(1, { x: 1590, y: 990 })');
  const note = await findPage(program, 'note');
  // A window of 1000 by 700 dropped at 1590, 990 would hang over the corner, so it is moved back
  // to 1600 - 1000 = 600 and 1000 - 700 = 300.
  await expect.poll(() => ask(note, 'getBounds')).toEqual({ x: 600, y: 300, width: 1000, height: 700 });

  // The page sets its own when its scripts have loaded.
  await expect.poll(() => note.evaluate(`'__flushEditorSaves' in window`)).toBe(true);
  // From here on the outcome of saving follows isSaved: false makes closing fail, true lets it
  // through.
  await note.evaluate(`{ window.isSaved = false; window.__flushEditorSaves = () => window.isSaved }`);
  await expect(ask(note, 'close')).rejects.toThrow('保存失败');
  await note.evaluate('window.isSaved = true');
  await ask(note, 'close').catch(() => {}); // the page goes before the answer comes
  const isOpen = async () => program.page.evaluate('appBridge.isNoteOpenInWindow(1)');
  await expect.poll(isOpen).toEqual({ success: true, isOpen: false });
});

it('edits a note in a window of its own, and the main window follows', async () => {
  const program = await startWithSourceEditor({ env: { LC_ALL: 'zh_CN.UTF-8' } });
  const { page } = program;
  const notice = page.getByText('此笔记已在独立窗口中打开');
  await page.getByRole('button', { name: '新建', exact: true }).click();
  await source(page).fill('typed here');
  await page.getByRole('button', { name: '在独立窗口打开' }).click();

  const note = await findPage(program, 'note');
  await expect.poll(() => source(note).inputValue()).toBe('typed here');
  await notice.waitFor();
  // While the tool watches a window, that never hears that it has lost the keyboard.
  await page.evaluate(`dispatchEvent(new Event('blur'))`);
  await source(note).fill('typed there');
  await expect.poll(() => source(page).inputValue()).toBe('typed there');

  // The window closes right after this, so the last words must reach the main window in the course
  // of closing.
  await source(note).fill('typed just before the end');
  await ask(note, 'close').catch(() => {}); // the page goes before the answer comes
  await expect.poll(() => source(page).inputValue()).toBe('typed just before the end');
  await notice.waitFor({ state: 'detached' });
});

it('lets who looks up a linked note write on where they were, and select words of the link', async () => {
  const program = await startProgram();
  await program.page.getByRole('listitem').first().waitFor();
  // The text is pasted into a quoted string of the evaluated code, so the doubled backslashes
  // become line breaks only there. Two of them start a new paragraph.
  const content = 'See [[Minutes]] first\\n\\nlast words';
  // The linked note is created first, so that the link has something to open. The second answer
  // supplies the id of the note to show.
  await program.page.evaluate(`appBridge.notes.create({ title: 'Minutes', content: 'On Thursday' })
    .then(() => appBridge.notes.create({ title: 'Report', content: '${content}' }))
    .then(({ data }) => appBridge.createNoteWindow(data.id))`);
  const report = await findPage(program, 'note');
  const text = report.locator(RICH_TEXT);
  const windows = () => report.context().pages().length;
  await text.getByText('last words').click();
  // Puts the cursor behind "last words", where the exclamation mark typed later must land.
  await report.keyboard.press('End');
  const before = windows();

  await text.getByText('Minutes').click();
  await expect.poll(windows).toBe(before + 1);
  // Typed without clicking back: it arrives in the text only if opening the link has left the
  // cursor where it was.
  await report.keyboard.type('!');
  await expect.poll(() => text.innerText()).toMatch(/See \[\[Minutes\]\] first\s+last words!/);

  // A double click begins with a single one, yet must end in a selection, and without the
  // brackets.
  await text.getByText('Minutes').dblclick();
  await expect.poll(() => report.evaluate('String(getSelection())')).toBe('Minutes');
});

it('shows the focus companion beside other programs, and lets it dock at the edge of the screen', async () => {
  const program = await startProgram();
  await expect.poll(() => ask(program.page, 'isFocused')).toBe(true);
  await program.page.evaluate(`appBridge.focusWindow.start({ todoId: 1, title: 'Write' })`);
  const companion = await findPage(program, 'focus');
  // The companion already exists as a page, but stays hidden until the main window is minimised.
  expect(await ask(companion, 'isVisible')).toBe(false);
  await ask(program.page, 'minimize');
  await expect.poll(() => ask(companion, 'isVisible')).toBe(true);
  expect(await ask(companion, 'isFocused')).toBe(false);

  const bounds = () => companion.evaluate<Bounds>('appBridge.window.getBounds()');
  const { x, y } = await bounds();
  // The point to grip, near the top edge and measured from the window's corner.
  const hold = [x + 150, y + 6] as const;
  await program.xdotool('mousemove', ...hold);
  // On a busy computer the window is on the screen some time after it has been shown.
  await companion.locator('main:hover').waitFor();
  await program.xdotool('mousedown', 1, 'sleep', 0.1);
  // Four steps instead of one jump: the pointer goes down by 50, 100, 150 and 200 pixels and
  // drifts 14 to the right.
  for (const share of [0.25, 0.5, 0.75, 1]) {
    await program.xdotool('mousemove', hold[0] + 14 * share, hold[1] + 200 * share, 'sleep', 0.05);
  }
  // The window follows the pointer only while the button is down.
  await expect.poll(bounds).toMatchObject({ y: y + 200 });
  await program.xdotool('mouseup', 1);
  // 1306, the left edge of the window when it is docked on the right. Docking changes x only; y
  // keeps the 200 pixels of the drag.
  const flush = 1600 - 294;
  await expect.poll(bounds).toMatchObject({ x: flush, y: y + 200 });

  // Away from the window, which then slides out until fewer than 50 of the 1600 columns are left
  // to it.
  await program.xdotool('mousemove', 700, 700);
  // How much a window must leave on the screen is up to the window manager.
  await expect.poll(async () => (await bounds()).x).toBeGreaterThan(1550);
  // The last column of the screen, 50 pixels below the top of the docked window, where its
  // remaining strip can be touched.
  await program.xdotool('mousemove', 1599, y + 250);
  await expect.poll(async () => (await bounds()).x).toBe(flush);
});
