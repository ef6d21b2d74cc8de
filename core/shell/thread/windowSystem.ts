import type { Bounds, Point } from '../../../common/types/system/window';
import type { Display } from '../types/windows';
import type { BrowserPage } from './browser/BrowserPage';
import type { SizeLimits, WindowAbilities, WindowLook, WindowSpec, WindowState } from './protocol';

export interface Colour {
  readonly red: number;
  readonly green: number;
  readonly blue: number;
}

/** One window of the browser, in the hands of the system that manages it. */
export interface NativeWindow {
  /** The system's own number of the window, where it has one. */
  readonly handle?: number;
  /** Where they are not those of its system. */
  readonly abilities?: WindowAbilities;
  show(withFocus: boolean): void;
  hide(): void;
  focus(): void;
  minimize(): void;
  restore(): void;
  maximize(): void;
  unmaximize(): void;
  setBounds(bounds: Partial<Bounds>): void;
  setLimits(limits: SizeLimits): void;
  setTitle(title: string): void;
  changeLook(look: Partial<WindowLook>): void;
  /**
   * The pointer holds the page's title bar: the window follows until the button is up. A busy page tells it late, so
   * it also tells where the press was.
   */
  followPointer(press?: Point): void;
  /** Keeps the dialog of another process in front, where the system knows windows by number. */
  keepDialog?(processId: number): void;
  /** Whether the page hears the program's keys itself while its window has the focus. */
  hearsKeys?(areHeard: boolean): void;
  /** What the window shows where the browser has drawn nothing yet. */
  setGround?(colour: Colour): void;
  /** Called before the browser closes the window for good. */
  prepareToClose?(): Promise<void>;
  /** The window has gone; whatever was kept for it goes too. */
  forget(): void;
}

export interface WindowSystem {
  readonly abilities: WindowAbilities;
  /** Where the browser must take over the scale of the system, because its own guess can differ. */
  readonly browserScale?: number;
  getDisplays(): readonly Display[];
  getPointer(): Promise<Point>;
  /**
   * Called before the browser opens the window, so that it can be caught before its first picture. The function it
   * answers takes the page once the browser knows it and gives the window: hidden, with frame, bounds and look set.
   */
  expectWindow(
    spec: WindowSpec,
    report: (state: WindowState) => void,
  ): (page: BrowserPage) => Promise<NativeWindow>;
  close(): void;
}
