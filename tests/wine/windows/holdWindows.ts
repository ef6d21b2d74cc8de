import assert from 'node:assert/strict';
import { after, test } from 'node:test';
import { setTimeout as sleep } from 'node:timers/promises';
import { PlainWindowSystem } from '../../../core/shell/thread/plain/PlainWindowSystem';
import type { WindowSpec, WindowState } from '../../../core/shell/thread/protocol';
import { loadSystemLibraries } from '../../../core/shell/thread/win32/libraries';
import { Win32Windows } from '../../../core/shell/thread/win32/windows/Win32Windows';
import { bindWindowCalls, type WindowCalls } from '../../../core/shell/thread/win32/windows/windowCalls';
import { makeSpec, PLAIN_LOOK } from '../../support/windowSpec';
import { BrowserStandIn } from './BrowserStandIn';
import { beOtherProgram } from './otherProgram';

const STYLE = { onTop: 0x8, letsClicksThrough: 0x20, offTaskbar: 0x80, layered: 0x80000 };
/**
 * The four bits together, 0x800a8, to separate them from the rest of a window's style.
 */
const ALL = Object.values(STYLE).reduce((all, bit) => all | bit);

// Runs in the Windows build of Node.js, as the program does there; another process has the windows.

if (process.argv[2]) await beOtherProgram();
else testWindows();

