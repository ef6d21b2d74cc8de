import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { callTool, callTools } from '../../support/peers/modelServer';
import { useModelServer } from '../../support/peers/useModelServer';
import { type Program, startProgram } from '../../support/program';
import { chooseSourceEditor, RICH_TEXT } from '../../support/screens/editors';

const server = useModelServer();
let program: Program;
let page: Page;

beforeAll(async () => {
  program = await startProgram({ env: { LC_ALL: 'zh_CN.UTF-8' } });
  page = program.page;
  // The first entry in the list shows that the page has loaded its notes.
  await page.getByRole('listitem').first().waitFor();
  await page.evaluate(`appBridge.ai.saveConfig(${JSON.stringify(server.config())})`);
});
afterAll(() => program.stop());

const panel = () => page.getByRole('dialog', { name: '问 AI' });
const click = (name: string) => panel().getByRole('button', { name, exact: true }).click();
const read = (id: number) =>
  page.evaluate<string>(`appBridge.notes.getById(${id}).then(({ data }) => data.content)`);

/** Undoes and redoes in the text that has the focus. */
async function expectSteps(id: number, back: readonly string[], forth: readonly string[]): Promise<void> {
  // Pairs each key with the text expected after it: back ['b', 'a'] and forth ['b', 'c'] press
  // Control+Z twice, then Control+Shift+Z twice.
  const steps = [...back.map((text) => ['z', text]), ...forth.map((text) => ['Shift+Z', text])];
  for (const [key, text] of steps) {
    await page.keyboard.press(`Control+${key}`);
    // Reads the stored note, not the screen, and polls because saving follows the key press with a
    // delay.
    await expect.poll(() => read(id)).toBe(text);
  }
}

async function say(text: string): Promise<void> {
  await panel().getByRole('textbox', { name: '消息' }).fill(text);
  await click('发送');
}

async function propose(skill: string, tool: string, args: object): Promise<void> {
  const reply = `请确认 ${tool}`;
  // Three turns of the model: it reads the skill, calls the tool that makes the card, and ends
  // with a text by which the end can be recognised.
  server.reply(callTool('read_skill', { skill }), callTool(tool, args), reply);
  await say('请帮我');
  await panel().getByText(reply).waitFor();
  // The reply's text can appear before the turn is over; the send button shows that the panel
  // takes messages again.
  await panel().getByRole('button', { name: '发送', exact: true }).waitFor();
}

it('leads to a new note without a mouse, and leaves the focus there', async () => {
  await page.keyboard.press('Control+k');
  await propose('notes', 'create_note', { title: '花园', content: '玫瑰' });
  await panel().getByRole('button', { name: '确认', exact: true }).press('Enter');
  await panel().getByRole('button', { name: '查看', exact: true }).press('Enter');
  await page.locator(RICH_TEXT).getByText('玫瑰').waitFor();
  const readFocused = () => page.evaluate('document.activeElement.localName');
  // `main` has the focus, neither the closed panel nor the body, so the keyboard user goes on at
  // the note.
  await expect.poll(readFocused).toBe('main');
  // An open panel gets the keyboard first, and closes when it has it.
  await page.keyboard.press('Control+k');
  await expect.poll(readFocused).toBe('textarea');
  await page.keyboard.press('Control+k');
  await panel().waitFor({ state: 'hidden' });
  expect(await readFocused()).toBe('main');
});

