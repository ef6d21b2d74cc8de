/*
 * Checks that words typed right after a key go to what the key opens, be it a note, a dialog, a
 * search field or a window, even when that is not there yet. The keys come from xdotool, as from a
 * real keyboard. The gap is stretched by halting the core in `whileCoreStands`, or the page is
 * left unwatched by `typeUnwatched`, so most results are read from the database. One program
 * serves all tests, and notes, open windows and the clipboard carry over. `typeUnwatched` replaces
 * `page`, so locators made before it are of no use afterwards.
 */
import path from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { Variant } from '@jellybrick/dbus-next';
import Sqlite from 'better-sqlite3';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { findMenuEntry, startPanel } from '../../bus/support/panel';
import { findWindowPage, type Program, startProgram } from '../../support/program';
import { RICH_TEXT } from '../../support/screens/editors';
import { openView } from '../../support/screens/views';
import { WhiteboardWindow } from '../../support/screens/whiteboard';
import { waitFor } from '../../support/waitFor';
import { waitForBridge } from '../../support/waitForBridge';

let program: Program;
let page: Page;

beforeAll(async () => {
  program = await startProgram({ env: { LC_ALL: 'zh_CN.UTF-8' } });
  page = program.page;
  await waitForBridge(page);
});
afterAll(() => program.stop());

/** Past the pages, so that nobody needs to watch them. */
function readContents(): readonly string[] {
  // Opened anew for each call, so each poll sees what has been stored since the last one. Reading
  // only, it cannot change the file under the running program.
  const database = new Sqlite(path.join(program.userDataFolder, 'database', 'zezar.db'), { readonly: true });
  const contents = database.prepare('SELECT content FROM notes').pluck().all() as string[];
  database.close();
  return contents.map((content) => content.trim());
}

/**
 * Waits until each text is the whole content of some note, apart from space around it. Further
 * notes and their order do not count. If `first` and `second` ran together into one note, neither
 * would match, and a single lost letter shows as well.
 */
const haveNotes = (...contents: string[]) =>
  expect.poll(readContents).toEqual(expect.arrayContaining(contents));

/** Leaves all of it selected. */
async function writeNote(text: string): Promise<void> {
  await page.getByRole('button', { name: '新建', exact: true }).click();
  await page.locator(RICH_TEXT).click();
  await page.keyboard.type(text);
  await haveNotes(text);
  // Makes stray words visible: typed into this note, they would replace its whole text, and a
  // later `haveNotes` with the former text would fail.
  await program.xdotool('key', 'ctrl+a');
}

/**
 * Halts the program's main process while `act` runs. The page has a process of its own and goes on
 * taking keys, but its calls to the core stay unanswered until the core is woken. So `act` must
 * not wait for anything that the core has to do.
 */
async function whileCoreStands(act: () => Promise<unknown>): Promise<void> {
  process.kill(Number(program.pid), 'SIGSTOP');
  try {
    await act();
    await sleep(300); // for the page
  } finally {
    // Also after a failure, since the tests that follow and the final stop need a core that runs.
    process.kill(Number(program.pid), 'SIGCONT');
  }
}

/**
 * `--args 1` ends the text after one argument, so that further xdotool commands can follow in the
 * same call. That keeps the keys of a whole scene close together.
 */
const type = (text: string) => ['type', '--args', 1, '--delay', 50, text];

it('takes the words from who writes a text on a whiteboard', async () => {
  const board = new WhiteboardWindow(page);
  await board.create('board');
  await board.open('board');
  await board.canvas.dblclick({ position: { x: 300, y: 300 } });
  // The text on the board is still being written when the key comes. `question` must arrive whole
  // in the field that opens, with no letter left on the board.
  await program.xdotool(...type('drawn'), 'key', 'ctrl+k', ...type('question'));
  const focused = page.locator(':focus');
  await expect.poll(() => focused.inputValue()).toBe('question');
  // Empties the field and leaves it by the key that has opened it, so that the board is free for
  // the second round.
  await program.xdotool('key', 'ctrl+a', 'BackSpace', 'ctrl+k');

  await board.canvas.dblclick({ position: { x: 300, y: 400 } });
  await program.xdotool(...type('drawn'), 'key', 'ctrl+n', ...type('beside the board'));
  await haveNotes('beside the board');
});

it('takes what is typed right after a key for what the key opens, also while the core hears nothing', async () => {
  const { xdotool } = program;
  await writeNote('former');
  // Neither note can be created while the core is halted, so the page has to keep both texts, and
  // keep them apart. `former` is selected meanwhile and must survive too.
  await whileCoreStands(() => xdotool('key', 'ctrl+n', ...type('first'), 'key', 'ctrl+n', ...type('second')));
  await haveNotes('former', 'first', 'second');

  await whileCoreStands(() => xdotool('key', 'ctrl+a', 'ctrl+t', ...type('todo')));
  await expect.poll(() => page.getByRole('dialog').locator(':focus').inputValue()).toBe('todo');
  // The dialog stays with all that stands in it.
  await typeUnwatched(['ctrl+n', ...type('beside it')], () => haveNotes('second', 'beside it'));
  // A note has been begun beside the open dialog, and neither its key nor its words have changed
  // the field.
  expect(await page.getByRole('dialog').getByRole('textbox').first().inputValue()).toBe('todo');
  await page.getByRole('button', { name: '取消' }).click();
  await haveNotes('second');
});

