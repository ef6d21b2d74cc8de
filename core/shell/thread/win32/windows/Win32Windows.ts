import { Errands } from '../../../../../common/Errands';
import type { Point } from '../../../../../common/types/system/window';
import type { Display } from '../../../types/windows';
import type { BrowserPage } from '../../browser/BrowserPage';
import type { PlainWindowSystem } from '../../plain/PlainWindowSystem';
import type { WindowAbilities, WindowSpec, WindowState } from '../../protocol';
import type { NativeWindow, WindowSystem } from '../../windowSystem';
import { Foreground } from './Foreground';
import { findWindow } from './findWindow';
import { SystemWindow } from './SystemWindow';
import { toPoint } from './toPoint';
import { Win32Window } from './Win32Window';
import type { Handle, WindowCalls } from './windowCalls';

/** The browser's windows under Windows. One that the system cannot find stays in the hands of the browser alone. */
export class Win32Windows implements WindowSystem {
  readonly abilities: WindowAbilities;
  /**
   * For what may wait for another process: all of the program's threads for such calls are few, and a browser that hangs must
   * not hold more than one of them.
   */
  private readonly errands = new Errands();
  private readonly foreground: Foreground;
  private readonly windows = new Map<Handle, Win32Window>();
  private browserId = 0;

  constructor(
    private readonly calls: WindowCalls,
    private readonly plain: PlainWindowSystem,
  ) {
    this.foreground = new Foreground(calls);
    this.abilities = {
      ...plain.abilities,
      hide: true,
      alwaysOnTop: true,
      skipTaskbar: true,
      opacity: true,
      clickThrough: true,
      desktopLayer: true,
    };
  }

  setBrowser(processId: number): void {
    this.browserId = processId;
  }

  getDisplays(): readonly Display[] {
    return this.plain.getDisplays();
  }

  async getPointer(): Promise<Point> {
    const places = [...this.windows.values()].flatMap((window) => window.place ?? []);
    return toPoint(this.calls.getPointer(), places) ?? this.plain.getPointer();
  }

  expectWindow(
    spec: WindowSpec,
    report: (state: WindowState) => void,
  ): (page: BrowserPage) => Promise<NativeWindow> {
    this.foreground.remember((window) => this.isOpening(window));
    return async (page) => {
      const handle = await findWindow(this.calls, this.browserId, page.session, spec.token);
      if (handle) return this.take(handle, page, spec, report);
      console.warn(`[Windows] The window "${spec.title}" was not found; the browser alone manages it`);
      const window = await this.plain.expectWindow(spec, report)(page);
      window.abilities = this.plain.abilities;
      return window;
    };
  }

  close(): void {}

  private async take(
    handle: Handle,
    page: BrowserPage,
    spec: WindowSpec,
    report: (state: WindowState) => void,
  ): Promise<NativeWindow> {
    // It stands before the user already, and without the focus the browser might not get it to the front again.
    const isVisible = spec.showsWhenPainted === true && !spec.look.isOffTaskbar;
    const system = new SystemWindow(this.calls, this.errands, handle, { ...spec.look, isVisible });
    const hadFocus = this.calls.getForeground() === handle;
    await system.change({});
    if (hadFocus && !isVisible) this.foreground.giveBack();
    const gone = () => this.windows.delete(handle);
    const window = await this.plain.manage(page, (frame, bringToFront) => {
      const activate = () => {
        // Only who has just heard from the user may come to the front, and that may have been this process.
        this.calls.allowForeground(this.browserId);
        bringToFront();
      };
      return new Win32Window(system, gone, frame, activate, spec, report);
    });
    this.windows.set(handle, window);
    if (isVisible) window.changeLook({});
    else window.hide();
    return window;
  }

  private isOpening(window: Handle): boolean {
    return !this.windows.has(window) && this.calls.getProcess(window) === this.browserId;
  }
}
