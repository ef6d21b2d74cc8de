import { findPageAction } from '../../../common/commands';
import type { PageAction } from '../../../common/pageKeys';
import type { ShortcutAction } from '../../../common/types/system/shortcut';
import type { GlobalShortcuts } from '../../shell';
import { isAccelerator, toAccelerator } from './accelerators';

type Run = (action: ShortcutAction | undefined, shortcutId: string) => void;

interface HeldKey {
  readonly accelerator: string;
  readonly pressed: () => void;
  readonly pageAction: PageAction | undefined;
}

/** The system-wide keys that the program holds, each for one shortcut. */
export class HeldKeys {
  private readonly keys = new Map<string, HeldKey>();
  private isPaused = false;

  constructor(
    private readonly desktop: GlobalShortcuts,
    private readonly run: Run,
  ) {}

  /** Accelerators by shortcut id. */
  list(): Map<string, string> {
    return new Map([...this.keys].map(([id, { accelerator }]) => [id, accelerator]));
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
    if (this.desktop.isRegistered(accelerator) || [...this.list().values()].includes(accelerator)) {
      console.warn(`快捷键 ${accelerator} 已被当前应用注册`);
      return false;
    }

    const pressed = () => this.run(action, shortcutId);
    const pageAction = findPageAction(action);
    // Listed before the desktop answers, so that whoever releases the shortcut meanwhile finds its key.
    this.keys.set(shortcutId, { accelerator, pressed, pageAction });
    if (await this.desktop.register(accelerator, pressed, pageAction)) {
      // In a pause it was taken only to learn whether it can be had.
      if (this.isPaused) this.desktop.unregister(accelerator);
      console.log(`快捷键 ${accelerator} (${shortcutId}) 注册成功`);
      return this.keys.has(shortcutId);
    }
    this.keys.delete(shortcutId);
    console.error(`快捷键 ${accelerator} (${shortcutId}) 注册失败，可能已被其他应用占用`);
    return false;
  }

  release(shortcutId: string): void {
    const accelerator = this.keys.get(shortcutId)?.accelerator;
    if (!accelerator) return;
    this.keys.delete(shortcutId);
    this.desktop.unregister(accelerator);
    console.log(`快捷键 ${accelerator} (${shortcutId}) 已取消注册`);
  }

  /** Leaves every key to the window with the focus, until `resume`. */
  pause(): void {
    this.isPaused = true;
    for (const { accelerator } of this.keys.values()) this.desktop.unregister(accelerator);
  }

  async resume(): Promise<void> {
    if (!this.isPaused) return;
    this.isPaused = false;
    const takeBack = async ([shortcutId, { accelerator, pressed, pageAction }]: [string, HeldKey]) => {
      if (await this.desktop.register(accelerator, pressed, pageAction)) return;
      this.keys.delete(shortcutId);
      console.error(`快捷键 ${accelerator} (${shortcutId}) 恢复失败，可能已被其他应用占用`);
    };
    await Promise.all([...this.keys].map(takeBack));
  }

  releaseAll(): void {
    this.keys.clear();
    this.desktop.unregisterAll();
    console.log('所有全局快捷键已取消注册');
  }
}
