import type { Locator, Page } from 'playwright-core';
import type { NoteRecord } from '../../../common/types/notes/note';
import { RICH_TEXT } from '../../support/screens/editors';
import { openSettingsTab } from '../../support/screens/settings';
import { openView } from '../../support/screens/views';
import { WhiteboardWindow } from '../../support/screens/whiteboard';
import { waitFor } from '../../support/waitFor';

/**
 * `own` and `exceptions` are tested against the names from listChanges, where a record that wasn't
 * there before is called 'new note 7'. So /^note/ accepts only a note that existed before the key.
 */
interface State {
  /**
   * Without it the tests set the editor to 'rich'.
   */
  readonly editor?: 'markdown';
  /** Brings the user there, who leaves `former` in the text. Another window is the only one beside the main one. */
  readonly enter: (page: Page, former: string) => Promise<unknown>;
  /** Where the keyboard is then. Nothing when no text has it. */
  readonly own?: RegExp;
  /** What was written there is only a question or a search, and may go. */
  readonly isFleeting?: boolean;
  /** Where the words belong after some keys, when not where these lead otherwise. */
  readonly exceptions?: Readonly<Record<string, RegExp>>;
}

/** Nothing opens, so the words may go, but only they. */
const ANYWHERE = /(?:)/;

const SOURCE = '[data-zezar-note-editor] textarea';
/**
 * A string also matches as part of a longer name, and the first match in the page is taken.
 */
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).first().click();

/**
 * Leaves the keyboard in the field, which the tests rely on. It adds to what is there, so a field
 * that comes filled has to be emptied first.
 */
async function write(page: Page, field: Locator, text: string): Promise<void> {
  await field.click();
  await page.keyboard.type(text);
}

/**
 * The clock in the title tells this note from those of earlier tests in the same list.
 */
async function openNote(page: Page, content: string): Promise<NoteRecord> {
  const { data } = await page.evaluate<{ data: NoteRecord }>(
    `appBridge.notes.create(${JSON.stringify({ title: `note ${Date.now()}`, content })})`,
  );
  await openView(page, 'notes');
  await page.getByRole('listitem').filter({ hasText: data.title }).first().click();
  // The click may return before the editor shows this note. Its title in the field proves that the
  // right one is open.
  await page.locator(`input[value="${data.title}"]`).waitFor();
  return data;
}

/**
 * The click lands in the middle of the text. Without End, the next words could split it into
 * something like 'forabc xyzmer', and `former` would count as lost.
 */
async function clickText(page: Page, text: string): Promise<void> {
  await page.locator(RICH_TEXT).getByText(text).click();
  await page.keyboard.press('End');
}

/**
 * Returns the new window's page, which is the one that wasn't there before the call. The main
 * window stays open behind it.
 */
async function openInWindow(page: Page, content: string): Promise<Page> {
  const { id } = await openNote(page, content);
  const pages = () => page.context().pages();
  const others = pages();
  await page.evaluate(`appBridge.createNoteWindow(${id})`);
  return waitFor('the window', () => pages().find((one) => !others.includes(one)));
}

async function openPanel(page: Page, key: string, name: string): Promise<void> {
  await page.keyboard.press(key);
  // Callers type right after this, so the focus must already be inside the panel, or their letters
  // would go into the note.
  await page.getByRole('dialog', { name }).locator(':focus').waitFor();
}

/**
 * Hands back the dialog, so that callers look for their field inside it and not in the list
 * behind.
 */
async function openTodo(page: Page): Promise<Locator> {
  await openView(page, 'todo');
  await press(page, '新建');
  const dialog = page.getByRole('dialog');
  await dialog.getByLabel('待办内容').waitFor();
  return dialog;
}

/**
 * The dialog for the source is reached from a board's menu, so a board is made first. It is left
 * open for the caller to type in.
 */
async function openSource(page: Page, entry: string): Promise<void> {
  const board = new WhiteboardWindow(page);
  const title = `board ${Date.now()}`;
  await board.create(title);
  await openView(page, 'notes');
  await board.open(title);
  await press(page, '更多工具与成图');
  await page.getByRole('menuitem', { name: entry }).click();
}

