/*
 * Models a window purely as data: methods describe a change, `change` merges it into the state,
 * and the surroundings hear of it through `layOut` and `report`. The bounds outside the maximised
 * state are kept separately, so that they survive maximising and can be altered meanwhile. Focus
 * is shared between windows, so a window that takes it first tells its surroundings.
 */
import type { Bounds } from '../../../../common/types/system/window';
import type { SizeLimits, WindowLook, WindowSpec, WindowState } from '../protocol';
import type { NativeWindow } from '../windowSystem';

/** What a window needs of the place where it would be. */
interface Surroundings {
  readonly screen: Bounds;
  report(state: WindowState): void;
  /** Gives the page the size that it would have. */
  layOut(bounds: Bounds): void;
  /** The others lose the focus. */
  focusTaken(by: HeadlessWindow): void;
}

/** Keeps the state that a window on a screen would have. */
export class HeadlessWindow implements NativeWindow {
  /**
   * Replaced as a whole, never altered in place, so reports already handed out stay as they were.
   */
  private state: WindowState;
  private normalBounds: Bounds;
  private limits: SizeLimits;

  constructor(
    { size, position, limits, look }: WindowSpec,
    private readonly around: Surroundings,
  ) {
    this.limits = limits;
    // Needs `limits` to be set already. The window is centred by the size asked for, before the
    // limits apply.
    this.normalBounds = this.limit({ ...(position ?? center(size, around.screen)), ...pickSize(size) });
    this.state = {
      bounds: this.normalBounds,
      isVisible: false,
      isFocused: false,
      isMinimized: false,
      isMaximized: false,
      isAlwaysOnTop: look.isAlwaysOnTop,
    };
    around.layOut(this.normalBounds);
    around.report(this.state);
  }

  show(withFocus: boolean): void {
    // Must come before `focus`, which does nothing while the window is hidden. Showing with focus
    // can thus report twice.
    this.change({ isVisible: true, isMinimized: false });
    if (withFocus) this.focus();
  }

  hide(): void {
    this.change({ isVisible: false, isFocused: false });
  }

  focus(): void {
    if (!this.state.isVisible) return;
    this.around.focusTaken(this);
    this.change({ isMinimized: false, isFocused: true });
  }

  loseFocus(): void {
    this.change({ isFocused: false });
  }

  minimize(): void {
    this.change({ isMinimized: true, isFocused: false });
  }

  restore(): void {
    this.change({ isMinimized: false });
  }

  maximize(): void {
    this.change({ isMaximized: true, bounds: this.around.screen });
  }

  unmaximize(): void {
    this.change({ isMaximized: false, bounds: this.normalBounds });
  }

  setBounds(bounds: Partial<Bounds>): void {
    this.normalBounds = this.limit({ ...this.normalBounds, ...bounds });
    // While maximised, the new bounds wait in `normalBounds` for `unmaximize`.
    if (!this.state.isMaximized) this.change({ bounds: this.normalBounds });
  }

  setLimits(limits: SizeLimits): void {
    this.limits = limits;
    // Fits the present bounds to the new limits. A size cut down here doesn't grow back when the
    // limits are loosened later.
    this.setBounds({});
  }

  setTitle(): void {}

  changeLook({ isAlwaysOnTop }: Partial<WindowLook>): void {
    if (isAlwaysOnTop !== undefined) this.change({ isAlwaysOnTop });
  }

  followPointer(): void {}

  forget(): void {}

  private change(change: Partial<WindowState>): void {
    const before = this.state;
    this.state = { ...before, ...change };
    // Compares by content, as `limit` makes a new object even for equal bounds.
    if (JSON.stringify(before) === JSON.stringify(this.state)) return;
    // Compares by identity: changes without bounds carry the same object over, so the page isn't
    // laid out for them.
    if (before.bounds !== this.state.bounds) this.around.layOut(this.state.bounds);
    this.around.report(this.state);
  }

  private limit({ x, y, width, height }: Bounds): Bounds {
    // A missing maximum defaults to the size itself and so caps nothing. The minimum is applied
    // last and wins over a smaller maximum: with a minimum of 400 and a maximum of 300, the width
    // is 400.
    const { minWidth = 1, minHeight = 1, maxWidth = width, maxHeight = height } = this.limits;
    return {
      x,
      y,
      width: Math.max(minWidth, Math.min(maxWidth, width)),
      height: Math.max(minHeight, Math.min(maxHeight, height)),
    };
  }
}

function pickSize({ width, height }: WindowSpec['size']): WindowSpec['size'] {
  return { width, height };
}

/**
 * The screen's own origin counts too. A window larger than the screen sticks out evenly: 2000 wide
 * on 1920 starts 40 to the left of it.
 */
function center({ width, height }: WindowSpec['size'], screen: Bounds): { x: number; y: number } {
  return {
    x: Math.round(screen.x + (screen.width - width) / 2),
    y: Math.round(screen.y + (screen.height - height) / 2),
  };
}