it('edits the open note, and keeps what was typed a moment before', async () => {
  const id = await page.evaluate<number>(
    `appBridge.notes.create({ title: '例会', content: '周三开会' }).then(({ data }) => data.id)`,
  );
  await page.getByRole('listitem').getByText('例会', { exact: true }).click();
  await page.keyboard.press('Control+k');
  await propose('notes', 'edit_note', { id, edits: [{ find: '周三', replace: '周四' }] });
  expect(server.requests[0]?.text).toContain('周三开会');

  // The click moves the focus from the panel into the note, near the start of its text; End then
  // goes behind the last character.
  await page
    .locator(RICH_TEXT)
    .getByText('周三开会')
    .click({ position: { x: 4, y: 8 } });
  await page.keyboard.press('End');
  await page.keyboard.type(' at ten');
  // Confirms without waiting for the typed words to be saved, so the edit has to be applied to the
  // text as it is in the editor.
  await click('确认');
  await expect.poll(() => page.locator(RICH_TEXT).textContent()).toBe('周四开会 at ten');
  expect(await read(id)).toBe('周四开会 at ten');

  await page.locator(RICH_TEXT).focus();
  // The first undo takes back only the assistant's edit, the second the typed words. Redo brings
  // them back in the opposite order.
  await expectSteps(id, ['周三开会 at ten', '周三开会'], ['周三开会 at ten', '周四开会 at ten']);
});

it('creates only the ticked todos', async () => {
  await propose('planning', 'create_todos', { todos: [{ content: '订票' }, { content: '订酒店' }] });
  await panel().getByRole('checkbox', { name: '订票' }).uncheck();
  await click('添加 1 条');
  await panel().getByRole('button', { name: '去待办' }).waitFor();
  const todos = await page.evaluate(
    'appBridge.todos.getAll().then(({ data }) => data.map((todo) => todo.content))',
  );
  expect(todos).toContain('订酒店');
  expect(todos).not.toContain('订票');
});

it('leaves the next card in its place while the pointer is among them', async () => {
  // A new conversation clears away earlier cards, so the buttons found below belong to the two new
  // ones.
  await click('新建对话');
  const cards = ['订票', '订酒店'].map((content) => ['create_todo', { content }] as const);
  server.reply(callTool('read_skill', { skill: 'planning' }), callTools(...cards), '请逐一确认');
  await say('请帮我');
  const confirm = panel().getByRole('button', { name: '确认', exact: true });
  // Measures the second card's button while both cards are waiting.
  const place = await confirm.last().boundingBox();
  await confirm.first().click();
  await panel().getByRole('button', { name: '去待办' }).waitFor();
  // The locator searches again on each use. Only the second card still has this button, and it
  // must not have moved up under the pointer, where a second click would confirm it unseen.
  expect(await confirm.boundingBox()).toEqual(place);
});

it('switches the theme at a word', async () => {
  await propose('settings', 'update_settings', { changes: [{ key: 'theme', value: 'dark' }] });
  // The card is accepted by a message here, not by its button.
  await say('好的');
  const readScheme = () => page.evaluate('getComputedStyle(document.documentElement).colorScheme');
  await expect.poll(readScheme).toBe('dark');
  // These are the three turns of `propose`; the word of consent causes no further request to the
  // model.
  expect(server.requests).toHaveLength(3);
});

it('edits the open source in one step, too', async () => {
  const id = await page.evaluate<number>(
    `appBridge.notes.create({ title: '清单', content: 'milk\\n' }).then(({ data }) => data.id)`,
  );
  await chooseSourceEditor(page);
  await page.getByRole('listitem').getByText('清单', { exact: true }).click();
  const source = page.locator('[data-zezar-note-editor] textarea[data-zezar-scroll-source]');
  await source.click();
  // Goes behind the final line break, so that the typed word forms a second line and the edit in
  // the first must leave it alone.
  await page.keyboard.press('Control+End');
  await page.keyboard.type('eggs');
  await page.keyboard.press('Control+k');
  await propose('notes', 'edit_note', { id, edits: [{ find: 'milk', replace: 'oat milk' }] });
  await click('确认');
  await expect.poll(() => source.inputValue()).toBe('oat milk\neggs');

  await source.focus();
  // Undo must return to 'milk\neggs' in one step, although the edit was made by the program and
  // not typed into the text field.
  await expectSteps(id, ['milk\neggs', 'milk\n'], ['milk\neggs', 'oat milk\neggs']);
});
