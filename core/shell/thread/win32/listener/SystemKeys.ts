/*
 * Registers accelerators as hot keys of the system and reports a press by the text that was
 * registered. `register` looks up the key and keeps an id under the accelerator; the window's
 * message brings that id back, and `unregister` drops it on both sides.
 */
import type { SystemLibraries } from '../libraries';
import type { MessageWindow } from './MessageWindow';
import { findVirtualKey } from './virtualKeys';

const WM_HOTKEY = 0x312;
/** A key that is held counts once. */
const NO_REPEAT = 0x4000;

/** Key combinations that are heard whatever program has the focus. The system takes them from all others. */
export class SystemKeys {
  private readonly ids = new Map<string, number>();
  private lastId = 0;
  private readonly take: (window: number, id: number, modifiers: number, key: number) => number;
  private readonly release: (window: number, id: number) => number;
  private readonly scan: (character: number) => number;

  constructor(
    { user32 }: SystemLibraries,
    private readonly window: MessageWindow,
    pressed: (accelerator: string) => void,
  ) {
    this.take = user32('int RegisterHotKey(uintptr, int, uint, uint)');
    this.release = user32('int UnregisterHotKey(uintptr, int)');
    this.scan = user32('int16 VkKeyScanW(uint16)');
    window.on(WM_HOTKEY, (pressedId) => {
      for (const [accelerator, id] of this.ids) if (id === pressedId) pressed(accelerator);
    });
  }

  /** False when it is taken or unknown. */
  register(accelerator: string): boolean {
    if (this.ids.has(accelerator)) return true;
    const found = findVirtualKey(accelerator, this.scan);
    if (!found) return false;
    // Goes up even when the system then refuses, and no id is used twice: a press still queued for
    // a key that was let go cannot pass for a newer one.
    this.lastId++;
    // Ctrl+Shift+N, for example, is sent as 2 | 4 | 0x4000 = 0x4006 with key 0x4e.
    if (!this.take(this.window.handle, this.lastId, found.modifiers | NO_REPEAT, found.key)) return false;
    this.ids.set(accelerator, this.lastId);
    return true;
  }

  unregister(accelerator: string): void {
    const id = this.ids.get(accelerator);
    if (id !== undefined) this.release(this.window.handle, id);
    this.ids.delete(accelerator);
  }
}
