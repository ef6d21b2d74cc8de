/*
 * Puts real browser windows through what a window manager does with them: showing, hiding, focus,
 * maximising, minimising, stacking, desktops and clicks that pass through. One connection and one
 * browser serve the whole file, and the windows share one screen, so tests that open windows hide
 * them before they end. Most checks wait for a reported state. Others look from outside, with
 * xdotool, xprop or a click whose receiver is looked up.
 */
import { execFileSync, spawn } from 'node:child_process';
import { beforeAll, expect, it, vi } from 'vitest';
import { connectX11, type X11Desktop } from '../../core/shell/thread/x11';
import { cleanUpOnce } from '../support/cleanUp';
import { currentDesktop, findWindows } from '../support/desktop';
import { patience } from './support/patience';
import { TestBrowser } from './support/TestBrowser';
import { findClicked } from './support/TestWindow';

let desktop: X11Desktop;
let browser: TestBrowser;

beforeAll(async () => {
  const connected = await connectX11({ displaysChanged: vi.fn(), shortcutPressed: vi.fn() });
  if (!connected) throw new Error('No X server');
  desktop = connected;
  cleanUpOnce(async () => connected.close());
  browser = await TestBrowser.start(desktop.windows);
  await currentDesktop().xdotool('mousemove', 0, 0); // away from where nothing is to be seen
});

/** What another program reads at a shown window. */
async function readProperty(name: string): Promise<string> {
  // Reads the active window, so the window in question must have the focus.
  const window = await currentDesktop().xdotool('getactivewindow');
  return execFileSync('xprop', ['-id', window, '-notype', name], { encoding: 'utf8' }).trim();
}

it('opens several windows at once, hidden, and mixes none up', async () => {
  // Each area serves as both size and position, and its x equals its width. A window that got the
  // place or size of another would show at once.
  const areas = [400, 420, 440, 460].map((width) => ({ x: width, y: 350, width, height: 300 }));
  const windows = await Promise.all(areas.map((area) => browser.open({ size: area, position: area })));
  for (const [index, bounds] of areas.entries()) await windows[index]?.becomes({ isVisible: false, bounds });
  expect(currentDesktop().isEmpty()).toBe(true);
  for (const window of windows) {
    const bounds = window.state?.bounds;
    await window.show();
    // Showing must not move or resize it, though the window manager places it only now.
    expect(window.state?.bounds).toEqual(bounds);
    // Four zeros: the window manager draws no frame on any side.
    expect(await readProperty('_NET_FRAME_EXTENTS')).toContain('0, 0, 0, 0');
    window.native.hide();
    await window.becomes({ isVisible: false, isFocused: false });
  }
});

it('takes a window back that the window manager showed first', async () => {
  const area = { size: { width: 1000, height: 800 }, position: { x: 300, y: 100 } };
  const window = await browser.open(area, (token) => {
    // Nothing else runs here until the window is on the screen.
    findWindows('--sync', '--classname', token);
  });
  // The window manager has already shown it, so hiding it again may take a moment.
  await vi.waitFor(() => expect(currentDesktop().isEmpty()).toBe(true), patience);
  await window.show();
  await window.becomes({ bounds: { ...area.size, ...area.position } });
  expect(currentDesktop().isEmpty()).toBe(false);
  window.native.hide();
});

it('fails when the browser opens no window', async () => {
  // The timers are replaced before the wait begins, or its time limit would run on the real clock.
  vi.useFakeTimers();
  const spec = { token: 'never' } as Parameters<typeof desktop.windows.expectWindow>[0];
  const window = desktop.windows.expectWindow(spec, vi.fn())({ targetId: '', session: {} as never });
  // The expectation is attached before the time moves on, so that the rejection finds somebody who
  // handles it.
  const failure = expect(window).rejects.toThrow('The window did not open');
  vi.advanceTimersByTime(60_000);
  // Real timers return before the result is awaited, and the tests that follow need them too.
  vi.useRealTimers();
  await failure;
});

