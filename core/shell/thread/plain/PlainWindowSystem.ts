import type { Point } from '../../../../common/types/system/window';
import type { Display } from '../../types/windows';
import { BrowserFrame } from '../browser/BrowserFrame';
import type { BrowserPage } from '../browser/BrowserPage';
import { tell } from '../browser/ProtocolSession';
import type { WindowAbilities, WindowSpec, WindowState } from '../protocol';
import type { WindowSystem } from '../windowSystem';
import { PlainWindow } from './PlainWindow';
import { watchSurroundings } from './watchSurroundings';

export interface PlainHooks {
  displaysChanged(displays: readonly Display[]): void;
  themeChanged(isDark: boolean): void;
}

/** Windows as the browser alone can manage them: with the system's frame, and minimised instead of hidden. */
export class PlainWindowSystem implements WindowSystem {
  readonly abilities: WindowAbilities = {
    frameless: false,
    hide: false,
    minimize: true,
    alwaysOnTop: false,
    alwaysBelow: false,
    skipTaskbar: false,
    allWorkspaces: false,
    opacity: false,
    outline: false,
    clickThrough: false,
    desktopLayer: false,
  };
  private displays: readonly Display[] = [];
  private isDark = false;
  private pointer: Point = { x: 0, y: 0 };
  /** That of another program is not known. */
  private focused?: PlainWindow;

  constructor(private readonly hooks: PlainHooks) {}

  /** Only pages can tell. There are none before the first window has opened. */
  getDisplays(): readonly Display[] {
    return this.displays;
  }

  /** Where a page saw it last. */
  async getPointer(): Promise<Point> {
    return this.pointer;
  }

  expectWindow(
    spec: WindowSpec,
    report: (state: WindowState) => void,
  ): (page: BrowserPage) => Promise<PlainWindow> {
    return async (page) => {
      const window = await this.manage(
        page,
        (frame, activate) => new PlainWindow(frame, activate, spec, report, () => this.focused),
      );
      window.hide();
      return window;
    };
  }

  /** The window that is made hears what its page knows of the desktop. */
  async manage<Window extends PlainWindow>(
    { session }: BrowserPage,
    make: (frame: BrowserFrame, activate: () => void) => Window,
  ): Promise<Window> {
    const window = make(await BrowserFrame.of(session), () => tell(session, 'Page.bringToFront'));
    await watchSurroundings(session, ({ hasFocus, isDark, pointer, displays }) => {
      window.focusChanged(hasFocus);
      if (hasFocus) this.focused = window;
      else if (this.focused === window) this.focused = undefined;
      if (isDark !== this.isDark) this.hooks.themeChanged(isDark);
      this.isDark = isDark;
      if (pointer) this.pointer = pointer;
      if (displays) this.learnDisplays(displays);
    });
    return window;
  }

  close(): void {}

  private learnDisplays(displays: readonly Display[]): void {
    if (JSON.stringify(displays) === JSON.stringify(this.displays)) return;
    this.displays = displays;
    this.hooks.displaysChanged(displays);
  }
}
