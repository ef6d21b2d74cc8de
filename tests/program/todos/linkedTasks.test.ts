import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import type { NoteRecord } from '../../../common/types/notes/note';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { startProgram } from '../../support/program';
import { RICH_TEXT } from '../../support/screens/editors';
import { waitFor } from '../../support/waitFor';

/**
 * Matches linked tasks only, not plain ones, and takes the page because both windows have an
 * editor.
 */
const taskIn = (page: Page) => page.locator(`${RICH_TEXT} li.is-linked`);

it('keeps a task and its todo in step between two windows, and writes no note that is only opened', async () => {
  const program = await startProgram({ env: { LC_ALL: 'zh_CN.UTF-8' } });
  const { page } = program;
  const ask = async <Data>(request: string) =>
    (await page.evaluate<{ data: Data }>(`appBridge.${request}`)).data;
  await page.getByRole('listitem').first().waitFor();
  const todo = await ask<TodoRecord>(`todos.create({ content: '写提纲' })`);
  // In a spelling that the editor would change if it wrote the note.
  const content = `* [ ] [写提纲](<app://todo/${todo.sync_id}>)\n\n[清单](<app://todo-list/all>)\n`;
  // `JSON.stringify` escapes the line breaks and quotes, so the text can stand inside the
  // expression.
  const { id } = await ask<NoteRecord>(`notes.create(${JSON.stringify({ title: '甲篇', content })})`);
  const stored = () => ask<NoteRecord>(`notes.getById(${id})`);
  const before = await stored();

  await page.getByRole('listitem').filter({ hasText: '甲篇' }).click();
  await taskIn(page).getByRole('button', { name: '待办「写提纲」' }).waitFor();
  await page.getByRole('list', { name: '清单' }).getByText('写提纲').waitFor();
  await page.locator('[data-tour="todo"]').click();
  // Saves that are still waiting have to happen now, or one that comes late would escape the
  // comparison below.
  await page.evaluate('__flushEditorSaves()');
  expect(await stored()).toEqual(before);

  await page.evaluate(`appBridge.createNoteWindow(${id})`);
  const pages = () => page.context().pages();
  const note = await waitFor('the note window', () =>
    pages().find((other) => other.url().includes('type=note')),
  );
  const task = taskIn(note);
  // The cards are in the main window, which stays on the board while the other window is used.
  const card = (text: string) => page.locator('[data-todo-quadrant]').getByText(text, { exact: true });
  await task.getByRole('button', { name: '待办「写提纲」' }).waitFor();

  // While the tool watches it, the window believes that the user still writes there.
  await note.locator(RICH_TEXT).blur();
  await ask(`todos.update(${todo.id}, { content: '写大纲' })`);
  // The anchored pattern waits until the new text has arrived from the core. End and 初稿 then make
  // it 写大纲初稿.
  await task.locator('p', { hasText: /^写大纲$/ }).click();
  await note.keyboard.press('End');
  await note.keyboard.insertText('初稿');
  await card('写大纲初稿').waitFor();

  await task.getByRole('checkbox').click();
  await card('写大纲初稿').waitFor({ state: 'detached' });
  // The editor has now written the note, in its own spelling: a dash for the bullet and no angle
  // brackets around the link.
  await expect.poll(async () => (await stored()).content).toContain('- [x] [写大纲初稿](app://todo/');
  await ask(`todos.toggleComplete(${todo.id})`);
  await expect.poll(() => task.getByRole('checkbox').isChecked()).toBe(false);

  // A copied line is a plain task, and one that is cut and pasted stays linked.
  const line = task.locator('p', { hasText: '写大纲初稿' });
  // Presses keys separated by spaces, then waits until the selection is the expected one, so that
  // the editor has caught up before the next step. An empty string means that nothing is selected.
  const press = async (keys: string, selected: string) => {
    for (const key of keys.split(' ')) await note.keyboard.press(key);
    await expect.poll(() => note.evaluate('String(getSelection())')).toBe(selected);
  };
  // Selects the text of the line from Home to its end and then copies or cuts it.
  const take = async (key: string) => {
    await line.click();
    await press('Home', '');
    await press('Shift+End', '写大纲初稿');
    await note.keyboard.press(key);
  };
  const link = `[写大纲初稿](app://todo/${todo.sync_id})`;
  // Gives the stored lines with this text in their order, so the checks see both the links and the
  // sequence.
  const readLines = async () => (await stored()).content.match(/.*写大纲初稿.*/g);
  await take('Control+c');
  await press('Control+End', '');
  await press('Enter Control+v', '');
  await expect.poll(readLines).toEqual([`- [ ] ${link}`, '- [ ] 写大纲初稿']);
  await take('Control+x');
  // After the cut only the plain copy still has this text, so the locator finds a single line.
  // Pasting below it puts the linked line second.
  await note.locator(`${RICH_TEXT} li p`, { hasText: '写大纲初稿' }).click();
  await press('End Enter Control+v', '');
  await expect.poll(readLines).toEqual(['- [ ] 写大纲初稿', `- [ ] ${link}`]);
  await program.stop();
});