it('shows without taking the focus', async () => {
  const first = await browser.open();
  const second = await browser.open({ position: { x: 800, y: 150 } });
  await first.show();
  second.native.show(false);
  await second.becomes({ isVisible: true, isFocused: false });
  // The second window is visible by now, and the first must not have lost the focus to it.
  expect(first.state).toMatchObject({ isFocused: true });
  second.native.focus();
  await second.becomes({ isFocused: true });
  await first.becomes({ isFocused: false });
  for (const { native } of [first, second]) native.hide();
});

it('keeps states and normal bounds while it is hidden', async () => {
  const normal = { x: 200, y: 150, width: 500, height: 350 };
  const window = await browser.open({ look: { isAlwaysOnTop: true } });
  await window.show();
  window.native.maximize();
  // The whole screen. The normal bounds have to survive this, the hiding and the showing, until
  // the window is no longer maximised.
  await window.becomes({ isMaximized: true, bounds: { x: 0, y: 0, width: 1600, height: 1000 } });
  window.native.hide();
  await window.becomes({ isVisible: false, isMaximized: true });
  await window.show();
  await window.becomes({ isMaximized: true, isAlwaysOnTop: true });
  window.native.unmaximize();
  await window.becomes({ isMaximized: false, isAlwaysOnTop: true, bounds: normal });

  // Right after each other, and the window manager has not yet forgotten the old states.
  for (let round = 0; round < 10; round++) {
    window.native.hide();
    window.native.show(false);
  }
  // The last round ended with show, so the window must settle as visible, with its place above the
  // others and its bounds kept.
  await window.becomes({ isVisible: true, isAlwaysOnTop: true, bounds: normal });
  window.native.hide();
});

it('minimises and comes back', async () => {
  const window = await browser.open();
  await window.show();
  window.native.minimize();
  // A minimised window still counts as visible; only hiding changes that.
  await window.becomes({ isVisible: true, isMinimized: true, isFocused: false });
  window.native.restore();
  await window.becomes({ isMinimized: false });
  window.native.minimize();
  await window.becomes({ isMinimized: true });
  window.native.hide();
  // Hiding also ends the minimised state, so the next show brings up the window itself.
  await window.becomes({ isVisible: false, isMinimized: false });
  await window.show();
  await window.becomes({ isMinimized: false, bounds: { x: 200, y: 150, width: 500, height: 350 } });
  window.native.hide();
});

it('tells the truth about a wish that was refused', async () => {
  const window = await browser.open({ look: { isResizable: false } });
  await window.show();
  // The window was not maximised before either, so waiting for that state would succeed at once
  // and prove nothing. A further report is awaited instead, which must come although the wish
  // changed nothing.
  const { length } = window.reports;
  window.native.maximize();
  await vi.waitFor(() => expect(window.reports.length).toBeGreaterThan(length), patience);
  expect(window.state).toMatchObject({ isMaximized: false });
  window.native.hide();
});

it('keeps its title when the page changes its own', async () => {
  const window = await browser.open({ title: '我的 note' });
  await window.show();
  // The handle is kept for the watcher, which has to follow this one window.
  const handle = await currentDesktop().xdotool('getactivewindow');
  // It prints the title, and again whenever somebody writes it.
  const watcher = spawn('xprop', ['-spy', '-id', handle, '_NET_WM_NAME']);
  let titles = '';
  watcher.stdout.on('data', (lines) => {
    titles += lines;
  });
  const hasPrinted = (count: number) =>
    vi.waitFor(() => expect(titles.split('\n').length).toBeGreaterThan(count), patience);
  await hasPrinted(1);
  await window.evaluate('document.title = "Another"');
  await hasPrinted(2); // the browser writes its new title some time later
  // The page's title may stand for a moment before the window's own is written again.
  await vi.waitFor(async () => {
    const title = await currentDesktop().xdotool('getactivewindow', 'getwindowname');
    expect(title).toBe('我的 note');
  }, patience);
  watcher.kill();
  window.native.hide();
});

