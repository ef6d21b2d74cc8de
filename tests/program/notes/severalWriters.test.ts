/*
 * Lets several writers work on the same notes: the main window, a second note window, a client in
 * a process of its own, and the assistant, whose proposals the user confirms. They meet in the
 * stored note, so the tests flush the editor, read the note back through the bridge and compare
 * its text, and often its versions, which hold what was written over. The program, the client and
 * the model server are shared by all the tests. Some go back to the note 'Offered' that an earlier
 * one made, so the order counts.
 */
import path from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { Client } from '@modelcontextprotocol/sdk/client/index.js';
import { StdioClientTransport } from '@modelcontextprotocol/sdk/client/stdio.js';
import Sqlite from 'better-sqlite3';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it, onTestFinished } from 'vitest';
import type { NoteRecord } from '../../../common/types/notes/note';
import type { NoteHistory, NoteVersion } from '../../../common/types/notes/noteHistory';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { inProject } from '../../../scripts/paths.mjs';
import { callMcpTool } from '../../support/peers/mcpClient';
import { callTool } from '../../support/peers/modelServer';
import { useModelServer } from '../../support/peers/useModelServer';
import { type Program, startProgram } from '../../support/program';
import { BridgeConversation } from '../../support/screens/assistant';
import { RICH_TEXT } from '../../support/screens/editors';
import { waitFor } from '../../support/waitFor';

const server = useModelServer();
const client = new Client({ name: 'test', version: '1' });
let program: Program;
let page: Page;

beforeAll(async () => {
  program = await startProgram({ env: { LC_ALL: 'zh_CN.UTF-8' } });
  page = program.page;
  await page.getByRole('listitem').first().waitFor();
  // The assistant has to know the test's model server before a proposal can be asked of it.
  await page.evaluate(`appBridge.ai.saveConfig(${JSON.stringify(server.config())})`);
  // Starts the built server script as a child process and gives it the program's data folder, so
  // both processes work on the same notes. The script must have been built beforehand.
  await client.connect(
    new StdioClientTransport({
      command: process.execPath,
      args: [inProject('dist-core', 'mcp-server', 'mcp-server.js')],
      env: { ZEZAR_USER_DATA: program.userDataFolder },
      stderr: 'ignore',
    }),
  );
});
afterAll(async () => {
  // The client's process works in the program's data folder, so it ends first.
  await client.close();
  await program.stop();
});

/**
 * Writes the arguments as a JSON array and spreads it into the call: ask('notes.version', 3, 7)
 * runs appBridge.notes.version(...[3,7]). Arguments therefore have to survive JSON, and just the
 * data of the answer comes back.
 */
const ask = <Data>(member: string, ...args: unknown[]) =>
  page.evaluate<Data>(`appBridge.${member}(...${JSON.stringify(args)}).then(({ data }) => data)`);
const text = (words: string) => page.locator(RICH_TEXT).getByText(words);
const save = (window: Page) => window.evaluate('__flushEditorSaves()');
const update = (id: number, content: string) => callMcpTool(client, 'update_note', { id, content });
const readStored = async (id: number) => (await ask<NoteRecord>('notes.getById', id)).content;
/** As most clients do: all that it has read, with something more. */
async function addAsClient(id: number, paragraph: string): Promise<void> {
  // Reading and writing are two calls, so whatever is saved between them is not in the text that
  // is sent.
  const { data } = await callMcpTool(client, 'get_note', { id });
  await update(id, `${data.content}\n\n${paragraph}`);
}

/**
 * Returns when the title stands in its field, so that keys no longer go to the note before. The
 * title goes into a selector and must not contain a double quote.
 */
async function openNote(title: string, content: string): Promise<number> {
  const { id } = await ask<NoteRecord>('notes.create', { title, content });
  await page.getByRole('listitem').getByText(title, { exact: true }).click();
  await page.locator(`input[value="${title}"]`).waitFor();
  return id;
}

