import type { PointerOrKeyEvent } from 'x11';
import { Errands } from '../../../../../common/Errands';
import { parseAccelerator } from '../../accelerator';
import type { Connection } from '../Connection';
import { gather } from '../gather';
import type { HearingPages } from './HearingPages';
import { findKey, type Keyboard, type KeyGrab } from './keyboard';

/** Caps Lock and Num Lock: each makes it another combination for the X server. */
const LOCKS = [0, 2, 16, 18];
const MODIFIERS_WITHOUT_LOCKS = 0xff & ~18;
/**
 * The keys behind a shortcut are not held back until the program has heard of it: the X server would repeat the shortcut's letter
 * without end, and a stopped program would keep the keyboard from everybody.
 */
const ASYNCHRONOUS = 1;
/** A change of the keyboard arrives in several pieces. */
const KEYBOARD_PAUSE_MS = 50;
const KEY_PAUSE_MS = 50;

/**
 * Key combinations that are heard whatever program has the focus. Some are left to the program's own pages while one of
 * these has it: only there are they in order with what is typed next.
 */
export class Shortcuts {
  /** By accelerator. Nothing for one that a change of the keyboard has made impossible, until the next change. */
  private readonly grabs = new Map<string, KeyGrab | undefined>();
  /** Accelerators. */
  private readonly leftToPages = new Set<string>();
  private doPagesHear = false;
  /** A change of the keyboard must not come between a question and its answer. */
  private readonly errands = new Errands();
  private lastRelease: PointerOrKeyEvent | undefined;

  constructor(
    private readonly connection: Connection,
    private readonly pages: HearingPages,
    private readonly pressed: (accelerator: string) => void,
  ) {
    const followSoon = gather(KEYBOARD_PAUSE_MS, async () => {
      await this.errands.run(() => this.followKeyboard()).catch(() => {}); // the X server has gone
    });
    pages.onChange(() => this.followFocusInTurn());
    connection.X.on('event', (event) => {
      if (event.name === 'MappingNotify') followSoon();
      if (event.name === 'KeyRelease') this.lastRelease = event;
      if (event.name === 'KeyPress') this.hear(event);
    });
  }

  /** False when it is taken or unknown. */
  register(accelerator: string, isLeftToPages = false): Promise<boolean> {
    return this.errands.run(async () => {
      if (this.grabs.get(accelerator)) return true;
      const grab = locate(accelerator, await this.readKeyboard());
      const isDone = grab !== undefined && (await this.take(grab));
      if (!isDone) return false;
      this.grabs.set(accelerator, grab);
      if (isLeftToPages) this.leftToPages.add(accelerator);
      this.leaveToPages(accelerator);
      return true;
    });
  }

  unregister(accelerator: string): Promise<void> {
    return this.errands.run(async () => {
      const grab = this.grabs.get(accelerator);
      if (grab) this.release(grab);
      this.grabs.delete(accelerator);
      this.leftToPages.delete(accelerator);
    });
  }

  private async readKeyboard(): Promise<Keyboard> {
    const { X, server } = this.connection;
    const { min_keycode: firstKey, max_keycode: lastKey } = server;
    const symbols = await this.connection.ask<readonly (readonly number[])[]>((reply) =>
      X.GetKeyboardMapping(firstKey, lastKey - firstKey + 1, reply),
    );
    return { firstKey, symbols };
  }

  /** False when the combination is taken, by another program or by another accelerator of this one. */
  private async take(grab: KeyGrab): Promise<boolean> {
    return this.find(grab) === undefined && (await this.grab(grab));
  }

  private async grab(grab: KeyGrab): Promise<boolean> {
    const { X, root } = this.connection;
    const answers = await Promise.allSettled(
      LOCKS.map((lock) =>
        this.connection.ask<void>((reply) =>
          X.GrabKey(root, false, grab.modifiers | lock, grab.key, ASYNCHRONOUS, ASYNCHRONOUS, reply),
        ),
      ),
    );
    const isDone = answers.every(({ status }) => status === 'fulfilled');
    if (!isDone) this.release(grab);
    return isDone;
  }

  private release({ key, modifiers }: KeyGrab): void {
    const { X, root } = this.connection;
    for (const lock of LOCKS) X.UngrabKey(root, key, modifiers | lock);
  }

  /** The user types with another layout now: the same symbols may lie on other keys. */
  private async followKeyboard(): Promise<void> {
    const keyboard = await this.readKeyboard();
    const moved = new Map<string, KeyGrab | undefined>();
    for (const [accelerator, old] of this.grabs) {
      const grab = locate(accelerator, keyboard);
      if (old && grab && isSame(old, grab)) continue;
      moved.set(accelerator, grab);
      if (old) this.release(old);
      this.grabs.set(accelerator, undefined);
    }
    // All old places are free by now, for two shortcuts may have changed places.
    for (const [accelerator, grab] of moved) {
      if (!grab || !(await this.take(grab))) continue;
      this.grabs.set(accelerator, grab);
      this.leaveToPages(accelerator);
    }
  }

  private leaveToPages(accelerator: string): void {
    const grab = this.grabs.get(accelerator);
    if (grab && this.doPagesHear && this.leftToPages.has(accelerator)) this.release(grab);
  }

  private followFocusInTurn(): void {
    this.errands.run(() => this.followFocus()).catch(() => {}); // the X server has gone
  }

  private async followFocus(): Promise<void> {
    const doPagesHear = await this.pages.haveFocus();
    if (doPagesHear === this.doPagesHear) return;
    if (await this.isAnyDown()) {
      // Whoever has heard a key goes on hearing it until it is up: its repetition would be another press elsewhere.
      setTimeout(() => this.followFocusInTurn(), KEY_PAUSE_MS);
      return;
    }
    this.doPagesHear = doPagesHear;
    for (const accelerator of this.leftToPages) {
      const grab = this.grabs.get(accelerator);
      if (doPagesHear) this.leaveToPages(accelerator);
      // Another program may have taken it meanwhile. It is tried again the next time.
      else if (grab) await this.grab(grab);
    }
  }

  private async isAnyDown(): Promise<boolean> {
    const down = await this.connection.ask<Buffer>((reply) => this.connection.X.QueryKeymap(reply));
    return [...this.leftToPages].some((accelerator) => {
      const key = this.grabs.get(accelerator)?.key ?? 0;
      return ((down[key >> 3] ?? 0) >> (key & 7)) & 1;
    });
  }

  private hear({ keycode, buttons, time }: PointerOrKeyEvent): void {
    // A key that is held repeats itself: released and pressed again in the same moment.
    if (this.lastRelease?.time === time && this.lastRelease.keycode === keycode) return;
    const accelerator = this.find({ key: keycode, modifiers: buttons & MODIFIERS_WITHOUT_LOCKS });
    if (accelerator !== undefined) this.pressed(accelerator);
  }

  private find(wanted: KeyGrab): string | undefined {
    for (const [accelerator, grab] of this.grabs) if (grab && isSame(grab, wanted)) return accelerator;
    return undefined;
  }
}

function locate(accelerator: string, keyboard: Keyboard): KeyGrab | undefined {
  const combination = parseAccelerator(accelerator);
  return combination && findKey(combination, keyboard);
}

function isSame(one: KeyGrab, other: KeyGrab): boolean {
  return one.key === other.key && one.modifiers === other.modifiers;
}