it('makes two todos of two that are typed in one go, and keeps a dialog that a double click has opened', async () => {
  const readTodos = () =>
    page.evaluate('appBridge.todos.getByCreatedAt().then(({ data }) => data.map(({ content }) => content))');
  await program.xdotool('key', 'ctrl+t', ...type('milk'));
  await expect.poll(() => page.getByRole('dialog').locator(':focus').inputValue()).toBe('milk');
  await whileCoreStands(() => program.xdotool('key', 'Return', 'ctrl+t', ...type('eggs'), 'key', 'Return'));
  await expect.poll(readTodos).toEqual(expect.arrayContaining(['milk', 'eggs']));
  await page.getByRole('dialog').waitFor({ state: 'detached' });

  await openView(page, 'todo');
  // The second click falls into the opening of the dialog. It must leave one that takes the
  // typing.
  await page.getByRole('button', { name: '新建' }).first().dblclick();
  await page.keyboard.type('bread');
  await page.keyboard.press('Enter');
  await expect.poll(readTodos).toContain('bread');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
});

it('lets an input method finish its word before the new note takes it', async () => {
  // xdotool sends plain keys; a word that an input method is still composing is set through the
  // browser's debugging protocol.
  const session = await page.context().newCDPSession(page);
  await whileCoreStands(async () => {
    await program.xdotool('key', 'ctrl+n');
    // Both offsets are 2, so the caret stands behind the two letters and nothing is selected.
    const composition = { text: 'ni', selectionStart: 2, selectionEnd: 2 };
    await session.send('Input.imeSetComposition', composition);
  });
  await page.locator(RICH_TEXT).waitFor();
  await sleep(500); // the editor would have taken it by now
  // Ends the composition: the finished word takes the place of `ni`, and it alone may reach the
  // note.
  await session.send('Input.insertText', { text: '你好' });
  await haveNotes('你好');
  expect(await readContents()).not.toContain('ni');
  // Later it would take what is selected by then for the word that it gives up.
  await session.detach();
});

it('takes the words along into the window that opens for them', async () => {
  await writeNote('selected');
  // Each key comes while the former note is there, but not its window, or not yet all of that.
  const second = ['sleep', 0.2, 'key', 'ctrl+shift+n', ...type('two')];
  const third = ['sleep', 0.5, 'key', 'ctrl+n', ...type('three')];
  // Four texts, four notes. `selected` is the one that was open and selected at the start, so it
  // is still there only if no word went astray into it.
  await typeUnwatched(['ctrl+shift+n', ...type('one'), ...second, ...third], () =>
    haveNotes('selected', 'one', 'two', 'three'),
  );

  const inWindow = 'words for the note in the window that is on its way';
  await typeUnwatched(['ctrl+shift+n', ...type(inWindow)], () => haveNotes('selected', inWindow));

  const inMainWindow = 'and then for one in the main window again';
  // The note's own window has the keyboard by now. With its text selected, words that stayed there
  // would overwrite `inWindow`.
  await program.xdotool('key', 'ctrl+a');
  await typeUnwatched(['ctrl+n', ...type(inMainWindow)], () => haveNotes(inWindow, inMainWindow));
});

it("goes on at the caret in a note's own window with what is typed before that is drawn", async () => {
  await writeNote('one two');
  const { xdotool } = program;
  // `Home` drops the selection and goes to the start, and `ctrl+Right` goes behind `one`. There
  // the new words have to be inserted.
  await xdotool('key', 'Home', 'ctrl+Right');
  const former = await xdotool('getactivewindow');
  const press = "document.querySelector('[aria-label=在独立窗口打开]').click()";
  // The delay leaves time to stop watching the page before the buttons are pressed.
  await page.evaluate(`setTimeout(() => { ${press}; ${press}; }, 500)`); // as a double click does
  // `typeUnwatched` puts `key` before its list, which therefore has to begin with a key. `Shift_L`
  // writes nothing and lets `type` follow.
  await typeUnwatched(['Shift_L', ...type(' and then')], async () => {
    // Asks every 10 ms, so that ` more` is typed as soon as the new window is active, if possible
    // before its text is drawn.
    await expect.poll(() => xdotool('getactivewindow'), { interval: 10 }).not.toBe(former);
    await xdotool(...type(' more'));
    await haveNotes('one and then more two');
  });
});

it('pastes for a note that is on its way what the clipboard holds, and no mere words', async () => {
  const { xdotool } = program;
  await writeNote('**bold** words');
  // Words, a paste and words again, all sent before the note stands, so their order has to be
  // kept. The pasted text becomes a paragraph of its own with its bold type, and ` behind` goes on
  // at its end.
  const writeAround = (word: string) => [...type(word), 'key', 'ctrl+v', ...type(' behind')];
  await whileCoreStands(() => xdotool('key', 'ctrl+c', 'ctrl+n', ...writeAround('first')));
  await haveNotes('first\n\n**bold** words behind');
  await typeUnwatched(['ctrl+shift+n', ...writeAround('second')], () =>
    haveNotes('second\n\n**bold** words behind'),
  );
});

