import { isRecord } from '../../../common/isRecord';
import { readShortcutEntries } from '../../../common/shortcutEntries';
import { isShortcutMatch } from '../../../common/shortcutMatch';
import type { ShortcutEntry, ShortcutTable } from '../../../common/types/system/shortcut';
import { findBridge } from '../../api/bridge';
import { debugLogger } from '../debugLogger';
import { getKeyFromEvent } from './keyEvents';
import { normalizeShortcut } from './keyTexts';

/** By the last part of an entry's id, such as `save`, or by the whole id. */
type ShortcutHandlerMap = Readonly<Record<string, (event: KeyboardEvent) => void>>;

/** An element, or the whole document. */
type KeyTarget = Pick<GlobalEventHandlers, 'addEventListener' | 'removeEventListener'>;

/** A target has one listener. On the document it is the note's, so nobody takes its place without saving by key. */
type HandlersOf<Target> = ShortcutHandlerMap &
  (Target extends Document ? Record<'save', () => void> : unknown);

interface KeyConflicts {
  readonly hasConflict: boolean;
  readonly conflicts: readonly (Pick<ShortcutEntry, 'id' | 'type'> & {
    readonly name: string;
    readonly key: string;
  })[];
}

interface ShortcutUpdate {
  readonly success: true;
  readonly hasConflicts: boolean;
  readonly conflicts: readonly {
    readonly shortcutId: string;
    readonly conflicts: KeyConflicts['conflicts'];
  }[];
}

/** The keys of the user in this page. Only those for which a component has registered a handler do anything. */
export class ShortcutManager {
  shortcuts: ShortcutTable = {};
  isInitialized = false;
  readonly isShortcutMatch = isShortcutMatch;
  readonly getKeyFromEvent = getKeyFromEvent;
  readonly normalizeShortcut = normalizeShortcut;
  private readonly listeners = new Map<KeyTarget, (event: KeyboardEvent) => void>();

  /** Reads the table anew each time, unless one is given. */
  async initialize(shortcuts?: ShortcutTable): Promise<void> {
    if (shortcuts) this.shortcuts = shortcuts;
    else await this.loadShortcuts();
    this.isInitialized = true;
  }

  async loadShortcuts(): Promise<void> {
    try {
      const { DEFAULT_SHORTCUTS } = await import('./defaultShortcuts');
      this.shortcuts = { ...DEFAULT_SHORTCUTS, ...(await readStoredEntries(DEFAULT_SHORTCUTS)) };
    } catch (error) {
      console.error('加载快捷键失败:', error);
      this.shortcuts = {};
    }
  }

  /** Takes the place of what the target had before. */
  registerListener<Target extends KeyTarget>(
    target: Target | null | undefined,
    handlers: HandlersOf<Target>,
  ): void {
    if (!target || !handlers) {
      console.error('注册快捷键监听器需要目标元素和处理函数');
      return;
    }
    this.unregisterListener(target);
    const listener = (event: KeyboardEvent) => this.handleKeyEvent(event, handlers);
    target.addEventListener('keydown', listener);
    this.listeners.set(target, listener);
  }

  unregisterListener(target: KeyTarget): void {
    const listener = this.listeners.get(target);
    if (!listener) return;
    target.removeEventListener('keydown', listener);
    this.listeners.delete(target);
  }

  cleanup(): void {
    for (const target of [...this.listeners.keys()]) this.unregisterListener(target);
  }

  /** Runs the first handler whose key is pressed. A key without a handler is left to the editors. */
  handleKeyEvent(event: KeyboardEvent, handlers: ShortcutHandlerMap): void {
    if (!this.isInitialized) {
      console.warn('快捷键管理器未初始化');
      return;
    }
    const pressed = Object.entries(this.shortcuts).filter(
      ([, entry]) => entry.type === 'local' && isShortcutMatch(event, entry.currentKey),
    );
    for (const [id] of pressed) {
      const handler = handlers[id.slice(id.lastIndexOf('.') + 1)] ?? handlers[id];
      if (!handler) continue;
      debugLogger.log(`快捷键 ${getKeyFromEvent(event)}: ${id}`);
      event.preventDefault();
      event.stopPropagation();
      try {
        handler(event);
      } catch (error) {
        console.error(`快捷键 ${id} 处理失败:`, error);
      }
      return;
    }
  }

  /** The entries with the same key in the same order of modifiers. */
  detectConflict(shortcut: string, excludedId?: string): KeyConflicts {
    const wanted = normalizeShortcut(shortcut);
    const conflicts = Object.entries(this.shortcuts)
      .filter(
        ([id, { currentKey }]) => id !== excludedId && currentKey && normalizeShortcut(currentKey) === wanted,
      )
      .map(([id, { name, currentKey, type }]) => ({ id, name: name ?? id, key: currentKey, type }));
    return { hasConflict: conflicts.length > 0, conflicts };
  }

  /** Conflicts are only told: the entries take effect in any case. */
  updateShortcuts(changed: ShortcutTable, checkConflicts = true): ShortcutUpdate {
    const conflicts = Object.entries(checkConflicts ? changed : {})
      .map(([id, { currentKey }]) => ({
        shortcutId: id,
        conflicts: this.detectConflict(currentKey, id).conflicts,
      }))
      .filter((found) => found.conflicts.length > 0);
    this.shortcuts = { ...this.shortcuts, ...changed };
    return { success: true, hasConflicts: conflicts.length > 0, conflicts };
  }

  getShortcutsByType(type: ShortcutEntry['type']): ShortcutTable {
    return Object.fromEntries(Object.entries(this.shortcuts).filter(([, entry]) => entry.type === type));
  }

  getShortcut(id: string): ShortcutEntry | null {
    return this.shortcuts[id] ?? null;
  }
}

/** The one of this page. */
export const shortcutManager = new ShortcutManager();

/** What the user has changed. The core's table also has entries that the pages don't know. */
async function readStoredEntries(known: ShortcutTable): Promise<ShortcutTable> {
  const stored = await readSetting();
  if (!isRecord(stored)) return {};
  return Object.fromEntries(readShortcutEntries(stored).filter(([id]) => Object.hasOwn(known, id)));
}

async function readSetting(): Promise<unknown> {
  try {
    const answer = await findBridge()?.settings?.get('shortcuts');
    return answer?.success ? answer.data : undefined;
  } catch (error) {
    // Saving by key must go on working, so the default keys apply.
    console.error('读取快捷键设置失败:', error);
    return undefined;
  }
}
