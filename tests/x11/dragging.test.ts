/*
 * Drags one real browser window with a simulated mouse, to move it by its title bar and to resize
 * it at its edges. The tests share that window and its browser, and before each of them it is put
 * back to the same bounds, on which the pointer coordinates rely. xdotool presses and moves, the
 * window is told of the press where a page would do it, and the reported state shows where it
 * ended.
 */
import { beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { connectX11 } from '../../core/shell/thread/x11';
import { cleanUpOnce } from '../support/cleanUp';
import { currentDesktop } from '../support/desktop';
import { TestBrowser } from './support/TestBrowser';
import type { TestWindow } from './support/TestWindow';

let browser: TestBrowser;
let window: TestWindow;

beforeAll(async () => {
  const desktop = await connectX11({ displaysChanged: vi.fn(), shortcutPressed: vi.fn() });
  if (!desktop) throw new Error('No X server');
  cleanUpOnce(async () => desktop.close());
  browser = await TestBrowser.start(desktop.windows);
  window = await browser.open({ limits: { minWidth: 300, minHeight: 200 } });
  await window.show();
});

beforeEach(async () => {
  const bounds = { x: 200, y: 150, width: 500, height: 350 };
  window.native.unmaximize();
  window.native.setBounds(bounds);
  // The drag may begin only when these bounds are reported, or it would press beside the window.
  await window.becomes({ isMaximized: false, bounds });
});

/** Drags in steps, as a hand does. `pressed` runs once the button is down. */
async function drag(x: number, y: number, byX: number, byY: number, pressed = () => {}): Promise<void> {
  const { xdotool } = currentDesktop();
  await xdotool('mousemove', x, y, 'mousedown', 1, 'sleep', 0.1);
  pressed();
  // The shares make five stops. For x 400 and byX 100 they are 420, 440, 460, 480 and 500.
  const steps = [0.2, 0.4, 0.6, 0.8, 1].flatMap((share) => {
    const target = [Math.round(x + byX * share), Math.round(y + byY * share)];
    return ['mousemove', ...target, 'sleep', 0.05];
  });
  await xdotool(...steps, 'sleep', 0.1, 'mouseup', 1, 'sleep', 0.03); // the program looks every 8 ms
}

/** The page tells the press on its title bar. */
const holdTitleBar = () => window.native.followPointer();

it('follows the pointer until the button is up', async () => {
  await drag(400, 160, 100, 60, holdTitleBar);
  await window.becomes({ bounds: { x: 300, y: 210, width: 500, height: 350 } });
  // The button is up by now, so this movement must leave the window where it was dropped.
  await currentDesktop().xdotool('mousemove', 700, 700, 'sleep', 0.1);
  expect(window.state?.bounds).toMatchObject({ x: 300, y: 210 });
});

it('catches up with the pointer when a busy page tells the press late', async () => {
  const { xdotool } = currentDesktop();
  await xdotool('mousemove', 400, 160, 'mousedown', 1, 'sleep', 0.1, 'mousemove', 500, 220, 'sleep', 0.1);
  // The pointer is already at 500, 220. Given the place of the press, the window can still make up
  // the 100 by 60 that it missed: from 200, 150 to 300, 210.
  window.native.followPointer({ x: 400, y: 160 });
  await window.becomes({ bounds: { x: 300, y: 210, width: 500, height: 350 } });
  await xdotool('mouseup', 1);
});

it('leaves maximised under the pointer, but not for a mere click', async () => {
  window.native.maximize();
  await window.becomes({ isMaximized: true });
  // Three pixels across and two down still count as a click, so the window stays maximised.
  await drag(800, 10, 3, 2, holdTitleBar);
  expect(window.state).toMatchObject({ isMaximized: true });
  // The middle of the title bar stays in the hand.
  await drag(800, 10, 100, 200, holdTitleBar);
  // The drag ends at 900, 210. Half of the normal width of 500 lies left of the pointer, which
  // gives x 650, and the press was 10 below the top, which gives y 200.
  await window.becomes({ isMaximized: false, bounds: { x: 650, y: 200, width: 500, height: 350 } });
});

// Each row holds the press and the way from it, then the expected bounds. The window covers 200 to
// 700 across and 150 to 500 down, so 698 is two pixels inside its right edge. The last row would
// shrink it to 100 by 50, but the limits given when it was opened stop it at 300 by 200.
it.each([
  ['right edge', [698, 300, 80, 0], [200, 150, 580, 350]],
  ['bottom edge', [400, 498, 0, 50], [200, 150, 500, 400]],
  ['top left corner', [202, 152, -50, -30], [150, 120, 550, 380]],
  ['bottom right corner, down to the smallest size', [698, 498, -400, -300], [200, 150, 300, 200]],
] as const)('is resized at its %s', async (_place, [fromX, fromY, byX, byY], [x, y, width, height]) => {
  await drag(fromX, fromY, byX, byY);
  await window.becomes({ bounds: { x, y, width, height } });
  await window.hasPage({ width, height });
});

it('is not resized while it may not be', async () => {
  window.native.changeLook({ isResizable: false });
  await drag(698, 300, 80, 0);
  expect(await window.evaluate('clicks')).toBeGreaterThan(0);
  expect(window.state?.bounds.width).toBe(500);
  // The look bars the user's drag, not the program's own call. Position and height are left out
  // here and keep their values.
  window.native.setBounds({ width: 520 });
  await window.becomes({ bounds: { x: 200, y: 150, width: 520, height: 350 } });
  // The window is shared, so it gets its usual look back.
  window.native.changeLook({ isResizable: true });
});
