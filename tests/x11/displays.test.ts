/*
 * Checks what a connection to a live X server tells about the screen and the pointer, first as it
 * starts and then after xrandr has given the screen a smaller mode. The second test points DISPLAY
 * at a server that does not exist and expects undefined instead of an error.
 */
import { execFileSync } from 'node:child_process';
import { expect, it, vi } from 'vitest';
import { connectX11 } from '../../core/shell/thread/x11';
import { cleanUpOnce } from '../support/cleanUp';
import { currentDesktop } from '../support/desktop';

const display = (width: number, height: number) => {
  const bounds = { x: 0, y: 0, width, height };
  return { id: 'screen', bounds, workArea: bounds, scaleFactor: 1 };
};

it('tells the displays, their changes and the pointer', async () => {
  const displaysChanged = vi.fn();
  const desktop = await connectX11({ displaysChanged, shortcutPressed: vi.fn() });
  cleanUpOnce(async () => desktop?.close());
  expect(desktop?.windows.getDisplays()).toEqual([display(1600, 1000)]);

  await currentDesktop().xdotool('mousemove', 123, 456);
  expect(await desktop?.windows.getPointer()).toEqual({ x: 123, y: 456 });

  // A modeline: name, pixel clock in MHz, then four horizontal and four vertical timings. The
  // first of each four is the visible size, here 1200 by 700.
  const mode = ['smaller', 60, 1200, 1201, 1202, 1203, 700, 701, 702, 703].map(String);
  execFileSync('xrandr', ['--newmode', ...mode]);
  execFileSync('xrandr', ['--addmode', 'screen', 'smaller']);
  execFileSync('xrandr', ['--output', 'screen', '--mode', 'smaller']);
  await expect.poll(() => desktop?.windows.getDisplays()).toEqual([display(1200, 700)]);
  expect(displaysChanged).toHaveBeenLastCalledWith([display(1200, 700)]);
});

it('answers nothing where no X server does', async () => {
  const { DISPLAY } = process.env;
  // The environment belongs to the whole process, so the old value is put back after the attempt.
  process.env.DISPLAY = ':9999';
  expect(await connectX11({ displaysChanged: vi.fn(), shortcutPressed: vi.fn() })).toBeUndefined();
  process.env.DISPLAY = DISPLAY;
});
