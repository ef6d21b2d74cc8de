/*
 * Checks global shortcuts with real key presses, as seen by up to two independent connections that
 * compete for the same keys. Each connection has its own mock that records the accelerators it was
 * told. The later tests add a browser page, to see who gets a key while the page has the focus,
 * and another keyboard layout, to see that shortcuts follow their letters.
 */
import { execFileSync } from 'node:child_process';
import { expect, it, vi } from 'vitest';
import { connectX11 } from '../../core/shell/thread/x11';
import { cleanUpOnce } from '../support/cleanUp';
import { currentDesktop } from '../support/desktop';
import { patience } from './support/patience';
import { TestBrowser } from './support/TestBrowser';

async function startProgram() {
  const pressed = vi.fn<(accelerator: string) => void>();
  const desktop = await connectX11({ displaysChanged: vi.fn(), shortcutPressed: pressed });
  if (!desktop) throw new Error('No X server');
  cleanUpOnce(async () => desktop.close());
  /** Presses until it is heard: a changed keyboard takes a moment. */
  const hears = (keys: string, accelerator: string) =>
    vi.waitFor(async () => {
      // Cleared before each try, because exactly one call is expected and a press from an earlier
      // try may have been heard late.
      pressed.mockClear();
      await currentDesktop().xdotool('key', keys);
      // Gives up after a second, far sooner than the outer wait, so that the key is pressed again.
      await expect.poll(() => pressed.mock.calls, { timeout: 1000 }).toEqual([[accelerator]]);
    }, patience);
  return { ...desktop.shortcuts, windows: desktop.windows, pressed, hears };
}

it('hears a shortcut until it is given back, and tells which are taken', async () => {
  const [program, other] = [await startProgram(), await startProgram()];
  expect(await program.registerShortcut('CmdOrCtrl+Shift+N')).toBe(true);
  expect(await program.registerShortcut('F8')).toBe(true);
  // Another spelling of the same keys. They are refused to the other connection, and on the next
  // line also to the one that holds them.
  expect(await other.registerShortcut('ctrl+shift+n')).toBe(false);
  expect(await program.registerShortcut('Control+Shift+N')).toBe(false);
  expect(await program.registerShortcut('Alt+F4')).toBe(false); // closes windows
  expect(await program.registerShortcut('Ctrl+Nothing')).toBe(false);

  await program.hears('ctrl+shift+n', 'CmdOrCtrl+Shift+N');
  // X counts Num Lock as a modifier, and a grab for the bare key does not match while it is on. F8
  // has to be heard all the same.
  await currentDesktop().xdotool('key', 'Num_Lock');
  await program.hears('F8', 'F8');
  await currentDesktop().xdotool('key', 'Num_Lock');

  await program.unregisterShortcut('F8');
  expect(await other.registerShortcut('F8')).toBe(true);
  await other.hears('F8', 'F8');
  // The one call is the F8 that this connection heard before giving it back. The press meant for
  // the other one added nothing.
  expect(program.pressed).toHaveBeenCalledTimes(1);
});

it('takes a held key for one press', async () => {
  const program = await startProgram();
  await program.registerShortcut('F9');
  // Held for a second, the key repeats by itself, and the repeats must not be told.
  await currentDesktop().xdotool('keydown', 'F9', 'sleep', 1, 'keyup', 'F9');
  await program.registerShortcut('F10');
  // F10 marks the end: a repeat of F9 that was told would stand before it in the list.
  await currentDesktop().xdotool('key', 'F10');
  await expect.poll(() => program.pressed.mock.calls).toEqual([['F9'], ['F10']]);
});

it('lets everybody type on at once, for it could be stopped and then hold the keyboard for good', async () => {
  const program = await startProgram();
  for (const key of ['F6', 'F7']) await program.registerShortcut(key);
  await currentDesktop().xdotool('key', 'F6', 'F7', 'sleep', 0.5);
  // Nothing is polled here. Both keys must have been told by the time xdotool returns, so the
  // first may not hold up the second.
  expect(program.pressed.mock.calls).toEqual([['F6'], ['F7']]);
});

it('leaves a key to the page that has the focus, and to nobody else', async () => {
  const [program, other] = [await startProgram(), await startProgram()];
  // With true the key is left to the program's own page while that has the focus, and the answer
  // is 'outside' instead of true.
  expect(await program.registerShortcut('F4', true)).toBe('outside');
  expect(await program.registerShortcut('F5')).toBe(true);
  await program.hears('F4', 'F4');

  const window = await (await TestBrowser.start(program.windows)).open();
  await window.evaluate(`window.keys = []; addEventListener('keydown', ({ key }) => keys.push(key))`);
  await window.show();
  await program.hears('F4', 'F4'); // the page has not said that it hears them
  window.native.hearsKeys?.(true);
  const pageHearsIt = () =>
    vi.waitFor(async () => {
      program.pressed.mockClear();
      await window.evaluate('keys.length = 0');
      await currentDesktop().xdotool('key', 'F4', 'F5', 'F4');
      await expect.poll(() => window.evaluate('keys.join()'), { timeout: 1000 }).toBe('F4,F4');
      // F5 was registered without that exception, so the program still hears it between two F4
      // that reach the page.
      expect(program.pressed.mock.calls).toEqual([['F5']]);
    }, patience);
  await pageHearsIt();

  // A key that is held while the focus goes is pressed once.
  program.pressed.mockClear();
  await currentDesktop().xdotool('keydown', 'F4');
  window.native.hide();
  await currentDesktop().xdotool('sleep', 1, 'keyup', 'F4');
  // The press went to the page. Once the window is hidden the key is the program's again, but its
  // repeats are no new press.
  expect(program.pressed).not.toHaveBeenCalled();
  await program.hears('F4', 'F4');

  await window.show();
  // While the page has the focus the program lets go of F4, so another connection can take it.
  // That happens a moment after the focus came, hence the repeated tries.
  await vi.waitFor(async () => expect(await other.registerShortcut('F4')).toBe(true), patience);
  window.native.hide();
  await other.hears('F4', 'F4');
  // Only now can the first program get F4 back, which the last line checks once the page has been
  // left again.
  await other.unregisterShortcut('F4');
  await window.show();
  await pageHearsIt();
  window.native.hide();
  await program.hears('F4', 'F4');
});

it('finds its keys again when the user changes the keyboard', async () => {
  const program = await startProgram();
  for (const accelerator of ['Ctrl+A', 'Ctrl+Q']) await program.registerShortcut(accelerator);
  // Here A and Q change places.
  execFileSync('setxkbmap', ['fr']);
  // xdotool finds a key by its letter, so it now presses another physical key than before. The
  // shortcut must have moved there too.
  await program.hears('ctrl+a', 'Ctrl+A');
  await program.hears('ctrl+q', 'Ctrl+Q');
});
