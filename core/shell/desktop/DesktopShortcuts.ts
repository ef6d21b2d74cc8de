import type { DesktopCommands } from '../thread/protocol';
import type { Remote } from '../thread/rpc';
import type { GlobalShortcuts } from '../types';

/** System-wide keys. Only what is really held counts as registered. */
export class DesktopShortcuts implements GlobalShortcuts {
  private readonly actions = new Map<string, () => void>();

  constructor(private readonly thread: Remote<DesktopCommands>) {}

  async register(accelerator: string, pressed: () => void): Promise<boolean> {
    if (this.actions.has(accelerator)) return false;
    // Taken at once, so that a second registration during the question is refused.
    this.actions.set(accelerator, pressed);
    const isHeld = await this.thread.registerShortcut(accelerator).catch(() => false);
    if (!isHeld) this.actions.delete(accelerator);
    return isHeld;
  }

  unregister(accelerator: string): void {
    if (this.actions.delete(accelerator)) void this.thread.unregisterShortcut(accelerator);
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
}