/** The latest first. */
async function readVersions(id: number): Promise<string[]> {
  const { versions } = await ask<NoteHistory>('notes.versions', id);
  // Asks for all the texts at once; Promise.all gives them back in the order of the list.
  const texts = versions.map((version) => ask<NoteVersion>('notes.version', id, version.id));
  return (await Promise.all(texts)).map(({ content }) => content);
}

/** Answers the user's yes. */
async function proposeAddition(id: number, append: string): Promise<() => Promise<boolean>> {
  const conversation = new BridgeConversation(page, append);
  // The replies stand in the order of the talk: the model reads the skill, proposes the addition,
  // and ends with 'ok'.
  server.reply(callTool('read_skill', { skill: 'notes' }), callTool('edit_note', { id, append }), 'ok');
  await conversation.send('note this');
  const card = await conversation.lastCard();
  // The card is still open at this point, so a test can type or save between the proposal and the
  // yes.
  return () => conversation.confirm(card);
}

it('shows what another process writes, and keeps it when a key comes first', async () => {
  const id = await openNote('Shared', 'mine');
  await update(id, 'from the client');
  await text('from the client').click();
  await update(id, 'from the client again');
  // The caret stood behind 'client' when the longer text came in, and has to stay there: the
  // letter goes between 'client' and ' again', not to the end.
  await page.keyboard.type('x');
  await save(page);
  expect(await readStored(id)).toBe('from the clientx again');
  // The client's last text and the user's first are both kept. 'from the client' is not among
  // them, although the same client wrote over it.
  expect(await readVersions(id)).toEqual(['from the client again', 'mine']);
});

it('lets the windows know of a todo that another process makes', async () => {
  // The `void` keeps evaluate from waiting for the promise, which settles after the call of the
  // tool below. The last line of the test does the waiting, and times out if no window is told.
  await page.evaluate('void (window.heard = new Promise((resolve) => appBridge.todos.onChanged(resolve)))');
  await callMcpTool(client, 'create_todo', { content: 'Call back' });
  await page.evaluate('window.heard');
});

it('keeps what was typed beside the banner when the other text is applied', async () => {
  const id = await openNote('Offered', 'mine');
  await text('mine').click();
  await page.keyboard.press('End');
  await page.keyboard.type(' and');
  await save(page);
  await update(id, 'theirs');
  const apply = page.getByRole('button', { name: '应用', exact: true });
  await apply.waitFor();
  // Typed while the banner is up, so these words are newer than the text that the client wrote
  // over.
  await page.keyboard.type(' more');
  await apply.click();
  await text('theirs').waitFor();
  await save(page);
  // The other text comes first, and the user's line goes below it whole, ' more' included.
  expect(await readStored(id)).toBe('theirs\nmine and more');
  // This is what the client replaced; the words typed later are in the note itself.
  expect(await readVersions(id)).toEqual(['mine and']);
});

it('stores what stays on the screen when the other text is ignored, and takes in its title and tags', async () => {
  const id = await openNote('Ignored', 'read by the client');
  await text('read by').click();
  await page.keyboard.press('End');
  await page.keyboard.type(' and mine');
  await save(page);
  await callMcpTool(client, 'update_note', { id, title: 'Theirs', content: 'older', tags: 'new' });
  await page.getByRole('button', { name: '忽略', exact: true }).click();
  // Going to another note, with the flush after it, has to store the text that the user chose to
  // keep.
  await page.getByRole('listitem').getByText('Offered', { exact: true }).click();
  await page.locator('input[value="Offered"]').waitFor();
  await save(page);
  // Ignoring concerns the text alone. The user has not touched the title or the tags, so those of
  // the client stand.
  expect(await ask<NoteRecord>('notes.getById', id)).toMatchObject({
    title: 'Theirs',
    content: 'read by the client and mine',
    tags: 'new',
  });
  // Neither text is lost: the user's was kept when the client wrote over it, and the client's when
  // the user's came back.
  expect(await readVersions(id)).toEqual(['older', 'read by the client and mine']);
});

