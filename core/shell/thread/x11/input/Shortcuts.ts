import type { PointerOrKeyEvent } from 'x11';
import { parseAccelerator } from '../../accelerator';
import type { Connection } from '../Connection';
import { gather } from '../gather';
import { findKey, type Keyboard, type KeyGrab } from './keyboard';

/** Caps Lock and Num Lock: each makes it another combination for the X server. */
const LOCKS = [0, 2, 16, 18];
const MODIFIERS_WITHOUT_LOCKS = 0xff & ~18;
const [SYNCHRONOUS, ASYNCHRONOUS] = [0, 1];
const [ASYNC_KEYBOARD, NOW] = [3, 0];
/** A program that hangs must not hold up the others for longer. */
const LONGEST_HOLD_MS = 2000;
/** A change of the keyboard arrives in several pieces. */
const KEYBOARD_PAUSE_MS = 50;

/**
 * Key combinations that are heard whatever program has the focus. While it is this one, the server holds back the keys after
 * one, so that the first words for a new note don't go into the former one before a busy program has heard of the wish.
 *
 * It holds them back from every program, and for good if this one is stopped meanwhile, as by Ctrl+Z in its terminal.
 * Nobody does that without leaving its windows first.
 */
export class Shortcuts {
  /** By accelerator. Nothing for one that a change of the keyboard has made impossible, until the next change. */
  private readonly grabs = new Map<string, KeyGrab | undefined>();
  /** One after the other: a change of the keyboard must not come between a question and its answer. */
  private lastTask: Promise<unknown> = Promise.resolve();
  private lastRelease: PointerOrKeyEvent | undefined;
  private holdTimer?: ReturnType<typeof setTimeout>;
  private hasFocus = false;

  constructor(
    private readonly connection: Connection,
    private readonly isOwnWindow: (window: number) => boolean,
    private readonly pressed: (accelerator: string) => void,
  ) {
    const followSoon = gather(KEYBOARD_PAUSE_MS, async () => {
      await this.queue(() => this.followKeyboard()).catch(() => {}); // the X server has gone
    });
    connection.X.on('event', (event) => {
      if (event.name === 'MappingNotify') {
        followSoon();
        this.letGo();
      }
      if (event.name === 'FocusIn' || event.name === 'FocusOut') {
        this.queue(() => this.followFocus()).catch(() => {}); // the X server has gone
      }
      if (event.name === 'KeyRelease') this.lastRelease = event;
      if (event.name === 'KeyPress') this.hear(event);
    });
  }

  /** False when it is taken or unknown. */
  register(accelerator: string): Promise<boolean> {
    return this.queue(async () => {
      if (this.grabs.get(accelerator)) return true;
      const grab = locate(accelerator, await this.readKeyboard());
      const isDone = grab !== undefined && (await this.take(grab));
      if (isDone) this.grabs.set(accelerator, grab);
      return isDone;
    });
  }

  unregister(accelerator: string): Promise<void> {
    return this.queue(async () => {
      const grab = this.grabs.get(accelerator);
      if (grab) this.release(grab);
      this.grabs.delete(accelerator);
    });
  }

  readonly goOnTyping = (): void => {
    clearTimeout(this.holdTimer);
    this.connection.X.AllowEvents(ASYNC_KEYBOARD, NOW);
  };

  /** A keyboard that changes while it is held would stay so for good: the release of the key never comes. */
  private letGo(): void {
    this.goOnTyping();
    this.connection.X.UngrabKeyboard(NOW);
  }

  private queue<Answer>(task: () => Promise<Answer>): Promise<Answer> {
    const answer = this.lastTask.then(task);
    this.lastTask = answer.catch(() => {}); // told to whoever asked
    return answer;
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
    if (this.find(grab) !== undefined) return false;
    const isDone = await this.grab(grab);
    if (!isDone) this.release(grab);
    return isDone;
  }

  /** Once more, it only changes whether the keys after it are held back. */
  private async grab({ key, modifiers }: KeyGrab): Promise<boolean> {
    const { X, root } = this.connection;
    const keyboardMode = this.hasFocus ? SYNCHRONOUS : ASYNCHRONOUS;
    const answers = await Promise.allSettled(
      LOCKS.map((lock) =>
        this.connection.ask<void>((reply) =>
          X.GrabKey(root, false, modifiers | lock, key, ASYNCHRONOUS, keyboardMode, reply),
        ),
      ),
    );
    return answers.every(({ status }) => status === 'fulfilled');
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
      if (grab && (await this.take(grab))) this.grabs.set(accelerator, grab);
    }
  }

  private async followFocus(): Promise<void> {
    // Not what the window manager says: openbox goes on naming a window that was hidden.
    const { focus } = await this.connection.ask<{ focus: number }>((reply) =>
      this.connection.X.GetInputFocus(reply),
    );
    const hasFocus = this.isOwnWindow(focus);
    if (hasFocus === this.hasFocus) return;
    this.hasFocus = hasFocus;
    await Promise.all([...this.grabs.values()].map((grab) => grab && this.grab(grab)));
  }

  private hear({ keycode, buttons, time }: PointerOrKeyEvent): void {
    // A key that is held repeats itself: released and pressed again in the same moment.
    const isRepeated = this.lastRelease?.time === time && this.lastRelease.keycode === keycode;
    const accelerator = this.find({ key: keycode, modifiers: buttons & MODIFIERS_WITHOUT_LOCKS });
    if (isRepeated || accelerator === undefined) {
      this.goOnTyping();
      return;
    }
    clearTimeout(this.holdTimer);
    this.holdTimer = setTimeout(this.goOnTyping, LONGEST_HOLD_MS);
    this.pressed(accelerator);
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
