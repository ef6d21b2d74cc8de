/*
 * Runs the rich text editor in the real program and compares what is stored with the Markdown that
 * is expected. One program and one data folder serve all the tests, which run in order: the note
 * in `second` goes from 'other' to 'there', then takes a dropped file and a last sentence that
 * must outlive a restart. Text comes in by keys, by an imitated input method, or through the
 * bridge as a change from outside. Many tests flush the editor's saves before they read, so that
 * they need not wait for its timer.
 */
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { NoteRecord } from '../../../common/types/notes/note';
import { removeFolder } from '../../support/cleanUp';
import { type Program, startProgram } from '../../support/program';
import { RICH_TEXT } from '../../support/screens/editors';
import { waitForBridge } from '../../support/waitForBridge';

const userDataFolder = mkdtempSync(path.join(tmpdir(), 'zezar-data-'));
/**
 * The same folder goes into each start, so the second start in the last test finds the notes of
 * the first.
 */
const start = () => startProgram({ userDataFolder, env: { LC_ALL: 'zh_CN.UTF-8' } });

/** In none of the spellings that the editor would choose. */
const FOREIGN = 'Plan\n====\n\n* __one__\n* two\n\n<details>kept</details>\n';

let program: Program;
let first: number;
let second: number;

/**
 * The request is source text that runs in the page, so values have to be written as JavaScript
 * literals; JSON.stringify does this for text with quotes or line breaks.
 */
const ask = async (request: string) =>
  (await program.page.evaluate<{ readonly data: NoteRecord }>(`appBridge.notes.${request}`)).data;
const stored = async (id: number) => (await ask(`getById(${id})`)).content;
const text = () => program.page.locator(RICH_TEXT);
/**
 * Matches a row that contains the title anywhere, and a click needs exactly one match, so each
 * test takes a title that no other row contains.
 */
const select = (title: string) =>
  program.page.locator('[role=list] [role=listitem]', { hasText: title }).click();
/**
 * Goes past the editor, so an open note meets a change that it did not make itself.
 */
const changeOutside = (id: number, content: string) => ask(`update(${id}, ${JSON.stringify({ content })})`);

/**
 * The wait for words of the chosen note matters: until they show, the editor may still hold the
 * note before, and keys would go there.
 */
async function open(title: string, shown: string): Promise<void> {
  await select(title);
  await text().getByText(shown).waitFor();
}

/** As an input method writes it. */
async function compose(letters: string, words: string): Promise<void> {
  // Each composition replaces the one before, with the caret at its end: 'he' is sent as 'h' and
  // then 'he'. The final insertText puts the words in place of the letters, so no letter may
  // remain in the note.
  const { page } = program;
  const session = await page.context().newCDPSession(page);
  for (let caret = 1; caret <= letters.length; caret++) {
    const text = letters.slice(0, caret);
    await session.send('Input.imeSetComposition', { text, selectionStart: caret, selectionEnd: caret });
  }
  await session.send('Input.insertText', { text: words });
  await session.detach();
  await text().getByText(words).waitFor();
}

beforeAll(async () => {
  program = await start();
  await program.page.getByRole('listitem').first().waitFor();
  first = (await ask(`create(${JSON.stringify({ title: '甲篇', content: FOREIGN })})`)).id;
  second = (await ask(`create({ title: '乙篇', content: 'other' })`)).id;
});
afterAll(async () => {
  // The program keeps its database in this folder, so it has to stop before the folder goes.
  await program.stop();
  await removeFolder(userDataFolder);
});

it('keeps what is typed before the editor of a new note stands', async () => {
  const { page } = program;
  // Nothing waits between this key and the typing, so the first letters may come before there is
  // an editor to take them.
  await page.getByRole('button', { name: '新建', exact: true }).press('Enter');
  await page.keyboard.type('first words');
  await page.keyboard.press('Enter');
  await page.keyboard.type('and more');
  await expect.poll(() => text().locator('p').allTextContents()).toEqual(['first words', 'and more']);
});

it('writes no note that is only opened and clicked', async () => {
  // The whole record is compared later, so a save would show by any field that it changes, even
  // with the same text.
  const before = await ask(`getById(${first})`);
  await open('甲篇', 'two');
  await text().getByText('two').click();
  // A click below the text and an undo with nothing to take back could both lead an editor to
  // write. The spellings in FOREIGN would then give way to its own.
  await program.page.locator('.wysiwyg-editor-end').click({ position: { x: 50, y: 10 } });
  await program.page.keyboard.press('Control+z');
  await open('乙篇', 'other');
  await program.page.evaluate('__flushEditorSaves()');
  expect(await ask(`getById(${first})`)).toEqual(before);
});