it.each(['markdown', 'wysiwyg'])(
  'keeps what the user and a client have written when nobody answers the banner (%s)',
  async (mode) => {
    // The setting outlasts the test. The list of modes ends with the rich text, which the tests
    // below rely on.
    await ask('settings.set', 'editorMode', mode);
    const id = await openNote(`Left in ${mode}`, 'mine');
    const editor = page.locator(mode === 'markdown' ? '[data-zezar-note-editor] textarea' : RICH_TEXT);
    await editor.press('Control+End');
    await page.keyboard.type(' and typed');
    await save(page);
    await addAsClient(id, 'theirs');
    await page.getByRole('button', { name: '忽略', exact: true }).waitFor();
    // The first round types nothing: a save alone must neither drop the client's paragraph nor add
    // it twice. The second adds to the user's line, and the paragraph must still stand below it.
    for (const more of ['', ', and more']) {
      await page.keyboard.type(more);
      await save(page);
      expect(await readStored(id)).toBe(`mine and typed${more}\n\ntheirs`);
    }
    // Leaves the note with a letter that no flush has saved yet, so going away has to put both
    // texts together as well.
    await page.keyboard.type('!');
    await page.getByRole('listitem').getByText('Offered', { exact: true }).click();
    await page.locator('input[value="Offered"]').waitFor();
    await save(page);
    expect(await readStored(id)).toBe('mine and typed, and more!\n\ntheirs');
  },
);

it('keeps a title and tags that a client gives while the user types others', async () => {
  const id = await openNote('Named', 'text');
  await page.getByPlaceholder('笔记标题').press('End');
  await page.keyboard.type(' by me');
  await callMcpTool(client, 'update_note', { id, title: 'Named by a client', tags: 'theirs' });
  await save(page);
  // Each field is settled by itself: the user typed a title, so that one wins, but no tags, so the
  // client's stay.
  expect(await ask<NoteRecord>('notes.getById', id)).toMatchObject({ title: 'Named by me', tags: 'theirs' });
  const { versions } = await ask<NoteHistory>('notes.versions', id);
  // The client's title gave way, but it can still be found among the versions.
  expect(versions.map(({ title }) => title)).toEqual(['Named by a client', 'Named']);
});

it('saves what is typed before a card is carried out, and keeps it as a version', async () => {
  const id = await openNote('Assisted', 'mine');
  // The card is proposed while the note holds just 'mine'. What is typed below is newer than the
  // proposal.
  const confirm = await proposeAddition(id, 'added');
  await text('mine').click();
  await page.keyboard.press('End');
  await page.keyboard.type(' typed');
  // The typed text has to be saved before the addition is made, or 'added' would be put behind
  // 'mine' and ' typed' would be lost.
  expect(await confirm()).toBe(true);
  await save(page);
  expect((await ask<NoteRecord>('notes.getById', id)).content).toBe('mine typed\n\nadded');
  expect(await readVersions(id)).toEqual(['mine typed']);
});

