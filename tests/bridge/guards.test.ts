/*
 * Checks in a real browser which of the browser's own actions a page with the bridge still allows:
 * leaving the page, new windows, closing, shortcuts, menu, zoom, dragging, files and pasting. The
 * tests share one page and run in order, so focus, listeners and text left by one are there for
 * the next. Results gather in three lists, `seen` in the page, `refused` from the server and
 * `signals` from the desktop binding, and a test empties the one it is about to read.
 */
import { writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import type { CDPSession, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { RefusedAddress } from '../../core/shell/types/windows';
import { PagesInBrowser } from './pagesInBrowser';

const WINDOW = 1;
/** Against hanging only: a busy computer must not make a test fail. */
const PATIENCE_MS = 30_000;

const body = `
  <header style="app-region: drag">Title <b>bar</b> <button style="app-region: no-drag">Close</button></header>
  <a id="web" href="https://example.org/a">web</a>
  <a id="file" href="other.md">file</a>
  <a id="picture" href="/app/images/x.png?t=1">picture</a>
  <a id="place" href="#place">place</a>
  <p style="user-select: text">to <i>read</i></p>
  <input type="file"><textarea></textarea>`;

// Tells of each event whether the page sees it prevented, and whether the browser does.
const script = `
  var seen = [];
  var prevented = Object.getOwnPropertyDescriptor(Event.prototype, 'defaultPrevented').get;
  for (const type of ['keydown', 'keyup', 'contextmenu', 'wheel']) {
    addEventListener(type, (event) => {
      const before = event.defaultPrevented;
      if (event.key === 'F3') event.preventDefault();
      seen.push([type, event.key, before, event.defaultPrevented, prevented.call(event)]);
    });
  }`;

let pages: PagesInBrowser;
let page: Page;
let protocol: CDPSession;
const refused: RefusedAddress[] = [];
/**
 * Emptied in place, because the listener set up below keeps pushing into this same array.
 */
const signals: unknown[] = [];

beforeAll(async () => {
  pages = await PagesInBrowser.start({ answer: async () => 0, hear() {} }, body, script);
  pages.server.on('address-refused', (_id, address) => refused.push(address));
  page = await pages.open(WINDOW);
  protocol = await pages.context.newCDPSession(page);
  protocol.on('Runtime.bindingCalled', ({ payload }) => signals.push(JSON.parse(payload)));
  await protocol.send('Runtime.enable');
  // The binding is also put into documents loaded later, so it outlasts the reload in a test
  // below.
  await protocol.send('Runtime.addBinding', { name: 'zezarDesktopSignal' });
});
afterAll(() => pages.stop());

const run = (expression: string): Promise<unknown> => page.evaluate(expression);
/**
 * Returns the rows so far and empties the list in one step.
 */
const takeSeen = () => run('seen.splice(0)');

test('the page stays where it is and tells where it was to go', async () => {
  const address = page.url();
  for (const link of ['#web', '#file', '#picture']) await page.click(link);
  await run(`location.href = 'mailto:a@example.org'`);
  await expectRefused('https://example.org/a', 'app://images/x.png?t=1', 'mailto:a@example.org');
  expect(await run(`String(open('https://example.org/'))`)).toBe('null');
  // A jump within the page changes only the hash and is let through.
  await page.click('#place');
  expect(page.url()).toBe(`${address}#place`);
});

test('links open no windows, unless the page does something else with the click', async () => {
  const opened = vi.fn();
  pages.context.on('page', opened);
  const clicks: NonNullable<Parameters<Page['click']>[1]>[] = [
    { modifiers: ['Control'] },
    { modifiers: ['Shift'] },
    { button: 'middle' },
  ];
  for (const click of clicks) {
    await page.click('#web', click);
    await expectRefused('https://example.org/a');
  }
  // Once the page has prevented the click itself, there is nothing left to refuse, hence the empty
  // list below.
  await run(`document.querySelector('#web').onclick = (event) => event.preventDefault()`);
  await page.click('#web', { modifiers: ['Control'] });
  await expectRefused();
  expect(opened).not.toHaveBeenCalled();
});

test('closing is asked for, loading anew is not', async () => {
  const dialogs: string[] = [];
  page.on('dialog', (dialog) => {
    dialogs.push(dialog.type());
    void dialog.dismiss();
  });
  // The reload starts from a timer so that the evaluation can return before its document goes
  // away. The wait for the load event is set up first and can't miss it.
  await Promise.all([page.waitForEvent('load'), run('setTimeout(() => location.reload())')]);
  expect(dialogs).toEqual([]);

  await page.click('textarea'); // the browser asks only for pages that were used
  // Unlike a plain close, this lets the page's question come up. The handler above dismisses it,
  // so the page stays open for the tests that follow.
  await page.close({ runBeforeUnload: true });
  await expect.poll(() => dialogs).toEqual(['beforeunload']);
  expect(page.isClosed()).toBe(false);
});

test('the browser does not act on its own keys, the page hears them as if untouched', async () => {
  await takeSeen();
  for (const key of ['Control+p', 'F3', 'Control+a']) await page.keyboard.press(key);
  // Holding Control sends a keydown of its own, which is left out here.
  const downs = ((await takeSeen()) as unknown[][]).filter(
    ([type, key]) => type === 'keydown' && key !== 'Control',
  );
  // The last three values are what the page sees before and after its own listener, and what the
  // browser sees. For 'p' the page is told false although the default is prevented; for F3 it sees
  // its own preventDefault. The textarea still has the focus, and there Control+a is left to the
  // browser.
  expect(downs).toEqual([
    ['keydown', 'p', false, false, true],
    ['keydown', 'F3', false, true, true],
    ['keydown', 'a', false, false, false],
  ]);
});

// The header gives nothing to select. In the paragraph the whole selectable text 'to read' is
// taken, not just the word in the clicked element.
test.each([
  ['textarea', 'typed'],
  ['header b', ''],
  ['i', 'to read'],
])('after a click on %s, the key for all of a text selects "%s"', async (selector, selected) => {
  // Filling also moves the focus into the textarea, so it is the click after it that decides what
  // the key applies to.
  await page.fill('textarea', 'typed');
  await page.click(selector);
  await page.keyboard.press('Control+a');
  expect(await run('String(getSelection())')).toBe(selected);
});

test('keys that are held back are reported and never reach the page', async () => {
  const held: unknown[] = [];
  pages.server.on('key-held-back', (...args) => held.push(args));
  // Modifiers have to match exactly: F12 alone is held back, Shift+F12 is not. The letter is given
  // in lower case and still matches the 'I' that Shift produces.
  const keys = [{ key: 'F12' }, { key: 'i', control: true, shift: true }];
  pages.server.holdBackKeys(WINDOW, keys);
  await pages.server.readPageValue(WINDOW, 'name', PATIENCE_MS); // by then the keys have arrived
  await takeSeen();
  for (const key of ['F12', 'Control+Shift+I', 'Shift+F12']) await page.keyboard.press(key);
  // One report for each press; the releases add none.
  await expect.poll(() => held).toEqual(keys.map((key) => [WINDOW, key]));
  const names = ((await takeSeen()) as unknown[][]).map(([type, key]) => `${type} ${key}`);
  // The single pair comes from Shift+F12. Had plain F12 got through, there would be a second one.
  expect(names.filter((name) => /F12|I/.test(name))).toEqual(['keydown F12', 'keyup F12']);
});

test('the browser shows no menu of its own and does not zoom', async () => {
  await takeSeen();
  await page.click('textarea', { button: 'right' });
  await page.keyboard.down('Control');
  // With Control held, the wheel would zoom the page.
  await page.mouse.wheel(0, 100);
  await page.keyboard.up('Control');
  await vi.waitFor(async () => {
    // Reads without emptying, since the wheel event may arrive late and each retry needs the
    // earlier rows as well.
    const events = (await run('seen')) as unknown[][];
    // These events have no key, hence undefined. The page sees them as not prevented, while the
    // browser sees the opposite.
    for (const type of ['contextmenu', 'wheel'])
      expect(events).toContainEqual([type, undefined, false, false, true]);
  }, PATIENCE_MS);
});

test('the desktop hears where the window is dragged', async () => {
  signals.length = 0;
  // Not where a test before has clicked: that would make a double click.
  await page.click('header b', { position: { x: 1, y: 1 } });
  // This click and the next two must send nothing: the button is exempt from dragging, the right
  // button doesn't drag, and the textarea lies outside the header.
  await page.click('header button');
  await page.click('header', { button: 'right' });
  await page.click('textarea');
  await expect.poll(() => signals).toEqual([{ type: 'drag', x: expect.any(Number), y: expect.any(Number) }]);
  // The page's scripts can't see the binding, although the signal above came through it.
  expect(await run('typeof zezarDesktopSignal')).toBe('undefined');
});

// A quick drop comes before anything hovers, and the browser shows what nobody has answered for by then.
test.each([
  ['a file', 'header', true],
  ['a link', 'header', true],
  ['a file', 'input', false],
  ['a link', 'textarea', false],
])('%s that reaches %s is kept from the browser at once: %s', async (what, selector, isKept) => {
  // The value of the block is that of its last statement: dispatchEvent gives false once a
  // listener has prevented the event. The block also keeps its constants from clashing when the
  // next case runs in the same page.
  const isLeft = await run(`{
    const dataTransfer = new DataTransfer();
    if (${what === 'a file'}) dataTransfer.items.add(new File([], 'x'));
    else dataTransfer.setData('text/uri-list', 'https://example.org/');
    const event = new DragEvent('dragenter', { bubbles: true, cancelable: true, dataTransfer });
    document.querySelector('${selector}').dispatchEvent(event);
  }`);
  // The input can take a file and the textarea a link, so there the event is left to the browser.
  expect(isLeft).toBe(!isKept);
});

test('files that the user hands over get their paths', async () => {
  signals.length = 0;
  const [first, second] = ['一.txt', 'two.txt'].map((name) => path.join(tmpdir(), name)) as [string, string];
  for (const file of [first, second]) writeFileSync(file, 'x');

  // Nobody takes files here, so the browser would leave the page to show them.
  await drop(first);
  expect(await run('document.title')).toBe('');
  // A drop that nobody takes is not announced to the desktop either.
  expect(signals).toEqual([]);

  // Without preventing dragover, the browser would fire no drop event.
  await run(`
    var files = [];
    document.addEventListener('dragover', (event) => event.preventDefault());
    document.addEventListener('drop', (event) => { event.preventDefault(); files.push(...event.dataTransfer.files); });
    document.querySelector('input').addEventListener('change', ({ target }) => files.push(...target.files))`);
  await drop(first);
  await page.setInputFiles('input', second);
  // A drop and a choice in the file input announce themselves alike, once each.
  await expect.poll(() => signals).toEqual([{ type: 'files' }, { type: 'files' }]);
  // Paths are empty until the desktop supplies them. During the event sent below, a listener fills
  // `detail` with the waiting files and a function that takes their paths in the same order.
  expect(await run('files.map(appBridge.system.getPathForFile)')).toEqual(['', '']);

  // As the desktop does it.
  await run(`{
    const detail = {};
    dispatchEvent(new CustomEvent('zezar-desktop-files', { detail }));
    detail.resolve(detail.files.map(({ name }) => '/somewhere/' + name));
  }`);
  expect(await run('files.map(appBridge.system.getPathForFile)')).toEqual([
    '/somewhere/一.txt',
    '/somewhere/two.txt',
  ]);
  // A file that the desktop was never asked about, null and a string all give an empty path
  // instead of an exception.
  expect(await run(`[new File([], 'x'), null, 'x'].map(appBridge.system.getPathForFile)`)).toEqual([
    '',
    '',
    '',
  ]);
});

test('only the page can have the clipboard pasted', async () => {
  signals.length = 0;
  // dispatchEvent returns false when the event was prevented, so after the negation true means
  // that the page agrees to the paste.
  const agree = () => run(`!dispatchEvent(new Event('zezar-desktop-paste', { cancelable: true }))`);
  expect(await agree()).toBe(false);
  expect(await run('appBridge.system.paste()')).toBe(true);
  // One call of paste() is good for one agreement; the second attempt is turned down.
  expect([await agree(), await agree()]).toEqual([true, false]);
  expect(signals).toEqual([{ type: 'paste' }]);
});

/** What was refused since the last time. */
async function expectRefused(...urls: string[]): Promise<void> {
  // Order is kept: what the page has reported by now arrives before this answer.
  await run('new Promise((resolve) => setTimeout(resolve))');
  await pages.server.readPageValue(WINDOW, 'name', PATIENCE_MS);
  // Takes the entries out, so the next call sees only newer ones. Called without addresses, it
  // checks that nothing was refused.
  expect(refused.splice(0)).toEqual(urls.map((url) => ({ url, reason: 'navigation' })));
}

async function drop(file: string): Promise<void> {
  const data = { items: [], files: [file], dragOperationsMask: 1 };
  // The browser delivers a drop only after the drag has entered and moved over the page, so the
  // order matters.
  for (const type of ['dragEnter', 'dragOver', 'drop'] as const) {
    // Goes in as browser input rather than as an event made by a script, so the browser's own
    // handling of a dropped file is tested too.
    await protocol.send('Input.dispatchDragEvent', { type, x: 300, y: 300, data });
  }
}
