import { mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import type { Page } from 'playwright-core';
import { beforeAll, expect, it } from 'vitest';
import { localDay } from '../../common/dueDay';
import type { NoteRecord } from '../../common/types/notes/note';
import type { WidgetCreation } from '../../common/types/widgets/widgetSummary';
import { DatabaseManager } from '../../core/dao/DatabaseManager';
import { TodoDAO } from '../../core/dao/TodoDAO';
import { messagesZhCN } from '../../src/i18n/messagesZhCN';
import { cleanUpOnce, removeFolder } from '../support/cleanUp';
import { type Program, startProgram } from '../support/program';
import { RICH_TEXT } from '../support/screens/editors';
import { openOutsideFile } from '../support/screens/outsideFiles';
import { waitFor } from '../support/waitFor';

/**
 * Finds message keys shown in place of their texts. The groups come from the message table itself,
 * so with a group named abc the text abc.title would match.
 */
const MESSAGE_KEY = new RegExp(`\\b(?:${Object.keys(messagesZhCN).join('|')})\\.[a-z][\\w.]*`, 'g');
/**
 * Values that were put into a text without care: a missing one, a failed number or date, an object
 * as a string, or a placeholder such as {count} that was not filled in.
 */
const STRAY_VALUE = /undefined|NaN|Invalid Date|\[object \w+]|\{\w+}/g;

/** Runs in the page: what one sees, and what a screen reader says. */
const READ_TEXTS = `[
  document.body.innerText,
  ...['aria-label', 'placeholder', 'title'].flatMap((name) =>
    [...document.querySelectorAll('[' + name + ']')].map((element) => element.getAttribute(name))),
].join('\\n')`;

let program: Program;
let page: Page;
/**
 * Filled in by beforeAll, while the tables below are built earlier, when the tests are collected.
 * That is why their rows use this only inside functions.
 */
let note: NoteRecord;
let habits: WidgetCreation;

/**
 * Takes the call as source text and hands back just the data of the answer. An error in the answer
 * is not reported here.
 */
const ask = <Data>(call: string) => page.evaluate<Data>(`appBridge.${call}.then(({ data }) => data)`);
/**
 * Several buttons can bear the same name, and the last one in the page is taken.
 */
const press = (name: string) => page.getByRole('button', { name, exact: true }).last().click();
const openView = (id: string) => page.locator(`[data-tour="${id}"]`).click();
const openNote = (title: string) => page.getByRole('listitem').getByText(title, { exact: true }).click();
const inMain = (text: string | RegExp) => page.getByRole('main').getByText(text);

/** The errors are those since the page's start. */
async function expectSound(shown: Page): Promise<void> {
  const texts = await shown.evaluate<string>(READ_TEXTS);
  // With the g flag match gives all hits, or null for none. An empty list is compared, so a
  // failure prints the offending texts.
  expect([MESSAGE_KEY, STRAY_VALUE].flatMap((pattern) => texts.match(pattern) ?? [])).toEqual([]);
  const logged = (await shown.consoleMessages()).filter((message) => message.type() === 'error');
  expect(logged.map((message) => `${message.text()} ${message.location().url}`)).toEqual([]);
  expect(await shown.pageErrors()).toEqual([]);
}

/** Reminders are looked for at the start, and then only once a minute. */
async function makeFolderWithDueTodo(): Promise<string> {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-data-'));
  cleanUpOnce(() => removeFolder(folder));
  const manager = new DatabaseManager();
  await manager.initialize(path.join(folder, 'database', 'zezar.db'));
  new TodoDAO(manager).create({ content: 'Buy seeds', due_date: localDay(new Date()) });
  // Closed before the folder is handed over, so the program is the only one to have the database
  // open.
  manager.close();
  return folder;
}

beforeAll(async () => {
  // In English, where a text can be missing.
  const env = { LC_ALL: 'en_US.UTF-8', LANGUAGE: 'en_US' };
  program = await startProgram({ env, userDataFolder: await makeFolderWithDueTodo() });
  page = program.page;
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await page.locator('[data-tour="notes"]').waitFor();

  note = await ask(`notes.create({ title: 'Garden', content: 'Sow the peas', tags: 'spring' })`);
  habits = await ask(`widgets.storeInstall('habits')`);
  // Created and deleted at once, so that the trash has something to show.
  await ask(`notes.delete(${(await ask<NoteRecord>(`notes.create({ title: 'Old draft' })`)).id})`);
  await ask(`notes.create({ title: 'Beds', note_type: 'whiteboard' })`);
});

/** Each begins where the one before it ends. */
const SCREENS = [
  { name: 'a note', open: () => openNote('Garden'), sign: () => page.locator(RICH_TEXT).getByText('peas') },
  { name: 'the trash', open: () => press('回收站'), sign: () => page.getByText('Old draft') },
  { name: 'the home page', open: () => openView('profile'), sign: () => inMain('Buy seeds') },
  { name: 'the todo board', open: () => openView('todo'), sign: () => inMain('Urgent & Important') },
  { name: 'the focus view', open: () => press('Focus View'), sign: () => inMain('已累计专注') },
  { name: 'the calendar', open: () => openView('calendar'), sign: () => page.locator('[data-calendar-day]') },
  { name: 'the timeline', open: () => openView('timeline'), sign: () => inMain('Sow the peas') },
  { name: 'a widget', open: () => openView(`widget:${habits.widget.id}`), sign: () => inMain('习惯打卡') },
  { name: 'the store', open: () => openView('plugins'), sign: () => inMain('网页剪藏') },
  { name: 'the assistant', open: () => openView('ai'), sign: () => inMain('我是 ZezarAI') },
  { name: 'the settings', open: () => openView('settings'), sign: () => inMain('Auto Launch') },
  {
    name: 'the command palette',
    // Opens over the settings and is left open, because the next row clicks an entry in it.
    open: () => page.keyboard.press('Control+Shift+P'),
    sign: () => page.getByText('新建画布笔记'),
  },
  {
    name: 'a whiteboard',
    // Needs the command palette of the row before, so it cannot run alone.
    open: () => page.getByText('新建画布笔记').click(),
    sign: () => page.getByRole('toolbar', { name: '白板绘图工具' }),
  },
  {
    name: "the assistant's panel",
    open: () => press('打开 ZezarAI'),
    sign: () => page.getByRole('dialog', { name: '问 AI' }).getByRole('textbox'),
  },
];

// The rows run in order in the same page. A screen that does not open can therefore make those
// after it fail as well.
it.each(SCREENS)('shows $name', async ({ open, sign }) => {
  await open();
  await sign().first().waitFor();
  await expectSound(page);
});

const WINDOWS = [
  { kind: 'reminder', sign: 'Buy seeds' },
  { kind: 'note', open: () => ask(`createNoteWindow(${note.id})`), sign: 'Sow the peas' },
  { kind: 'todo', open: () => ask('createTodoWindow({})'), sign: 'Buy seeds' },
  { kind: 'widget', open: () => ask(`createWidgetWindow('${habits.instance.id}')`), sign: '习惯打卡' },
  { kind: 'home-card', open: () => ask(`widgets.pinToDesktop({ cardId: 'recent-notes' })`), sign: 'Garden' },
  { kind: 'focus', open: () => ask(`focusWindow.start({ todoId: 1, title: 'Weed' })`), sign: 'Weed' },
  { kind: 'external-file', open: openLetter, sign: 'Dear neighbours' },
];

/**
 * Named in the table above, which works because function declarations are hoisted. The program is
 * read only when the test runs.
 */
function openLetter(): Promise<Page> {
  const file = path.join(program.userDataFolder, 'letter.md');
  writeFileSync(file, '# Dear neighbours');
  return openOutsideFile(program, file);
}

// These windows do not depend on each other, so they are opened side by side, unlike the screens
// above.
it.concurrent.each(WINDOWS)('shows the $kind window', async ({ kind, open, sign }) => {
  await open?.();
  const isOfKind = (candidate: Page) => candidate.url().includes(`type=${kind}`);
  // A window may come up later than the call that asks for it, so the list of pages is searched
  // again until one fits.
  const shown = await waitFor(`the ${kind} window`, () => page.context().pages().find(isOfKind));
  await shown.getByText(sign).first().waitFor();
  await expectSound(shown);
});
