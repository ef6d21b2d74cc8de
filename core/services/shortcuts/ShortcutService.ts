import { Errands } from '../../../common/Errands';
import { isShortcutEntry } from '../../../common/shortcutEntries';
import type { PluginShortcutBinding } from '../../../common/types/plugins/plugin';
import type { ShortcutAction, ShortcutEntry, ShortcutTable } from '../../../common/types/system/shortcut';
import { getShell, type Shell } from '../../shell';
import { DEFAULT_SHORTCUTS, readShortcutTable, resetShortcutsToDefault } from '../../utils/shortcutUtils';
import { NoteService } from '../notes/NoteService';
import { SettingsService } from '../settings/SettingsService';
import type { WindowManager } from '../windows/WindowManager';
import { isAccelerator, toAccelerator } from './accelerators';
import { changeKey } from './changeKey';
import { HeldKeys } from './HeldKeys';
import { PluginShortcuts, type StoredBindings } from './PluginShortcuts';
import type { CommandWithKey } from './pluginBinding';
import { type MainWindowAccess, type PluginCommands, ShortcutActions } from './ShortcutActions';
import { readStored, type ShortcutSettings, store } from './storedShortcuts';

/** How the registration of a whole table went. */
interface RegistrationStatistics {
  readonly total: number;
  readonly registered: number;
  /** Keys of the pages, entries without a key, and whatever else a stored table may hold. */
  readonly skipped: number;
  readonly failed: number;
  readonly errors: readonly string[];
}

/** The system-wide keys of the program and of its plugins: which they are, and what they do. */
export class ShortcutService {
  private readonly actions: ShortcutActions;
  private readonly heldKeys: HeldKeys;
  private readonly plugins: PluginShortcuts;
  private readonly changes = new Errands();

  constructor(
    private readonly settings: ShortcutSettings = new SettingsService(),
    notes: Pick<NoteService, 'createNote'> = new NoteService(),
    private readonly shell: Pick<Shell, 'program' | 'shortcuts'> = getShell(),
  ) {
    this.actions = new ShortcutActions(notes, shell.program);
    this.heldKeys = new HeldKeys(shell.shortcuts, (action, id) => this.handleShortcutAction(action, id));
    this.plugins = new PluginShortcuts(settings, this.heldKeys);
  }

  setMainWindow(mainWindow: MainWindowAccess): void {
    this.actions.mainWindow = mainWindow;
  }

  setWindowManager(windowManager: Pick<WindowManager, 'createNoteWindow'>): void {
    this.actions.windowManager = windowManager;
  }

  setPluginManager(pluginManager: PluginCommands): void {
    this.actions.pluginManager = pluginManager;
  }

  // The keys that are held

  /** Releases every key first. Those of plugins come back after the table's, which go first where both want the same. */
  registerAllShortcuts(table: ShortcutTable = DEFAULT_SHORTCUTS): Promise<RegistrationStatistics> {
    return this.changes.run(() => this.registerTable(table));
  }

  /** False when the key is invalid or taken. */
  registerShortcut(id: string, key: string, action?: ShortcutAction): Promise<boolean> {
    return this.changes.run(() => this.heldKeys.take(id, key, action));
  }

  unregisterShortcut(id: string): void {
    this.heldKeys.release(id);
  }

  unregisterAllShortcuts(): void {
    this.heldKeys.releaseAll();
  }

  /** In a pause the keys reach the window with the focus like any others. They can still be changed. */
  setPaused(isPaused: boolean): Promise<void> {
    return this.changes.run(async () => (isPaused ? this.heldKeys.pause() : this.heldKeys.resume()));
  }

  /** Whether the entry has a system-wide key that the system did not grant. */
  isRefused(entry: ShortcutEntry): boolean {
    return isSystemWide(entry) && this.heldKeys.list().get(entry.id) !== toAccelerator(entry.currentKey);
  }

  validateAccelerator(text: string): boolean {
    return isAccelerator(text);
  }

  isShortcutRegistered(key: string): boolean {
    return this.shell.shortcuts.isRegistered(toAccelerator(key));
  }

  /** Accelerators by shortcut id. */
  getRegisteredShortcuts(): Map<string, string> {
    return this.heldKeys.list();
  }

  // The table of the user

  async getAllShortcuts(): Promise<ShortcutTable> {
    try {
      return await this.readTable();
    } catch (error) {
      console.error('获取快捷键配置失败:', error);
      return resetShortcutsToDefault();
    }
  }

  /**
   * Stores the new key, and holds it when it is a system-wide one. Whether the system grants it makes no difference to
   * the answer. A complete table is stored as it is: it has the new key already.
   */
  updateShortcut(
    id: string,
    key: string,
    action?: ShortcutAction,
    completeTable?: ShortcutTable,
  ): Promise<ShortcutEntry | undefined> {
    return this.change(`更新快捷键 ${id}`, async () => {
      const table = readShortcutTable(completeTable) ?? changeKey(await this.readTable(), id, key, action);
      await this.saveTable(table);
      const entry = table[id];
      if (entry?.type !== 'global') return entry;
      if (key) await this.heldKeys.take(id, key, action ?? entry.action);
      else this.heldKeys.release(id);
      return entry;
    });
  }

