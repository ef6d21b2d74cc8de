import { setTimeout as sleep } from 'node:timers/promises';
import type { Errands } from '../../../../../common/Errands';
import type { Bounds } from '../../../../../common/types/system/window';
import type { WindowLook } from '../../protocol';
import type { Handle, WindowCalls } from './windowCalls';

type Wishes = Pick<
  WindowLook,
  'isAlwaysOnTop' | 'isOffTaskbar' | 'opacity' | 'letsClicksThrough' | 'staysOnDesktop'
> & { readonly isVisible: boolean };

const SHOW = { hidden: 0, restoredWithoutFocus: 4, asItWas: 8 };
const EXTENDED_STYLE = -20;
const STYLE = { onTop: 0x8, letsClicksThrough: 0x20, offTaskbar: 0x80, layered: 0x80000 };
const OWNER = -8;
const PLACE = { onTop: -1, amongOthers: -2 };
/** Size, position and focus stay. */
const ORDER_ONLY = 0x1 | 0x2 | 0x10;
const BY_ALPHA = 2;
const OPAQUE = 255;

/** What a window can be refused, as the log calls it. */
const HIDDEN = 'hidden';

const LOOK_INTERVAL_MS = 15;
const TRY_MS = 500;
const MOST_TRIES = 10;

/** A window of another program, and how the system is to hold it. */
export class SystemWindow {
  private settling?: Promise<void>;
  private alpha?: number;
  private isToRaise = false;
  private readonly refused = new Set<string>();

  constructor(
    private readonly calls: WindowCalls,
    private readonly errands: Errands,
    readonly handle: Handle,
    private wishes: Wishes,
  ) {}

  /** Settles when the system has done all that is wished by then. */
  change(wishes: Partial<Wishes>): Promise<void> {
    this.wishes = { ...this.wishes, ...wishes };
    // A window that was hidden may have lost its place on top.
    if (wishes.isVisible || wishes.isAlwaysOnTop !== undefined) this.isToRaise = true;
    this.settling ??= this.errands.run(() => this.settle());
    return this.settling;
  }

  get settled(): Promise<void> {
    return this.settling ?? Promise.resolve();
  }

  get isToBeVisible(): boolean {
    return this.wishes.isVisible;
  }

  get isOffTaskbar(): boolean {
    return this.wishes.isOffTaskbar;
  }

  get staysOnDesktop(): boolean {
    return this.wishes.staysOnDesktop;
  }

  // What the system says counts once it has done what was wished.

  get isVisible(): boolean {
    return this.settling ? this.wishes.isVisible : this.isShown;
  }

  get isAlwaysOnTop(): boolean {
    return this.settling || !this.isShown ? this.wishes.isAlwaysOnTop : this.hasStyle(STYLE.onTop);
  }

  get isMinimized(): boolean {
    return Boolean(this.calls.isMinimized(this.handle));
  }

  get area(): Bounds {
    return this.calls.getArea(this.handle);
  }

  /** The browser shows a hidden window when something that it was told before reaches it late. */
  stayHidden(): void {
    const hasAppeared = !this.settling && !this.wishes.isVisible && this.isShown;
    if (hasAppeared && !this.refused.has(HIDDEN)) void this.change({});
  }

  bringBackMinimized(): void {
    this.calls.show(this.handle, SHOW.restoredWithoutFocus);
  }

  private get isShown(): boolean {
    return Boolean(this.calls.isVisible(this.handle));
  }

  private async settle(): Promise<void> {
    try {
      for (let wishes: Wishes | undefined; wishes !== this.wishes; ) {
        wishes = this.wishes;
        await this.fulfil(wishes);
      }
    } catch (error) {
      console.warn('[Windows] A window could not be changed:', error);
    } finally {
      this.settling = undefined;
    }
  }