function testWindows(): void {
  test('takes the right window from among others that look the same', async () => {
    const { browser, open, calls } = await start();
    // Two windows with the very title of the one to come, and a third that bears its token but has
    // an owner. None of them may be taken or hidden.
    const others = [await browser.open({ title: 'Zezar' }), await browser.open({ title: 'Zezar' })];
    others.push(await browser.open({ title: 'token 1', owner: others[0] }));
    const { handle, becomes } = await open(1);
    await becomes({ isVisible: false, isMinimized: false });
    assert.equal(calls.isVisible(handle), 0);
    assert.equal(calls.isMinimized(handle), 0);
    // In the end the window has to bear the page's title, not the token.
    await until(() => assert.equal(calls.getTitle(handle), 'Zezar'));
    for (const other of others) assert.equal(calls.isVisible(other), 1);
  });

  test('shows and hides a window, and lets the browser place it', async () => {
    const { open, calls, libraries } = await start();
    const { window, handle, becomes, states } = await open(1);
    window.maximize(); // waits
    window.show(false);
    await becomes({ isVisible: true, isMaximized: true });
    window.hide();
    await becomes({ isVisible: false, isMaximized: true });
    window.show(true);
    await becomes({ isVisible: true, isMaximized: true });
    window.unmaximize();
    // In units of the browser, as the spec gave them. In pixels the window is 600 by 400 and
    // stands at 200, 100.
    const bounds = { x: 100, y: 50, width: 300, height: 200 };
    await becomes({ isMaximized: false, bounds });

    window.hide();
    // A hidden window can be moved and its new place is told, but the move may not make it appear.
    window.setBounds({ x: 120 });
    await becomes({ isVisible: false, bounds: { ...bounds, x: 120 } });
    assert.equal(calls.isVisible(handle), 0);
    // States keeps each report, so even a short moment as a minimized window would be found here.
    assert.ok(states.every(({ isMinimized }) => !isMinimized));

    const [MINIMIZED, show] = [6, libraries.user32<typeof calls.show>('int ShowWindow(uintptr, int)')];
    show(handle, MINIMIZED); // as the browser does with a wish that reaches it late
    // Minimizing made the hidden window visible again, and the system has to hide it without being
    // asked.
    assert.equal(calls.isVisible(handle), 1);
    await until(() => assert.equal(calls.isVisible(handle), 0));
  });

  test('leaves a window where it is that will show anyway', async () => {
    const { open, calls } = await start();
    const { handle, becomes, states } = await open(1, { showsWhenPainted: true });
    await becomes({ isVisible: true });
    assert.equal(calls.getForeground(), handle);
    // No report may call it hidden, not even the first. There is at least one, since becomes has
    // seen it.
    assert.ok(states.every(({ isVisible }) => isVisible));
  });

  test('holds a window on top, off the task bar, see-through and open to clicks', async () => {
    const { open, calls, readAlpha, libraries } = await start();
    const wishes = { isAlwaysOnTop: true, isOffTaskbar: true, opacity: 0.5, letsClicksThrough: true };
    const { window, handle, becomes, states } = await open(1, { look: { ...PLAIN_LOOK, ...wishes } });
    // -20 is the index of the extended style, which holds the bits above.
    const readStyle = () => calls.getLong(handle, -20);
    // The bits that are none of the system's business. They are compared at the end, after all
    // changes.
    const others = readStyle() & ~ALL;
    window.show(false);
    await becomes({ isVisible: true, isAlwaysOnTop: true });
    assert.equal(readStyle() & ALL, ALL);
    // Full opacity is 255; half of it, 127.5, reads as 128.
    assert.equal(readAlpha(handle), 128);

    window.changeLook({ letsClicksThrough: false, opacity: 1 });
    // Only the bit for clicks goes. The window stays layered even at full opacity.
    await until(() => assert.equal(readStyle() & ALL, ALL & ~STYLE.letsClicksThrough));
    await until(() => assert.equal(readAlpha(handle), 255));
    assert.ok(states.every(({ isAlwaysOnTop }) => isAlwaysOnTop));
    window.changeLook({ isAlwaysOnTop: false });
    await becomes({ isAlwaysOnTop: false });
    assert.equal(readStyle() & ~ALL, others);

    // It has no button that would bring it back.
    libraries.user32<(window: number) => number>('int CloseWindow(uintptr)')(handle);
    // CloseWindow does not destroy a window, it minimizes it.
    assert.equal(calls.isMinimized(handle), 1);
    await until(() => assert.equal(calls.isMinimized(handle), 0));
  });

  test('puts a card on the desktop, but none that is on top or closes', async () => {
    const { browser, open, calls } = await start();
    const { window, handle } = await open(1);
    // Progman is the class of the desktop window in Windows, so this one plays the desktop that
    // the card shall belong to.
    const desktop = await browser.open({ title: '', className: 'Progman' });
    const belongsTo = (owner: number) => until(() => assert.equal(calls.getOwner(handle), owner));
    window.changeLook({ staysOnDesktop: true });
    await belongsTo(desktop);
    window.changeLook({ isAlwaysOnTop: true });
    // Being on top wins over staying on the desktop: the owner goes, and comes back when the wish
    // for the top is withdrawn.
    await belongsTo(0);
    window.changeLook({ isAlwaysOnTop: false });
    await belongsTo(desktop);
    await window.prepareToClose?.();
    // Checked without another try: the card has to be free of the desktop as soon as the promise
    // resolves.
    assert.equal(calls.getOwner(handle), 0);
  });

  test('tells where the pointer is in the units of the browser', async () => {
    const { system, open, libraries } = await start();
    const { window, becomes } = await open(1);
    window.show(true);
    await becomes({ isVisible: true, bounds: { x: 100, y: 50, width: 300, height: 200 } });
    const point = libraries.user32<(x: number, y: number) => number>('int SetCursorPos(int, int)');
    await until(async () => {
      point(260, 180); // the display can still tell of an older place
      // Set in pixels, told in units: 260 / 2 = 130 and 180 / 2 = 90.
      assert.deepEqual(await system.getPointer(), { x: 130, y: 90 });
    });
  });

  test('leaves the window in which the user works the focus', async () => {
    const { browser, open, calls } = await start();
    const inUse = await browser.open({ title: 'Text' });
    const inFront = (window: number) => until(() => assert.equal(calls.getForeground(), window));
    await inFront(inUse);
    const { window, becomes, handle } = await open(1);
    // The new window opens visible and can take the focus, which then has to return to the window
    // in use.
    await inFront(inUse);
    window.show(false);
    await becomes({ isVisible: true });
    // Showing with false may not take the focus; only the call of focus below does.
    assert.equal(calls.getForeground(), inUse);
    window.focus();
    await inFront(handle);
  });

  test('leaves to the browser what the system refuses', async (t) => {
    const warn = t.mock.method(console, 'warn', () => {});
    // Both calls answer 0, as when Windows refuses. The browser can still show the window, but it
    // does not come on top.
    const { open } = await start({ show: () => 0, setPosition: async () => 0 });
    const { window, becomes } = await open(1, { look: { ...PLAIN_LOOK, isAlwaysOnTop: true } });
    await becomes({ isVisible: false });
    window.show(true);
    await becomes({ isVisible: true, isMinimized: false, isAlwaysOnTop: false });
    // The exact number matters: a warning repeated with each further try would fail here.
    assert.equal(warn.mock.callCount(), 2);
  });

  test('leaves to the browser a window that is not found', async (t) => {
    const warn = t.mock.method(console, 'warn', () => {});
    const { open, system, calls } = await start();
    // The system now looks among the windows of the test process, where the expected one is not.
    system.setBrowser(process.pid);
    const { window, handle, becomes } = await open(1);
    await becomes({ isVisible: false });
    // Without its handle the window cannot be hidden, so it is minimized through the browser, and
    // that counts as not visible.
    assert.equal(calls.isMinimized(handle), 1);
    window.show(true);
    await becomes({ isVisible: true });
    assert.equal(warn.mock.callCount(), 1);
  });

  test('waits for no browser that hangs', async () => {
    const { browser, system, open, libraries } = await start();
    const { window } = await open(1);
    await browser.hang();
    // Needs a browser that no longer answers. The pointer has to be told nevertheless.
    window.changeLook({ opacity: 0.5 });
    await system.getPointer(); // at once, or never

    await browser.end();
    const next = await BrowserStandIn.start(libraries);
    after(() => next.end());
    // The system has to know the new process before a window of it is expected.
    system.setBrowser(next.processId);
    // The third argument is needed, as open would otherwise ask the first browser, which has
    // ended.
    const { window: reopened, becomes } = await open(2, {}, next);
    reopened.show(true);
    await becomes({ isVisible: true });
  });
}

