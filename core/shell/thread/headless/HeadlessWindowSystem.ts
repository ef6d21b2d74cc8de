/*
 * Gives the desktop thread a window system that needs no display: one fixed screen, a pointer that
 * stays at the origin, and windows whose layout is passed to the browser as a frame position and a
 * page size. `expectWindow` only prepares; the window is made when the returned function gets its
 * page. All windows made here share one record of which of them has the focus.
 */
import type { Bounds, Point } from '../../../../common/types/system/window';
import type { Display } from '../../types/windows';
import { ALL_ABILITIES } from '../abilities';
import { BrowserFrame } from '../browser/BrowserFrame';
import type { BrowserPage } from '../browser/BrowserPage';
import type { WindowSpec, WindowState } from '../protocol';
import type { NativeWindow, WindowSystem } from '../windowSystem';
import { HeadlessWindow } from './HeadlessWindow';

const screen: Bounds = { x: 0, y: 0, width: 1920, height: 1080 };

/** No window is ever on a screen, but each behaves as if it were, so that everything above works as usual. */
export class HeadlessWindowSystem implements WindowSystem {
  readonly abilities = ALL_ABILITIES;
  private focused?: HeadlessWindow;

  getDisplays(): readonly Display[] {
    return [{ id: 'headless', bounds: screen, workArea: screen, scaleFactor: 1 }];
  }

  async getPointer(): Promise<Point> {
    return { x: 0, y: 0 };
  }

  expectWindow(
    spec: WindowSpec,
    report: (state: WindowState) => void,
  ): (page: BrowserPage) => Promise<NativeWindow> {
    return async ({ session }) => {
      const frame = await BrowserFrame.of(session);
      return new HeadlessWindow(spec, {
        screen,
        report,
        layOut: ({ x, y, width, height }) => {
          frame.setBounds({ left: x, top: y });
          frame.setPageSize({ width, height });
        },
        focusTaken: (window) => {
          // A window that takes the focus again must not be told to lose it, so only a different
          // holder is.
          if (this.focused !== window) this.focused?.loseFocus();
          this.focused = window;
        },
      });
    };
  }

  close(): void {}
}