it('keeps a picture that is pasted for a note which the user leaves before it stands', async () => {
  // Draws a small picture and puts it on the clipboard as a PNG, so that there is no text to
  // paste.
  await page.evaluate(`(async () => {
    const canvas = new OffscreenCanvas(9, 9);
    canvas.getContext('2d').fillRect(0, 0, 9, 9);
    await navigator.clipboard.write([new ClipboardItem({ 'image/png': await canvas.convertToBlob() })]);
  })()`);
  const { xdotool } = program;
  // The second `ctrl+n` leaves the first note before the core could create it, let alone store its
  // picture.
  await whileCoreStands(() =>
    xdotool('key', 'ctrl+n', ...type('left'), 'key', 'ctrl+v', 'ctrl+n', ...type('shown')),
  );
  // The name of the stored picture is not known beforehand, so a pattern stands for the whole
  // note. `arrayContaining` takes it like a plain text.
  await haveNotes(expect.stringMatching(/^left\n\n!\[.*\]\(images\/.*\)$/), 'shown');
});

it("keeps what is typed in a new note's window that is closed before it is drawn", async () => {
  const { xdotool } = program;
  await writeNote('beside');
  const former = await xdotool('getactivewindow');
  await typeUnwatched(['ctrl+shift+n'], async () => {
    await expect.poll(() => xdotool('getactivewindow'), { interval: 10 }).not.toBe(former);
    // Typed without the usual delay of 50 ms, and closed right behind the last letter, to be done
    // before the window is drawn.
    await xdotool('type', '--args', 1, 'at once', 'key', 'alt+F4');
    await haveNotes('at once');
  });
});

it("opens in a note's own window what the keys of the main window open", async () => {
  await writeNote('in its own window');
  const { xdotool } = program;
  const pages = () => page.context().pages();
  const former = pages();
  const formerWindow = await xdotool('getactivewindow');
  await page.evaluate('appBridge.createNoteWindow(__zezarVisibleNoteId)');
  // The new window is the page that was not there before. The list has to be taken before the
  // window is asked for.
  const own = await waitFor('the window', () => pages().find((one) => !former.includes(one)));
  await own.locator(RICH_TEXT).click();
  // It can get the keyboard later than its text.
  await expect.poll(() => xdotool('getactivewindow')).not.toBe(formerWindow);
  await xdotool('key', 'ctrl+a', 'ctrl+k', ...type('question'));
  await expect.poll(() => own.locator(':focus').inputValue()).toBe('question');
  // Closes the field again and selects the text, so that words left in this window would replace
  // it.
  await xdotool('key', 'ctrl+k', 'ctrl+a');

  // Typed in the note's window, but meant for the main one. Nothing of this can be seen in the
  // database, so a fixed pause stands in for a condition.
  await typeUnwatched(['ctrl+shift+p', ...type('command')], () => sleep(1000));
  await expect.poll(() => page.locator(':focus').inputValue()).toBe('command');
  await haveNotes('in its own window');
});

it('leaves the open note alone when a quick note is begun in the tray', async () => {
  const icons: string[] = [];
  const panel = await startPanel((name) => icons.push(name));
  // The former test has left a note's own window with the keyboard.
  await page.evaluate('appBridge.window.focus()');
  await expect.poll(() => page.evaluate('appBridge.window.isFocused()')).toBe(true);
  await page.keyboard.press('Escape'); // the palette
  await writeNote('open');
  await expect.poll(() => icons).toHaveLength(1);
  const [owner = ''] = icons;
  const entry = await findMenuEntry(panel, owner, '快速输入');
  const menu = { owner, path: '/Menu', interface: 'com.canonical.dbusmenu' };
  // `isvu` are the types of the four arguments: the entry's number, the event's name, a variant
  // with its data and a time.
  await panel.call(menu, 'Event', ['isvu', [entry, 'clicked', new Variant('s', ''), 0]]);
  // Nobody types on as quickly after a click as after a key.
  await page.locator('[data-early-words]').waitFor({ state: 'attached' });
  await typeUnwatched(['Shift_L', ...type('jotted')], () => haveNotes('open', 'jotted'));
  panel.close();
});

/** While the tool watches a page, that never loses the focus. */
async function typeUnwatched(
  keys: readonly (string | number)[],
  untilDone: () => Promise<unknown>,
): Promise<void> {
  // Cuts the connection of the tool, not the program, which goes on and takes the keys.
  await page.context().browser()?.close();
  try {
    await program.xdotool('key', ...keys);
    await untilDone();
  } finally {
    // Connects again even after a failure, or the tests that follow would have no page. Notes may
    // have windows of their own by now, so the main one is picked by its address.
    const context = (await findWindowPage(program.debuggingPort, { withTour: true })).context();
    page = await waitFor('the main window', () => context.pages().find((one) => one.url().includes('index')));
  }
}
