/*
 * Drives a `HeadlessWindow` through its public methods and judges it by what it hands to its
 * surroundings. `open` collects the reported states and the bounds given to the page in two
 * arrays, which the tests read after each step. Calls take effect synchronously, so nothing is
 * awaited.
 */
import { describe, expect, it } from 'vitest';
import type { Bounds } from '../../../../common/types/system/window';
import { makeSpec } from '../../../../tests/support/windowSpec';
import type { WindowState } from '../protocol';
import { HeadlessWindow } from './HeadlessWindow';

const screen = { x: 0, y: 0, width: 1920, height: 1080 };
const spec = makeSpec(1, { position: undefined, limits: { minWidth: 400, minHeight: 300 } });

function open() {
  const reports: WindowState[] = [];
  const pages: Bounds[] = [];
  const window = new HeadlessWindow(spec, {
    screen,
    report: (state) => reports.push(state),
    layOut: (bounds) => pages.push(bounds),
    focusTaken: () => {},
  });
  // A function, since the newest report changes with each step.
  return { window, reports, pages, last: () => reports.at(-1) };
}

describe('HeadlessWindow', () => {
  it('stands hidden in the middle of the screen', () => {
    const { last, pages } = open();
    // Centred: (1920 - 800) / 2 = 560 and (1080 - 600) / 2 = 240.
    const bounds = { x: 560, y: 240, width: 800, height: 600 };
    expect(last()).toMatchObject({ bounds, isVisible: false, isFocused: false });
    expect(pages).toEqual([bounds]);
  });

  it('comes back from maximised to the bounds that were set meanwhile, within its limits', () => {
    const { window, last, pages } = open();
    window.maximize();
    expect(last()).toMatchObject({ bounds: screen, isMaximized: true });
    // The width of 100 is below the minimum and becomes 400; y and height keep their earlier
    // values. Nothing reaches the page until the window leaves the maximised state.
    window.setBounds({ x: 10, width: 100 });
    expect(pages.at(-1)).toEqual(screen);
    window.unmaximize();
    expect(last()).toMatchObject({ bounds: { x: 10, y: 240, width: 400, height: 600 }, isMaximized: false });
  });

  it('takes the focus only when it is visible, and reports each change once', () => {
    const { window, reports, last } = open();
    window.focus();
    window.hide();
    // The one report comes from the constructor: a hidden window ignores `focus`, and hiding it
    // again changes nothing.
    expect(reports).toHaveLength(1);
    window.show(true);
    expect(last()).toMatchObject({ isVisible: true, isFocused: true });
    window.minimize();
    // Minimising takes the focus but leaves `isVisible` set, which is why `focus` can bring the
    // window back afterwards.
    expect(last()).toMatchObject({ isVisible: true, isFocused: false, isMinimized: true });
    window.focus();
    expect(last()).toMatchObject({ isFocused: true, isMinimized: false });
    window.hide();
    expect(last()).toMatchObject({ isVisible: false, isFocused: false });
  });
});
