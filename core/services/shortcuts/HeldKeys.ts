import type { ShortcutAction } from '../../../common/types/shortcut';
import type { GlobalShortcuts } from '../../shell';
import { isAccelerator, toAccelerator } from './accelerators';

type Run = (action: ShortcutAction | undefined, shortcutId: string) => void;

/** The system-wide keys that the program holds, each for one shortcut. */
export class HeldKeys {
  private readonly keys = new Map<string, string>();

  constructor(
    private readonly desktop: GlobalShortcuts,
    private readonly run: Run,
  ) {}

  /** Accelerators by shortcut id. */
  list(): Map<string, string> {
    return new Map(this.keys);
  }

  /**
   * False when the key cannot be had. The shortcut then has none, unless the text was no key in the first place: then it
   * keeps the one it had.
   */
  async take(shortcutId: string, keyText: string, action: ShortcutAction | undefined): Promise<boolean> {
    if (!keyText) {
      console.warn(`快捷键 ${shortcutId} 的accelerator为空，跳过注册`);
      return false;
    }
    const accelerator = toAccelerator(keyText);
    if (!isAccelerator(accelerator)) {
      console.error(`注册快捷键 ${keyText} 失败:`, `无效的快捷键格式: ${keyText}`);
      return false;
    }
    this.release(shortcutId);
    if (this.desktop.isRegistered(accelerator)) {
      console.warn(`快捷键 ${accelerator} 已被当前应用注册`);
      return false;
    }

    // Listed before the desktop answers, so that whoever releases the shortcut meanwhile finds its key.
    this.keys.set(shortcutId, accelerator);
    if (await this.desktop.register(accelerator, () => this.run(action, shortcutId))) {
      console.log(`快捷键 ${accelerator} (${shortcutId}) 注册成功`);
      return this.keys.has(shortcutId);
    }
    this.keys.delete(shortcutId);
    console.error(`快捷键 ${accelerator} (${shortcutId}) 注册失败，可能已被其他应用占用`);
    return false;
  }

  release(shortcutId: string): void {
    const accelerator = this.keys.get(shortcutId);
    if (!accelerator) return;
    this.keys.delete(shortcutId);
    this.desktop.unregister(accelerator);
    console.log(`快捷键 ${accelerator} (${shortcutId}) 已取消注册`);
  }

  releaseAll(): void {
    this.keys.clear();
    this.desktop.unregisterAll();
    console.log('所有全局快捷键已取消注册');
  }
}