it('lies above or below the others, whichever has the focus', async () => {
  const [one, two] = [await browser.open(), await browser.open({ position: { x: 300, y: 200 } })];
  await one.show();
  await two.show();
  one.native.changeLook({ isAlwaysOnTop: true });
  await one.becomes({ isAlwaysOnTop: true });
  // The point lies in both windows, as they overlap from 300 to 700 across and from 200 to 500
  // down. The second was shown last, yet the first must get the click.
  expect(await findClicked(400, 300, [one, two])).toBe(0);
  one.native.changeLook({ isAlwaysOnTop: false, isAlwaysBelow: true });
  await one.becomes({ isAlwaysOnTop: false });
  expect(await findClicked(400, 300, [one, two])).toBe(1);
  for (const { native } of [one, two]) native.hide();
});

it('lets clicks through where it is cut off, or everywhere', async () => {
  const under = await browser.open();
  const upper = await browser.open({ look: { cornerRadius: 60, isAlwaysOnTop: true } });
  await under.show();
  await upper.show();
  // The point is 20 across and 10 down from the corner of the upper window. The centre of its
  // rounding lies at 60, 60, about 64 away and so beyond the radius of 60: the click falls to the
  // window below.
  expect(await findClicked(220, 160, [under, upper])).toBe(0);
  expect(await findClicked(450, 300, [under, upper])).toBe(1);

  upper.native.changeLook({ letsClicksThrough: true });
  // The same point as before, well inside the upper window, now belongs to the lower one.
  expect(await findClicked(450, 300, [under, upper])).toBe(0);
  // A window that is shown again, or has another size, gets a new place with the window manager.
  upper.native.hide();
  await upper.becomes({ isVisible: false });
  await upper.show();
  upper.native.setBounds({ width: 600 });
  await upper.becomes({ bounds: { x: 200, y: 150, width: 600, height: 350 } });
  // The clicks must still pass through after both changes.
  expect(await findClicked(450, 300, [under, upper])).toBe(0);

  upper.native.changeLook({ letsClicksThrough: false });
  expect(await findClicked(450, 300, [under, upper])).toBe(1);
  // With clicks taken again, the rounded corner must still be cut off.
  expect(await findClicked(220, 160, [under, upper])).toBe(0);
  for (const { native } of [under, upper]) native.hide();
});

it('shows on all desktops, or on the one where it is shown', async () => {
  const { xdotool } = currentDesktop();
  const [everywhere, here] = [
    await browser.open({ look: { isOnAllWorkspaces: true } }),
    await browser.open({ position: { x: 800, y: 150 } }),
  ];
  await here.show();
  await everywhere.show();
  // Desktops are counted from 0, so this goes to the second one. Both windows were shown on the
  // first.
  await xdotool('set_desktop', 1);
  expect(await findClicked(300, 300, [everywhere, here])).toBe(0);
  here.native.hide();
  await here.becomes({ isVisible: false });
  await here.show();
  // Shown again, the window came to the present desktop and did not pull the user back to the
  // first.
  expect(await xdotool('get_desktop')).toBe('1');
  await xdotool('set_desktop', 0);
  for (const { native } of [everywhere, here]) native.hide();
});

it('keeps the file dialog of another process in front', async () => {
  const window = await browser.open();
  await window.show();
  const dialog = spawn('zenity', ['--file-selection'], { stdio: 'ignore' });
  // Called right after the start, when the dialog may have no window yet. Without a process id, 0
  // is passed.
  window.native.keepDialog?.(dialog.pid ?? 0);
  await vi.waitFor(async () => {
    // xprop prints window ids in hexadecimal. Until the dialog is the active window, the property
    // is read from another one and the wait goes on.
    const parent = `window id # 0x${window.native.handle?.toString(16)}`;
    expect(await readProperty('WM_TRANSIENT_FOR')).toContain(parent);
  }, patience);
  dialog.kill();
  window.native.hide();
});