it('gives a key to its own note when another one is chosen at once', async () => {
  await open('甲篇', 'two');
  await text().getByRole('heading').click();
  await program.page.keyboard.press('End');
  // The typing and the click on the other row run in one script, so no round trip to the test
  // falls between them. The `await null` lets just the waiting microtasks run first.
  await program.page.evaluate(`(async () => {
    document.execCommand('insertText', false, '计划');
    await null;
    [...document.querySelectorAll('[role=listitem]')].find((row) => row.textContent.includes('乙篇')).click();
  })()`);
  // Only the touched heading takes the editor's spelling: the underlined 'Plan' becomes '#
  // Plan计划', while the starred list, `__one__` and the details element stay as they were.
  await expect.poll(() => stored(first)).toBe(FOREIGN.replace('Plan\n====', '# Plan计划'));
  await text().getByText('other').waitFor();
  expect(await stored(second)).toBe('other');
});

it('takes a change from outside in, and asks first while the user writes', async () => {
  const { page } = program;
  // This note is still open from the test before, so the change has to appear without a new click
  // on its row.
  await changeOutside(second, '* changed');
  await text().getByText('changed').click();
  // The undo must not bring 'other' back, since the user did not type the change that replaced it.
  await page.keyboard.press('Control+z');
  await page.keyboard.press('End');
  await page.keyboard.type(' here');
  await page.evaluate('__flushEditorSaves()');
  // The editor may choose either bullet for the list that it writes anew, so both pass.
  expect(await stored(second)).toMatch(/^[-*] changed here$/);

  // Now the user has written here, so the new text is offered by a banner, and the words on the
  // screen stay until the button is pressed.
  await changeOutside(second, 'there');
  await page.getByText('远端有新版本').waitFor();
  expect(await text().textContent()).toBe('changed here');
  await page.getByRole('button', { name: '应用', exact: true }).click();
  // Applying leaves nothing for the undo to take back either, so 'changed here' does not return.
  await page.keyboard.press('Control+z');
  expect(await text().textContent()).toBe('there');
});

it('lets a rename reach the text that is being typed', async () => {
  const { page } = program;
  // The note links to itself, so its rename has to change the very text that is being edited. The
  // line breaks are escaped twice because the page reads the string once more.
  const { id } = await ask(`create({ title: '丙篇', content: '__see__ [[丙篇]]\\n\\nline' })`);
  await open('丙篇', 'line');
  await page.locator('[data-zezar-note-editor] input').first().fill('丁篇');
  await text().getByText('line').click();
  await page.keyboard.press('End');
  await page.keyboard.type(' one');
  // A save after each word shows that the editor goes on from the renamed link: neither save may
  // put the old title back or take the rename for a foreign change, which would raise the banner.
  await page.evaluate('__flushEditorSaves()');
  await page.keyboard.type(' two');
  await page.evaluate('__flushEditorSaves()');
  expect(await stored(id)).toBe('__see__ [[丁篇]]\n\nline one two');
  expect(await page.getByText('远端有新版本').count()).toBe(0);
});

it('undoes in the title only what was typed there', async () => {
  const { page } = program;
  const { id } = await ask(`create({ title: '己篇', content: 'body' })`);
  await open('己篇', 'body');
  await text().getByText('body').click();
  await page.keyboard.press('End');
  await page.keyboard.type(' one');
  await page.locator('[data-zezar-note-editor] input').first().click();
  // The caret is in the title, where nothing has been typed, so the undo must not reach ' one' in
  // the text.
  await page.keyboard.press('Control+z');
  await page.evaluate('__flushEditorSaves()');
  expect(await stored(id)).toBe('body one');
});

it('ends a link, an address and a mark where an input method goes on writing', async () => {
  const { page } = program;
  const { id } = await ask(`create({ title: '庚篇', content: '见[文档](https://a.example/x)' })`);
  await open('庚篇', '文档');
  await text().getByText('文档').click();
  await page.keyboard.press('End');
  await compose('he', '和');
  await page.keyboard.type('https://b.example/y');
  await compose('zheli', '这里');
  await page.keyboard.type('**');
  await compose('yiding', '一定');
  await page.keyboard.type('**');
  await compose('yaoqu', '要去');
  await page.evaluate('__flushEditorSaves()');
  // 和 stands behind the link, 这里 behind the address and 要去 behind the bold mark: none of them is
  // drawn into what comes before it. Both addresses are written in angle brackets.
  expect(await stored(id)).toBe(
    '见[文档](<https://a.example/x>)和[https://b.example/y](<https://b.example/y>)这里**一定**要去',
  );
});

// Each row gives a title, a text, the keys that select from the end of the line, and the result.
// Control+a leaves nothing but the new word, even where a task or a picture comes first.
// Shift+Home takes one line, so the code around it stays, and in the last row the new word keeps
// the bold of the first one.
it.each([
  ['辛篇', '- [ ] task\n- [ ] other\n\nfirst', 'Control+a', '新词'],
  ['壬篇', '![](https://a.example/x.png)\n\nfirst', 'Control+a', '新词'],
  ['癸篇', '```js\nlet a;\nfirst();\nlet b;\n```', 'Shift+Home', '```js\nlet a;\n新词\nlet b;\n```'],
  ['子篇', '**first** second', 'Shift+Home', '**新词**'],
])('writes by an input method over what is selected: %s', async (title, content, keys, expected) => {
  const { page } = program;
  const { id } = await ask(`create(${JSON.stringify({ title, content })})`);
  await open(title, 'first');
  await text().getByText('first').click();
  await page.keyboard.press('End');
  await page.keyboard.press(keys);
  // The browser tells the editor of a selection a moment after the key, and nobody types that fast.
  await page.waitForTimeout(150);
  await compose('xinci', '新词');
  await page.evaluate('__flushEditorSaves()');
  expect(await stored(id)).toBe(expected);
});