/**
 * Sets up a test. The change replaces single window calls, so that a test can play a refusal by
 * Windows.
 */
async function start(change: Partial<WindowCalls> = {}) {
  const libraries = await loadSystemLibraries();
  const calls = { ...bindWindowCalls(libraries), ...change };
  const browser = await BrowserStandIn.start(libraries);
  // Registered right after the start, so the child is also ended when a later step fails.
  after(() => browser.end());
  const system = new Win32Windows(
    calls,
    new PlainWindowSystem({ displaysChanged: () => {}, themeChanged: () => {} }),
  );
  system.setBrowser(browser.processId);

  const getAlpha = libraries.user32<
    (window: number, colorKey: null, alpha: Uint8Array, flags: null) => number
  >('int GetLayeredWindowAttributes(uintptr, uint32 *, _Out_ uint8 *, uint32 *)');
  const readAlpha = (window: number) => {
    // The function writes the alpha into this one byte. Color key and flags are not wanted, hence
    // null.
    const alpha = new Uint8Array(1);
    getAlpha(window, null, alpha, null);
    return alpha[0];
  };

  const open = async (id: number, wishes: Partial<WindowSpec> = {}, program = browser) => {
    const states: WindowState[] = [];
    const place = { size: { width: 300, height: 200 }, position: { x: 100, y: 50 } };
    const spec = makeSpec(id, { token: `token ${id}`, ...place, ...wishes });
    // Comes before the window is opened, so the system already expects it. The returned function
    // then takes the page.
    const take = system.expectWindow(spec, (state) => states.push(state));
    const handle = await program.open({ title: 'Zezar' });
    const window = await take(program.page(handle, 'Zezar'));
    after(() => window.forget());
    // Lays the wanted values over the newest state and holds if that changes nothing. With
    // {isVisible: true, isMaximized: false} as the newest, {isVisible: true} holds and
    // {isMaximized: true} does not. Before the first report it fails, and until tries again.
    const becomes = (wanted: Partial<WindowState>) =>
      until(() => assert.deepEqual({ ...states.at(-1), ...wanted }, states.at(-1)));
    return { handle, window, states, becomes };
  };
  return { libraries, calls, browser, system, open, readAlpha };
}

/** Tries again until it holds. */
async function until(holds: () => void | Promise<void>): Promise<void> {
  // Twenty seconds from the first try. After that the error of the last try is thrown, so a failed
  // test tells what did not hold.
  const end = Date.now() + 20_000;
  for (;;) {
    try {
      // The await is needed: without it a rejected promise would leave the function past the
      // catch, and nothing would be tried again.
      return await holds();
    } catch (error) {
      if (Date.now() > end) throw error;
      await sleep(30);
    }
  }
}