  private async fulfil(wishes: Wishes): Promise<void> {
    if (!wishes.isVisible) await this.setVisible(false);
    // While it shows, its button on the task bar would stay behind.
    if (!this.isShown) await this.setStyle('off the task bar', STYLE.offTaskbar, wishes.isOffTaskbar);
    await this.setSeeThrough(wishes);
    // A window on top must not belong to the desktop, and the desktop would not let it come down.
    if (!wishes.isAlwaysOnTop) await this.setOnTop(false);
    await this.setOnDesktop(wishes.staysOnDesktop && !wishes.isAlwaysOnTop);
    if (wishes.isVisible) await this.setVisible(true);
    if (wishes.isAlwaysOnTop && this.isToRaise && this.isShown) await this.setOnTop(true);
  }

  private async setVisible(isVisible: boolean): Promise<void> {
    const isDone = () => this.isShown === isVisible || !this.calls.exists(this.handle);
    // Again and again: what the browser was told just before can reach it later, and undo this.
    for (let tries = 0; !isDone() && tries < MOST_TRIES; tries++) {
      const answer = this.calls.show(this.handle, isVisible ? SHOW.asItWas : SHOW.hidden);
      const end = Date.now() + TRY_MS;
      while (!isDone() && Date.now() < end) await sleep(LOOK_INTERVAL_MS);
      // Refused, or only hidden before: the system's documentation has said both.
      if (!answer) break;
    }
    this.check(isVisible ? 'shown' : HIDDEN, this.isShown === isVisible);
  }

  private async setSeeThrough({ opacity, letsClicksThrough }: Wishes): Promise<void> {
    const alpha = Math.round(opacity * OPAQUE);
    if (this.alpha === undefined && alpha === OPAQUE && !letsClicksThrough) return;
    if (!(await this.setStyle('see-through', STYLE.layered, true))) return;
    // Such a window without an alpha doesn't show at all.
    if (alpha !== this.alpha) {
      const isDone = await this.calls.setAlpha(this.handle, 0, alpha, BY_ALPHA);
      this.check('see-through', Boolean(isDone));
      this.alpha = alpha;
    }
    await this.setStyle('open to clicks', STYLE.letsClicksThrough, letsClicksThrough);
  }

  /** The desktop as its owner keeps a window where it is when the user shows the desktop. */
  private async setOnDesktop(isOnDesktop: boolean): Promise<void> {
    // Asked each time: a desktop that starts anew owns nothing.
    const isDone = () => (this.calls.getOwner(this.handle) !== 0) === isOnDesktop;
    if (isDone()) return;
    const owner = isOnDesktop ? this.calls.findByClass('Progman') : 0;
    if (owner || !isOnDesktop) await this.calls.setOwner(this.handle, OWNER, owner);
    this.check('on the desktop', isDone());
  }

  private async setOnTop(isOnTop: boolean): Promise<void> {
    if (!isOnTop && !this.hasStyle(STYLE.onTop)) return;
    this.isToRaise = false;
    const place = isOnTop ? PLACE.onTop : PLACE.amongOthers;
    await this.calls.setPosition(this.handle, place, 0, 0, 0, 0, ORDER_ONLY);
    this.check('on top', this.hasStyle(STYLE.onTop) === isOnTop);
  }

  private hasStyle(bit: number): boolean {
    return (this.calls.getLong(this.handle, EXTENDED_STYLE) & bit) !== 0;
  }

  private async setStyle(what: string, bit: number, isOn: boolean): Promise<boolean> {
    if (this.hasStyle(bit) !== isOn) {
      // The other bits belong to the browser.
      await this.calls.setLong(
        this.handle,
        EXTENDED_STYLE,
        this.calls.getLong(this.handle, EXTENDED_STYLE) ^ bit,
      );
    }
    return this.check(what, this.hasStyle(bit) === isOn);
  }

  /** Tells once for each thing what the system refuses. Nothing is expected of a window that has gone. */
  private check(what: string, isDone: boolean): boolean {
    if (!isDone && !this.refused.has(what) && this.calls.exists(this.handle)) {
      this.refused.add(what);
      console.warn(`[Windows] A window could not be changed: ${what}`);
    }
    return isDone;
  }
}