it('cuts all of a note that begins and ends with a task, and pastes it back', async () => {
  const { page } = program;
  const content = '- [ ] before\n\nfirst\n\n- [x] after';
  const { id } = await ask(`create(${JSON.stringify({ title: '丑篇', content })})`);
  await open('丑篇', 'first');
  await text().getByText('first').click();
  // The first round must store an empty text, and the second must give back the same Markdown,
  // with the open task and the done one.
  for (const [keys, expected] of [
    ['Control+x', ''],
    ['Control+v', content],
  ] as const) {
    await page.keyboard.press('Control+a');
    await page.waitForTimeout(150);
    await page.keyboard.press(keys);
    // Flushes again at each try, because the effect of the key may come after the first flush.
    await expect.poll(() => page.evaluate('__flushEditorSaves()').then(() => stored(id))).toBe(expected);
  }
});

it('saves at once when the user goes to another window', async () => {
  const { page } = program;
  const { id } = await ask(`create({ title: '戊篇', content: 'here' })`);
  await open('戊篇', 'here');
  await text().getByText('here').click();
  await page.keyboard.press('End');
  // With no timer running, nothing else would save it.
  await page.evaluate(`{ window.keptTimers = setTimeout; window.setTimeout = () => 0 }`);
  await page.keyboard.insertText('!');
  await text().getByText('here!').waitFor();
  // The kept setTimeout goes back before the blur, so what the blur sets going has working timers.
  await page.evaluate(`{ window.setTimeout = keptTimers; dispatchEvent(new Event('blur')) }`);
  await expect.poll(() => stored(id)).toBe('here!');
});

it('opens the note by whose row the user comes back, though the list is sorted anew then', async () => {
  const { page } = program;
  const newer = page.locator('[role=list] [role=listitem]').filter({ hasText: '卯篇' });
  for (const [title, content, age] of [
    ['寅篇', 'older', 120_000],
    ['卯篇', 'newer', 60_000],
  ]) {
    // The times lie two minutes and one minute back, so 卯篇 starts as the newer note, and a save of
    // 寅篇 made now is later than both.
    const time = Date.now() - Number(age);
    await ask(`create(${JSON.stringify({ title, content, created_at: time, updated_at: time })})`);
  }
  await newer.waitFor();
  await open('寅篇', 'older');
  await text().getByText('older').click();
  await page.keyboard.insertText('!');
  await page.evaluate('__flushEditorSaves()');

  // The pointer rests on the row before the focus comes, and the button stays down for a while. If
  // the list is sorted anew in between, another row may lie under the pointer, but the note that
  // opens must be the one pointed at.
  await newer.hover();
  await page.evaluate(`dispatchEvent(new Event('focus'))`);
  await page.mouse.down();
  await page.waitForTimeout(200);
  await page.mouse.up();
  await text().getByText('newer').waitFor();
});

// A document would be taken by the window, and become a note of its own.
it('stores a dropped file and inserts it', async () => {
  // Relies on the text that the test of changes from outside has left in this note.
  await open('乙篇', 'there');
  await text().getByText('there').click();
  await program.page.keyboard.press('End');
  // The flush comes last, so its result is that of the script, and evaluate waits for it if it is
  // a promise. This is why the text can be read below without a poll.
  await program.page.evaluate(`{
    const dataTransfer = new DataTransfer();
    dataTransfer.items.add(new File(['PK'], '报告[终版].zip', { type: 'application/zip' }));
    const below = document.querySelector('.wysiwyg-editor-end');
    const { left: clientX, bottom: clientY } = below.getBoundingClientRect();
    below.dispatchEvent(new DragEvent('drop', { dataTransfer, clientX, clientY, bubbles: true, cancelable: true }));
    __flushEditorSaves();
  }`);
  // Square brackets would clash with those around the name, so they become round ones. The file
  // itself is stored under a name of forty characters.
  expect(await stored(second)).toMatch(/^there\n\n!\[报告\(终版\)\.zip\]\(attachments\/\w{40}\.zip\)/);
});

it('loses no key when it quits at once', async () => {
  // Goes in where the caret stands after the drop. No flush follows, so stopping the program has
  // to save it.
  await program.page.keyboard.insertText('最后一句');
  await program.stop();
  program = await start();
  await waitForBridge(program.page);
  expect(await stored(second)).toMatch(/\.zip\)\n\n最后一句$/);
});