/**
 * Needs a note that already shows a formula, which is why callers create it with '$a$'. The page
 * may be the main window or the note's own.
 */
async function openFormula(page: Page, former: string): Promise<void> {
  await page.locator(RICH_TEXT).locator('math').first().dblclick();
  await write(page, page.getByLabel('LaTeX 公式'), former);
}

/**
 * The names are also written in STRONGEST and in the places of the layer tests, where a missing
 * one throws. A `from` pattern in KEYS that no longer fits a name just drops its pairs without a
 * word.
 */
export const STATES: Readonly<Record<string, State>> = {
  'rich text': {
    own: /^note/,
    enter: async (page, former) => {
      await openNote(page, former);
      await clickText(page, former);
    },
  },
  'source text': {
    editor: 'markdown',
    own: /^note/,
    enter: async (page, former) => {
      await openNote(page, former);
      await page.locator(SOURCE).click();
      await page.keyboard.press('Control+End');
    },
  },
  title: {
    own: /^title/,
    // The title made by openNote is emptied first, so that `former` is all of it.
    enter: async (page, former) => {
      await openNote(page, 'text');
      await page.getByLabel('笔记标题...').fill('');
      await write(page, page.getByLabel('笔记标题...'), former);
    },
  },
  tags: {
    own: /^管理标签/,
    isFleeting: true,
    // A field's place begins with the title of its dialog, so `own` is anchored to that and not to
    // the field's label.
    enter: async (page, former) => {
      await openNote(page, former);
      await press(page, /标签/);
      await write(page, page.getByLabel('添加标签'), former);
    },
  },
  "todo's text": {
    own: /待办/,
    enter: async (page, former) => write(page, (await openTodo(page)).getByLabel('待办内容'), former),
  },
  "todo's description": {
    own: /补充说明/,
    enter: async (page, former) =>
      write(page, (await openTodo(page)).locator('.wysiwyg-editor-content'), former),
  },
  "todo's tags": {
    own: /添加标签/,
    enter: async (page, former) => {
      const dialog = await openTodo(page);
      await dialog.getByLabel('待办内容').fill('text'); // Without words a todo isn't kept.
      await write(page, dialog.getByLabel('添加标签'), former);
    },
  },
  'quick add': {
    own: /添加今天的待办/,
    enter: async (page, former) => {
      await press(page, '首页');
      await write(page, page.getByPlaceholder('添加今天的待办'), former);
    },
  },
  'quick note': {
    own: /快速记录/,
    enter: async (page, former) => {
      await press(page, '首页');
      await write(page, page.getByRole('textbox', { name: '快速记录' }), former);
    },
  },
  timeline: {
    own: /新记录/,
    enter: async (page, former) => {
      await openView(page, 'timeline');
      await write(page, page.getByLabel('新记录'), former);
    },
  },
  menu: {
    // A menu has the keyboard and takes no text, so there is no `own`. After a key that opens
    // nothing, only losses are looked for.
    enter: async (page, former) => {
      await openNote(page, former);
      await clickText(page, former);
      await page.getByRole('listitem').first().click({ button: 'right' });
      await page.getByRole('menuitem').first().waitFor();
    },
  },
  palette: {
    own: /命令面板/,
    exceptions: { 'ctrl+shift+p': /^note/, 'palette: new note': /^note/ },
    isFleeting: true,
    // The same key closes the palette again, and the keyboard goes back to the note. 'palette: new
    // note' starts with that key, so the rest of what it types belongs in the note as well.
    enter: async (page, former) => {
      await openNote(page, former);
      await clickText(page, former);
      await openPanel(page, 'Control+Shift+P', '命令面板');
      await page.keyboard.type(former);
    },
  },
  navigator: {
    own: /笔记导航/,
    exceptions: { 'ctrl+j': /^note/ },
    isFleeting: true,
    enter: async (page, former) => {
      await openNote(page, former);
      await clickText(page, former);
      await openPanel(page, 'Control+J', '笔记导航/书签');
      await page.keyboard.type(former);
    },
  },
  assistant: {
    own: /问 AI/,
    exceptions: { 'ctrl+k': /^note/ },
    enter: async (page, former) => {
      await openNote(page, former);
      await clickText(page, former);
      await openPanel(page, 'Control+K', '问 AI');
      await page.keyboard.type(former);
    },
  },
  'beside the assistant': {
    own: /^note/,
    // The panel stays open while the click returns to the note. There is no exception here, so
    // ctrl+k has to lead into the open panel, unlike in 'assistant', where it leads back to the
    // note.
    enter: async (page, former) => {
      await openNote(page, former);
      await clickText(page, former);
      await openPanel(page, 'Control+K', '问 AI');
      await clickText(page, former);
    },
  },
  'beside the navigator': {
    own: /^note/,
    enter: async (page, former) => {
      await openNote(page, former);
      await clickText(page, former);
      await openPanel(page, 'Control+J', '笔记导航/书签');
      await clickText(page, former);
    },
  },
  search: {
    own: /搜索笔记/,
    isFleeting: true,
    enter: async (page, former) => {
      await openNote(page, former);
      await write(page, page.getByLabel('搜索笔记...'), former);
    },
  },
  'whiteboard text': {
    exceptions: { 'ctrl+j': ANYWHERE },
    own: /^note/,
    // A board is stored as a note, and readTexts reduces it to the texts of its elements, so the
    // words are looked for under /^note/.
    enter: async (page, former) => {
      const board = new WhiteboardWindow(page);
      const title = `board ${Date.now()}`;
      await board.create(title);
      await openView(page, 'notes');
      await board.open(title);
      await board.canvas.dblclick({ position: { x: 300, y: 300 } });
      await page.keyboard.type(former);
    },
  },
  widget: {
    own: /新习惯/,
    isFleeting: true,
    // The widget is shown through a link in a note and runs in a frame, so its field has to be
    // sought there. readTexts goes through all frames for the same reason.
    enter: async (page, former) => {
      const id = await page.evaluate<string>(
        `appBridge.widgets.storeInstall('habits').then(({ data }) => data.instance.id)`,
      );
      await openNote(page, `[习惯打卡](app://widget/${id})\n`);
      await write(page, page.frameLocator('iframe').getByLabel('新习惯'), former);
    },
  },
  formula: {
    own: /LaTeX/,
    enter: async (page, former) => {
      await openNote(page, '$a$');
      await openFormula(page, former);
    },
  },
  mermaid: {
    exceptions: { 'ctrl+j': ANYWHERE },
    own: /Mermaid/,
    enter: async (page, former) => {
      await openSource(page, 'Mermaid 图表');
      await write(page, page.getByRole('dialog').getByRole('textbox'), former);
    },
  },
  settings: {
    own: /搜索设置/,
    isFleeting: true,
    enter: async (page, former) => {
      await press(page, '应用设置');
      await write(page, page.getByLabel('搜索设置'), former);
    },
  },
  'dialog of the settings': {
    own: /网盘名称/,
    // The name is emptied first, so that the field holds nothing but `former`.
    enter: async (page, former) => {
      await openSettingsTab(page, '云同步');
      await press(page, '添加网盘');
      await page.getByLabel('网盘名称').fill('');
      await write(page, page.getByLabel('网盘名称'), former);
    },
  },
  trash: {
    // No text has the keyboard in this view, so as with 'menu' there is no `own`. The note made
    // before is what must not be lost.
    enter: async (page, former) => {
      await openNote(page, former);
      await press(page, '回收站');
    },
  },
  'multi-select': {
    own: /^note/, // The menu gives the keyboard back to the text.
    enter: async (page, former) => {
      await openNote(page, former);
      await clickText(page, former);
      await page.getByRole('listitem').first().click({ button: 'right' });
      await page.getByRole('menuitem', { name: '进入多选模式' }).click();
    },
  },
  'own window': {
    own: /^note/,
    // Fields of this window are called 'own window / …', which /^note/ doesn't match. So the words
    // count only once they are in the stored note, not when they merely show on the screen.
    enter: async (page, former) => clickText(await openInWindow(page, former), former),
  },
  'formula in own window': {
    own: /LaTeX/,
    enter: async (page, former) => openFormula(await openInWindow(page, '$a$'), former),
  },
};
