import type { Bounds } from '../../../../common/types/system/window';
import type { BrowserFrame, FrameBounds } from '../browser/BrowserFrame';
import { letRun } from '../browser/ProtocolSession';
import type { WindowAbilities, WindowLook, WindowSpec, WindowState } from '../protocol';
import type { NativeWindow } from '../windowSystem';

/** Nothing tells that the user has moved a window. */
const LOOK_INTERVAL_MS = 1000;
/** So long the system may take to do what it was told. */
const PATIENCE_MS = 3000;
const IMPATIENT_INTERVAL_MS = 50;

/** A window that only the browser can move. Hiding it minimises it. */
export class PlainWindow implements NativeWindow {
  /** Set where the system can do more with other windows. */
  abilities?: WindowAbilities;
  private timer?: NodeJS.Timeout;
  private isHidden = false;
  private isMinimized = false;
  private isMaximized = false;
  private hasFocus = false;
  /** Outside of maximised. */
  private normalBounds?: Bounds;
  /** A minimised or maximised window takes no bounds: they wait. */
  private waitingBounds?: Partial<Bounds>;
  private expected?: { readonly state: FrameBounds['windowState']; readonly until: number };
  private reported = '';

  constructor(
    private readonly frame: BrowserFrame,
    private readonly activate: () => void,
    { size, position }: WindowSpec,
    private readonly report: (state: WindowState) => void,
    private readonly findFocused: () => NativeWindow | undefined = () => undefined,
  ) {
    // Once more when it shows: a window that has just opened may still be placed by the system.
    this.waitingBounds = { width: size.width, height: size.height, ...position };
    frame.setBounds(toFrameBounds(this.waitingBounds));
  }

  show(withFocus: boolean): void {
    const focused = withFocus ? this : this.findFocused();
    this.restore();
    // The browser has given it the focus in any case.
    focused?.focus();
  }

  hide(): void {
    this.isHidden = true;
    this.changeState('minimized');
  }

  focus(): void {
    this.activate();
  }

  minimize(): void {
    this.changeState('minimized');
  }

  restore(): void {
    this.isHidden = false;
    this.changeState(this.isMaximized ? 'maximized' : 'normal');
  }

  maximize(): void {
    this.isMaximized = true;
    if (!this.isHidden) this.changeState('maximized');
  }

  unmaximize(): void {
    this.isMaximized = false;
    if (!this.isHidden) this.changeState('normal');
  }

  setBounds(bounds: Partial<Bounds>): void {
    // Always whole: what is missing the browser would take from wherever the window is just now.
    this.waitingBounds = { ...this.normalBounds, ...this.waitingBounds, ...bounds };
    this.look();
  }

  // The browser has no say in these.
  setLimits(): void {}
  setTitle(): void {}
  changeLook(_look: Partial<WindowLook>): void {}
  followPointer(): void {}

  focusChanged(hasFocus: boolean): void {
    this.hasFocus = hasFocus;
    this.look();
  }

  forget(): void {
    clearTimeout(this.timer);
  }

  private changeState(state: FrameBounds['windowState']): void {
    // The browser maximises no minimised window: it must be back first, and `look` goes on from there.
    this.frame.setBounds({ windowState: state === 'maximized' && this.isMinimized ? 'normal' : state });
    if (state === 'minimized') this.isMinimized = true;
    this.expected = { state, until: Date.now() + PATIENCE_MS };
    this.look();
  }

  /** Adds what the browser doesn't know. */
  protected complete(state: WindowState): WindowState {
    return state;
  }

  /** Compares what is with what was wished and reported. */
  protected look(): void {
    letRun(
      'Looking at a window',
      this.frame.getBounds().then((bounds) => {
        const isSettled = this.isSettled(bounds);
        if (isSettled) this.learn(bounds);
        else if (this.expected?.state === 'maximized' && bounds.windowState === 'normal') {
          this.frame.setBounds({ windowState: 'maximized' });
        }
        clearTimeout(this.timer);
        this.timer = setTimeout(() => this.look(), isSettled ? LOOK_INTERVAL_MS : IMPATIENT_INTERVAL_MS);
      }),
    );
  }

  private isSettled({ windowState }: FrameBounds): boolean {
    const { expected } = this;
    if (expected && windowState !== expected.state && Date.now() < expected.until) return false;
    this.expected = undefined;
    return true;
  }

  private learn({ left, top, width, height, windowState }: FrameBounds): void {
    this.isMinimized = windowState === 'minimized';
    if (!this.isMinimized) {
      this.isHidden = false; // the user has brought it back
      this.isMaximized = windowState === 'maximized';
    }
    if (this.waitingBounds && windowState === 'normal') {
      this.frame.setBounds(toFrameBounds(this.waitingBounds));
      this.waitingBounds = undefined;
      this.look();
      return;
    }
    const bounds = { x: left, y: top, width, height };
    if (windowState === 'normal') this.normalBounds = bounds;
    const state = this.complete({
      bounds,
      isVisible: !this.isHidden,
      isFocused: this.hasFocus && !this.isMinimized,
      isMinimized: this.isMinimized && !this.isHidden,
      isMaximized: this.isMaximized,
      isAlwaysOnTop: false,
    });
    const text = JSON.stringify(state);
    if (text === this.reported) return;
    this.reported = text;
    this.report(state);
  }
}

function toFrameBounds({ x, y, width, height }: Partial<Bounds>): Partial<FrameBounds> {
  return { left: x, top: y, width, height };
}
