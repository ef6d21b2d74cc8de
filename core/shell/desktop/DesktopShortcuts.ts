import { isDeepStrictEqual } from 'node:util';
import type { DesktopCommands } from '../thread/protocol';
import type { Remote } from '../thread/rpc';
import type { GlobalShortcuts, KeyCombination } from '../types';
import { toKeyCombination } from './keyCombination';

interface ShortcutParts {
  readonly thread: Remote<DesktopCommands>;
  readonly isMac: boolean;
  /** Has every window of the program keep exactly these keys from its page. */
  readonly holdInWindows: (keys: readonly KeyCombination[]) => void;
}

/**
 * System-wide keys. Only what is really held counts as registered. Where the system has none, they work inside the
 * program's own windows.
 */
export class DesktopShortcuts implements GlobalShortcuts {
  private readonly actions = new Map<string, () => void>();
  private readonly inWindows = new Map<string, KeyCombination>();

  constructor(private readonly parts: ShortcutParts) {}

  async register(accelerator: string, pressed: () => void): Promise<boolean> {
    if (this.actions.has(accelerator)) return false;
    // Taken at once, so that a second registration during the question is refused.
    this.actions.set(accelerator, pressed);
    const answer = await this.parts.thread.registerShortcut(accelerator).catch(() => false);
    const isHeld = answer ?? this.takeInWindows(accelerator);
    if (!isHeld) this.actions.delete(accelerator);
    return isHeld;
  }

  unregister(accelerator: string): void {
    if (!this.actions.delete(accelerator)) return;
    if (this.inWindows.delete(accelerator)) this.holdInWindows();
    else void this.parts.thread.unregisterShortcut(accelerator);
  }

  unregisterAll(): void {
    for (const accelerator of [...this.actions.keys()]) this.unregister(accelerator);
  }

  isRegistered(accelerator: string): boolean {
    return this.actions.has(accelerator);
  }

  pressed(accelerator: string): void {
    this.actions.get(accelerator)?.();
  }

  /** Answers whether the key that a window has held back is one of these. */
  pressedInWindow(key: KeyCombination): boolean {
    const found = [...this.inWindows].find(([, held]) => held === key);
    if (found) this.pressed(found[0]);
    return found !== undefined;
  }

  /** False when another accelerator means the same key. */
  private takeInWindows(accelerator: string): boolean {
    if (!this.actions.has(accelerator)) return true; // given up meanwhile
    const key = toKeyCombination(accelerator, this.parts.isMac);
    if ([...this.inWindows.values()].some((held) => isDeepStrictEqual(held, key))) return false;
    this.inWindows.set(accelerator, key);
    this.holdInWindows();
    return true;
  }

  private holdInWindows(): void {
    this.parts.holdInWindows([...this.inWindows.values()]);
  }
}
