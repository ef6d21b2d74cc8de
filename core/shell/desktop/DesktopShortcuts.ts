import { isDeepStrictEqual } from 'node:util';
import type { PageAction } from '../../../common/pageKeys';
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
 * System-wide keys. Only what is really held counts as registered. The program's own windows hear them where the system has
 * none, and where it can leave them those after which the user types on at once.
 */
export class DesktopShortcuts implements GlobalShortcuts {
  private readonly actions = new Map<string, () => void>();
  private readonly inWindows = new Map<string, KeyCombination>();

  constructor(private readonly parts: ShortcutParts) {}

  async register(accelerator: string, pressed: () => void, pageAction?: PageAction): Promise<boolean> {
    if (this.actions.has(accelerator)) return false;
    // Taken at once, so that a second registration during the question is refused.
    this.actions.set(accelerator, pressed);
    const isLeftToPages = pageAction !== undefined;
    const answer = await this.parts.thread.registerShortcut(accelerator, isLeftToPages).catch(() => false);
    const isHeld = typeof answer === 'boolean' ? answer : this.takeInWindows(accelerator, pageAction);
    if (!isHeld) this.unregister(accelerator);
    return isHeld;
  }

  unregister(accelerator: string): void {
    if (!this.actions.delete(accelerator)) return;
    if (this.inWindows.delete(accelerator)) this.holdInWindows();
    void this.parts.thread.unregisterShortcut(accelerator);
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
  private takeInWindows(accelerator: string, action: PageAction | undefined): boolean {
    if (!this.actions.has(accelerator)) return true; // given up meanwhile
    const key = toKeyCombination(accelerator, this.parts.isMac);
    const isTaken = [...this.inWindows].some(
      ([other, { action: _, ...held }]) => other !== accelerator && isDeepStrictEqual(held, key),
    );
    if (isTaken) return false;
    this.inWindows.set(accelerator, action ? { ...key, action } : key);
    this.holdInWindows();
    return true;
  }

  private holdInWindows(): void {
    this.parts.holdInWindows([...this.inWindows.values()]);
  }
}
