/*
 * Turns the action of a pressed key into its effect. Plugin commands go to the plugin manager;
 * plain names are looked up in a table of functions, which message the main window, show or hide
 * it, open a quick note or quit. The window and the two managers are assigned after construction,
 * so an action checks for what it needs when it runs. Failures end in the log, because a key press
 * has no caller to take them.
 */
import type { GlobalAction } from '../../../common/commands';
import type { PluginCommandAction, ShortcutAction } from '../../../common/types/system/shortcut';
import type { DesktopWindow, Program } from '../../shell';
import { letHear } from '../../utils/windows/letHear';
import type { NoteService } from '../notes/NoteService';
import type { WindowManager } from '../windows/WindowManager';
import { openQuickNote } from './openQuickNote';

export interface MainWindowAccess {
  /** Nothing when it was closed for good. */
  readonly current: DesktopWindow | undefined;
  /**
   * Called without a check of `current`, also when there is no window at that moment.
   */
  bringForward(): void;
  putAway(): Promise<unknown>;
}

export interface PluginCommands {
  executeCommand(pluginId: string, commandId: string): Promise<unknown>;
}

/** What the keys do. Whatever goes wrong is logged: nobody waits for an answer. */
export class ShortcutActions {
  mainWindow?: MainWindowAccess;
  windowManager?: Pick<WindowManager, 'createNoteWindow'>;
  pluginManager?: PluginCommands;

  private readonly named: Record<GlobalAction | 'open-settings' | 'show-hide-window', () => unknown> = {
    'new-note': () => this.askMainWindow('create-new-note'),
    'new-todo': () => this.askMainWindow('create-new-todo'),
    'open-settings': () => this.askMainWindow('open-settings'),
    'quick-input': () => this.startQuickNote(),
    'show-hide-window': () => this.showOrHide(),
    'quit-app': () => this.quit(),
  };

  constructor(
    private readonly notes: Pick<NoteService, 'createNote'>,
    private readonly program: Pick<Program, 'quit'>,
  ) {}

  run(action: ShortcutAction | undefined, shortcutId: string): void {
    if (action && typeof action === 'object') {
      // Safe to leave unawaited, as the method catches a rejected command itself.
      void this.runPluginCommand(action);
      return;
    }
    // A Map finds only the names listed above. Indexing the object directly would also find
    // inherited ones such as "toString".
    const act = new Map<unknown, () => unknown>(Object.entries(this.named)).get(action);
    if (!act) {
      console.warn(`未知的快捷键动作: ${action}`);
      return;
    }
    // This catches only what is thrown at once. Work that goes on later, such as opening a quick
    // note, needs its own catch.
    try {
      act();
    } catch (error) {
      console.error(`处理快捷键动作 ${action} (${shortcutId}) 失败:`, error);
    }
  }

  /** The main window makes the new note or todo, or shows the settings. */
  askMainWindow(event: 'create-new-note' | 'create-new-todo' | 'open-settings'): void {
    const window = this.mainWindow?.current;
    if (!window) return;
    window.send(event, undefined);
    // The message goes out first, and the window comes forward only once `letHear` resolves. The
    // access object is read again then, since it may have been replaced meanwhile.
    void letHear(window).then(() => this.mainWindow?.bringForward());
  }

  showOrHide(): void {
    const window = this.mainWindow?.current;
    // Only a window that is both visible and focused is put away. One that is visible behind
    // others comes forward instead.
    if (window?.isVisible() && window.isFocused()) void this.mainWindow?.putAway();
    else this.mainWindow?.bringForward();
  }

  private startQuickNote(): unknown {
    const window = this.mainWindow?.current;
    // The user is in a frame of its page and types on there. The page can take the keyboard at once.
    if (window?.isVisible() && window.isFocused()) return window.send('quick-input', undefined);
    return this.openQuickNote();
  }

  async openQuickNote(): Promise<void> {
    if (!this.windowManager) {
      console.error('快速输入：WindowManager未初始化');
      return;
    }
    try {
      await openQuickNote(this.notes, this.windowManager);
      console.log('快速输入：创建笔记并在独立窗口打开成功');
    } catch (error) {
      console.error('快速输入失败:', error);
    }
  }

  quit(): void {
    this.program.quit();
  }

  private async runPluginCommand({ pluginId, commandId }: PluginCommandAction): Promise<void> {
    if (!this.pluginManager) {
      console.warn('插件管理器未准备好，无法执行插件命令快捷键');
      return;
    }
    try {
      await this.pluginManager.executeCommand(pluginId, commandId);
    } catch (error) {
      console.error(`执行插件命令快捷键失败: ${pluginId}:${commandId}`, error);
    }
  }
}