it('leaves every word in its note while two windows, a client and the assistant write into one note', async () => {
  const id = await openNote('Crowded', 'start');
  await page.evaluate(`appBridge.createNoteWindow(${id})`);
  // The new window is another page of the same context, known by the kind of window in its
  // address. It may take a moment to appear.
  const other = await waitFor('the note window', () =>
    page
      .context()
      .pages()
      .find((window) => window.url().includes('type=note')),
  );
  await other.locator(RICH_TEXT).waitFor();
  // A connection of the test's own, which can follow each save and not just the final text. It is
  // closed even if an expectation fails.
  const db = new Sqlite(path.join(program.userDataFolder, 'database', 'zezar.db'));
  onTestFinished(() => void db.close());
  // A trigger belongs to the database and not to a connection, so it also catches what the
  // client's process writes. Each new text of this one note becomes a row, in the order of the
  // saves.
  db.exec(`CREATE TABLE saved (content TEXT);
    CREATE TRIGGER follow_saves AFTER UPDATE OF content ON notes WHEN new.id = ${id} BEGIN
      INSERT INTO saved VALUES (new.content);
    END;`);

  // Not by keys, which only one window gets at a time.
  const type = (window: Page, word: string) =>
    window.evaluate(`{
      document.querySelector('${RICH_TEXT}').focus();
      getSelection().selectAllChildren(document.activeElement);
      getSelection().collapseToEnd();
      document.execCommand('insertText', false, ' ${word}');
    }`);
  // Adds to the same line that the windows write in, where addAsClient would begin a new
  // paragraph. This brings the writers as close together as possible.
  const writeAsClient = async (word: string) => {
    const { data } = await callMcpTool(client, 'get_note', { id });
    await update(id, `${data.content} ${word}`);
  };
  // The pauses repeat after three, four and five turns, so the writers meet differently as the
  // turns go on. In turn 2 the other window waits 200 ms, the client 400, and the turn lasts at
  // least 1000. The assistant joins in the even turns.
  for (let turn = 0; turn < 6; turn++) {
    await Promise.all([
      type(page, `main${turn}.`),
      sleep((turn % 3) * 100).then(() => type(other, `other${turn}.`)),
      sleep((turn % 4) * 200).then(() => writeAsClient(`client${turn}.`)),
      turn % 2 === 0 && proposeAddition(id, `card${turn}.`).then((confirm) => confirm()),
      sleep((turn % 5) * 500),
    ]);
  }
  for (const window of [other, page]) await save(window);

  const saved = db.prepare<[], string>('SELECT content FROM saved ORDER BY rowid').pluck().all();
  // The full stop marks a whole word such as 'main0.', so 'start' does not count. A set holds a
  // word once, however often it stands in the text.
  const wordsOf = (content = '') => new Set(content.match(/\w+\./g));
  // A word that was in some save must be in the last one too, or a writer has wiped out another's.
  expect(wordsOf(saved.at(-1))).toEqual(wordsOf(saved.join()));
  // Six turns of three writers give 18 words, and the cards of turns 0, 2 and 4 add three: 21.
  // This also catches words that never reached a save.
  expect(wordsOf(saved.at(-1)).size).toBe(6 * 3 + 3);
  await other.evaluate('appBridge.window.close()').catch(() => {}); // the page goes before the answer comes
});

it('makes no version of what a single window does', async () => {
  const todo = await ask<TodoRecord>('todos.create', { content: 'Pack' });
  const linking = await ask<NoteRecord>('notes.create', { title: 'Plan', content: 'See [[Road]]' });
  const id = await openNote('Road', `* [ ] [Pack](app://todo/${todo.sync_id})\n\nsee [[Road]]`);
  const title = page.getByPlaceholder('笔记标题');
  await title.fill('Street');
  // The rename has to have reached the linking note before the test goes on, so that its rewriting
  // is among the things that must leave no version.
  await expect
    .poll(async () => (await ask<NoteRecord>('notes.getById', linking.id)).content)
    .toBe('See [[Street]]');
  await text('see').click();
  await page.keyboard.press('End');
  await page.keyboard.type(' typed');
  await page.locator(RICH_TEXT).getByRole('checkbox').click();
  // Changes the editor in the middle of the typing. The words typed so far have to come along, as
  // the search for 'typed on' after the change back shows.
  await ask('settings.set', 'editorMode', 'markdown');
  const source = page.locator('[data-zezar-note-editor] textarea');
  await source.press('Control+End');
  await page.keyboard.type(' on');
  // These two calls go past the editor, but they come from the same window and so must not count
  // as another writer.
  await ask('todos.toggleComplete', todo.id);
  await ask('notes.batchSetTags', { noteIds: [id, linking.id], tags: ['trip'] });
  await ask('settings.set', 'editorMode', 'wysiwyg');
  await text('typed on').click();
  await page.keyboard.type('!');
  await save(page);
  // Both notes were changed many times, by the rename, the checkbox, the two editors and the tags,
  // yet no one else wrote in them, so there is no version to keep.
  expect([await readVersions(id), await readVersions(linking.id)]).toEqual([[], []]);
});