  resetShortcut(id: string): Promise<ShortcutEntry> {
    return this.change(`重置快捷键 ${id}`, async () => {
      const entry = resetShortcutsToDefault()[id];
      if (!entry) throw new Error(`未找到快捷键配置: ${id}`);
      await this.saveTable({ ...(await this.readTable()), [id]: entry });
      if (entry.type === 'global') await this.heldKeys.take(id, entry.currentKey, entry.action);
      console.log(`快捷键 ${id} 已重置为默认值`);
      return entry;
    });
  }

  resetAllShortcuts(defaults?: ShortcutTable): Promise<ShortcutTable> {
    return this.change('重置快捷键', async () => {
      const table = readShortcutTable(defaults) ?? resetShortcutsToDefault();
      await this.saveTable(table);
      await this.registerTable(table);
      console.log('所有快捷键已重置为默认值');
      return table;
    });
  }

  // What the keys do

  handleShortcutAction(action: ShortcutAction | undefined, shortcutId: string): void {
    this.actions.run(action, shortcutId);
  }

  handleNewNote(): void {
    this.actions.askMainWindow('create-new-note');
  }

  handleNewTodo(): void {
    this.actions.askMainWindow('create-new-todo');
  }

  handleOpenSettings(): void {
    this.actions.askMainWindow('open-settings');
  }

  handleQuickInput(): Promise<void> {
    return this.actions.openQuickNote();
  }

  handleShowHideWindow(): void {
    this.actions.showOrHide();
  }

  handleQuitApp(): void {
    this.actions.quit();
  }

  // The keys of plugin commands

  /** Null when the command has no id, or when the stored bindings cannot be read. */
  registerPluginCommand(pluginId: string, command: CommandWithKey): Promise<PluginShortcutBinding | null> {
    return this.changes.run(() => this.plugins.register(pluginId, command));
  }

  /** What the user chose stays stored for the next time, unless it is to be removed. */
  unregisterPluginCommand(
    pluginId: string,
    commandId: string,
    { removeSetting = false } = {},
  ): Promise<void> {
    return this.changes.run(() => this.plugins.unregister(pluginId, commandId, removeSetting));
  }

  disablePluginCommands(pluginId: string): Promise<void> {
    return this.changes.run(async () => this.plugins.disable(pluginId));
  }

  removePluginCommands(pluginId: string): Promise<void> {
    return this.changes.run(() => this.plugins.remove(pluginId));
  }

  loadPluginShortcutSettings(): Promise<StoredBindings> {
    return this.changes.run(() => this.plugins.load());
  }

  savePluginShortcutSettings(bindings?: StoredBindings): Promise<void> {
    return this.changes.run(() => this.plugins.save(bindings));
  }

  getPluginCommandBinding(pluginId: string, commandId: string): PluginShortcutBinding | null {
    return this.plugins.getBinding(pluginId, commandId);
  }

  private async registerTable(table: ShortcutTable): Promise<RegistrationStatistics> {
    this.heldKeys.releaseAll();
    const entries = Object.entries(table);
    const wanted = entries.filter(([, entry]) => isShortcutEntry(entry) && isSystemWide(entry));
    // The desktop takes them in this order, so there is no need to wait for each answer.
    const answers = await Promise.all(
      wanted.map(([id, { currentKey, action }]) => this.heldKeys.take(id, currentKey, action)),
    );
    await this.plugins.takeAgain();

    const errors = wanted.filter((_, index) => !answers[index]).map(([id]) => `${id}: 注册失败`);
    if (errors.length > 0) console.warn('注册失败的快捷键:', errors);
    return {
      total: entries.length,
      registered: wanted.length - errors.length,
      skipped: entries.length - wanted.length,
      failed: errors.length,
      errors,
    };
  }

  /** The defaults when no usable table is stored. */
  private async readTable(): Promise<ShortcutTable> {
    return readShortcutTable(await readStored(this.settings, 'shortcuts')) ?? resetShortcutsToDefault();
  }

  private async saveTable(table: ShortcutTable): Promise<void> {
    await store(this.settings, 'shortcuts', table, '快捷键配置');
    console.log(`完整快捷键配置已保存，包含 ${Object.keys(table).length} 个快捷键`);
  }

  private async change<Answer>(name: string, work: () => Promise<Answer>): Promise<Answer> {
    try {
      return await this.changes.run(work);
    } catch (error) {
      console.error(`${name} 失败:`, error);
      throw error;
    }
  }

  /** One change after the other: each reads what the one before has stored, and keys change hands in order. */
}

function isSystemWide({ type, currentKey }: ShortcutEntry): boolean {
  return type === 'global' && currentKey !== '';
}
