/*
 * Keeps settings in memory in front of the database and tells listeners what changes. Reads are
 * answered from the cache, which turns to the DAO for keys it lacks. A write goes to the DAO
 * first, then into the cache, and only then out as events, so listeners meet the new state. Single
 * writes through setSetting pass a type check and the rule for their key; grouped writes skip the
 * rules. Reset and import replace many rows at once and reload the whole cache.
 */
import { EventEmitter } from 'node:events';
import path from 'node:path';
import { errorMessage, NO_WALLPAPER_CHOSEN } from '../../../common/errorMessage';
import { isRecord } from '../../../common/isRecord';
import type { ResultEnvelope, ResultWith } from '../../../common/types/result';
import type {
  SettingChange,
  SettingRecords,
  SettingsExport,
  SettingsImport,
  SettingsStats,
  SettingType,
  SettingValue,
  SettingValues,
  TypedSetting,
} from '../../../common/types/system/setting';
import type { Bounds } from '../../../common/types/system/window';
import { SETTING_GROUPS, SettingDAO } from '../../dao/SettingDAO';
import { invalidValueMessage } from '../../dao/settingValue';
import { getShell } from '../../shell';
import { writeFileAtomic } from '../../utils/files/atomicFile';
import { getUserDataPath } from '../../utils/files/userDataPath';
import { attempt, attemptData } from '../attempt';
import { CachedSettings } from './CachedSettings';
import { toTypedSetting } from './typedSetting';
import { findRuleViolation } from './validationRules';
import { storeWallpaper, WALLPAPER_DIALOG } from './wallpaper';

/**
 * The old side holds bare values from memory, the new side full records as the DAO returned them.
 */
interface SettingsReplacement {
  readonly oldSettings: SettingValues;
  readonly newSettings: SettingRecords;
}

/**
 * Each tuple lists the listener's arguments. A grouped write sends setting-changed once per key,
 * then settings-changed once; reset and import send just their own event.
 */
interface SettingsEvents {
  'setting-changed': [change: SettingChange];
  'settings-changed': [change: { readonly settings: SettingRecords; readonly oldValues: SettingValues }];
  'setting-deleted': [deletion: { readonly key: string; readonly oldValue?: SettingValue }];
  'settings-reset': [replacement: SettingsReplacement];
  'settings-imported': [replacement: SettingsReplacement];
  'cache-reloaded': [];
}

const NOT_FOUND = { success: false, error: '设置不存在' } as const;

/** The settings as the program and its pages use them: cached, checked when set one by one, every change announced. */
export class SettingsService extends EventEmitter<SettingsEvents> {
  private readonly cache: CachedSettings;

  /**
   * The default dialogs are taken from the shell at construction, so a shell installed later does
   * not reach this instance.
   */
  constructor(
    private readonly settingDAO = new SettingDAO(),
    private readonly dialogs = getShell().dialogs,
    private readonly now = Date.now,
  ) {
    super();
    this.cache = new CachedSettings(settingDAO);
    // A failed load is only logged: the service still comes up, and reads then turn to the
    // database.
    this.loadCache();
  }

  async getSetting(key: string): Promise<ResultEnvelope<SettingValue>> {
    return attempt('获取设置', () => {
      // Only undefined means missing; a stored false, 0 or empty text is a success.
      const value = this.cache.read([key])[key];
      return value === undefined ? NOT_FOUND : { success: true, data: value };
    });
  }

  /** Keys that are stored nowhere are absent from the answer. */
  async getSettings(keys: readonly string[]): Promise<ResultEnvelope<SettingValues>> {
    return this.readGroup('获取多个设置', keys);
  }

  async getThemeSettings(): Promise<ResultEnvelope<SettingValues>> {
    return this.readGroup('获取主题设置', SETTING_GROUPS.theme);
  }

  async getWindowSettings(): Promise<ResultEnvelope<SettingValues>> {
    return this.readGroup('获取窗口设置', SETTING_GROUPS.window);
  }

  async getEditorSettings(): Promise<ResultEnvelope<SettingValues>> {
    return this.readGroup('获取编辑器设置', SETTING_GROUPS.editor);
  }

  /** Reads everything afresh. */
  async getAllSettings(): Promise<ResultEnvelope<SettingValues>> {
    // The fresh values also replace the remembered ones, so getSetting sees them afterwards.
    return attemptData('获取所有设置', () => this.cache.readAll());
  }

  /** Looks in keys and descriptions. */
  async searchSettings(query: string): Promise<ResultEnvelope<SettingRecords>> {
    return attemptData('搜索设置', () => this.settingDAO.search(query));
  }

  async getSettingsByType(type: SettingType): Promise<ResultEnvelope<SettingRecords>> {
    return attemptData('按类型获取设置', () => this.settingDAO.getByType(type));
  }

  async getSettingsStats(): Promise<ResultEnvelope<SettingsStats>> {
    return attemptData('获取设置统计', () => ({ ...this.settingDAO.getStats(), cacheSize: this.cache.size }));
  }

  /** The only way of writing that checks the value. */
  async setSetting(
    key: string,
    value: SettingValue,
    type: SettingType = 'string',
    description = '',
  ): Promise<ResultEnvelope<SettingValue>> {
    return attempt('设置配置', () => {
      // The rule is asked only when the type fits, and it sees the value as given, before
      // conversion: '60' passes as a number but is refused for noteHistoryIntervalSeconds, which
      // wants a real number.
      const error = this.settingDAO.validateValue(value, type)
        ? findRuleViolation(key, value)
        : invalidValueMessage(type);
      if (error) return { success: false, error };

      const { settings } = this.write({ [key]: { value, type, description } });
      return { success: true, data: settings[key]?.value };
    });
  }

  /** For a value that the program writes unasked: it gives way to whatever another device has. */
  async setDefaultSetting(key: string, setting: TypedSetting): Promise<ResultEnvelope> {
    return attempt('设置配置', () => {
      // Skips the rules of setSetting. The row is stored and announced before it is marked as a
      // default.
      this.write({ [key]: setting });
      this.settingDAO.markAsDefault(key);
      return { success: true };
    });
  }

  /** Takes values alone, or with their type. */
  async setSettings(
    settings: Readonly<Record<string, SettingValue | TypedSetting>>,
  ): Promise<ResultEnvelope<SettingRecords>> {
    // The declared type does not hold at run time: Object.entries would split a text or an array
    // into settings named '0', '1' and so on.
    if (!isRecord(settings)) return { success: false, error: 'settings 必须是对象' };
    return this.writeGroup('批量设置配置', settings);
  }

  async setTheme(themeMode?: string, primaryColor?: string): Promise<ResultEnvelope<SettingRecords>> {
    // Spreading false adds nothing, so an argument left out leaves its stored setting alone.
    return this.writeGroup('设置主题', {
      ...(themeMode !== undefined && { theme: { value: themeMode, description: '主题模式' } }),
      ...(primaryColor !== undefined && { customThemeColor: { value: primaryColor, description: '主色调' } }),
    });
  }

  async saveWindowState({ width, height, x, y }: Bounds): Promise<ResultEnvelope<SettingRecords>> {
    // No minimum applies here: a window of 100 by 50 is stored as it is.
    return this.writeGroup('保存窗口状态', {
      window_width: { value: width, type: 'number', description: '窗口宽度' },
      window_height: { value: height, type: 'number', description: '窗口高度' },
      window_x: { value: x, type: 'number', description: '窗口X位置' },
      window_y: { value: y, type: 'number', description: '窗口Y位置' },
    });
  }

  async deleteSetting(key: string): Promise<ResultEnvelope> {
    return attempt('删除设置', () => {
      if (!this.settingDAO.delete(key)) return NOT_FOUND;
      // Has to come before forget: the row is already gone, and memory is the last place with the
      // old value. It is undefined for a key that was not cached.
      const { [key]: oldValue } = this.cache.peek([key]);
      this.cache.forget([key]);
      this.emit('setting-deleted', { key, oldValue });
      return { success: true, message: '设置已删除' };
    });
  }

  async deleteMultipleSettings(keys: readonly string[]): Promise<ResultEnvelope> {
    if (!Array.isArray(keys)) return { success: false, error: 'keys 必须是数组' };
    return attempt('批量删除设置', () => {
      // Keys without a row are passed over, and unlike in deleteSetting no event is sent.
      this.settingDAO.deleteMultiple(keys);
      this.cache.forget(keys);
      return { success: true };
    });
  }

  /** Also deletes what the program's services have stored. */
  async resetToDefaults(): Promise<ResultEnvelope<SettingRecords>> {
    return attempt('重置设置', () => {
      const replacement = this.replace(() => this.settingDAO.resetToDefaults());
      this.emit('settings-reset', replacement);
      return { success: true, data: replacement.newSettings };
    });
  }

  async exportSettings(): Promise<ResultWith<{ readonly data: SettingsExport; readonly filename: string }>> {
    // The first ten characters of the timestamp are the day in UTC, which can differ from the
    // user's.
    return attempt('导出设置', () => ({
      success: true,
      data: this.settingDAO.export(),
      filename: `Zezar-settings-${this.timestamp().slice(0, 10)}.json`,
    }));
  }

  /** Settings that are not in the data stay as they are. */
  async importSettings(data: SettingsImport): Promise<ResultEnvelope<SettingRecords>> {
    return attempt('导入设置', () => {
      // Data that the DAO rejects throws before the reload and the event, so memory and listeners
      // are left alone.
      const replacement = this.replace(() => this.settingDAO.import(data));
      this.emit('settings-imported', replacement);
      return { success: true, data: replacement.newSettings };
    });
  }

  async backupSettings(): Promise<
    ResultEnvelope<{ readonly backupPath: string; readonly timestamp: string }>
  > {
    return attempt('备份设置', async () => {
      const exported = await this.exportSettings();
      // A failed export arrives as an envelope, not as an exception, so it must be checked before
      // a file is written.
      if (!exported.success) return exported;
      const backupPath = path.join(getUserDataPath(), 'backups', `settings-backup-${this.now()}.json`);
      // Writes the bare export without its envelope, the form that importSettings takes.
      await writeFileAtomic(backupPath, JSON.stringify(exported.data, null, 2));
      return { success: true, data: { backupPath, timestamp: this.timestamp() } };
    });
  }

  /** Answers the address of the picture that the user picks. The time in it keeps pages from showing the last one. */
  async selectWallpaper(): Promise<ResultEnvelope<string>> {
    return attempt('选择壁纸', async () => {
      const { canceled, filePaths } = await this.dialogs.showOpenDialog(WALLPAPER_DIALOG);
      const [picture] = filePaths;
      if (canceled || !picture) return { success: false, error: NO_WALLPAPER_CHOSEN };
      return { success: true, data: `${await storeWallpaper(picture)}?t=${this.now()}` };
    });
  }

  /** An empty, false or zero value counts as none. */
  getCachedSetting(key: string, defaultValue: SettingValue = null): SettingValue {
    // Texts such as '0' and 'false' are truthy and come back unchanged.
    return this.cache.peek([key])[key] || defaultValue;
  }

  hasSetting(key: string): boolean {
    // A key deleted past this service still counts until the cache is reloaded.
    return this.cache.has(key) || this.settingDAO.exists(key);
  }

  /**
   * Sends no event. Old values come from memory, so a change right after this reports undefined as
   * the old value.
   */
  clearCache(): void {
    this.cache.clear();
  }

  async reloadCache(): Promise<ResultEnvelope> {
    const answer = this.loadCache();
    if (answer.success) this.emit('cache-reloaded');
    return answer;
  }

  onSettingChanged(callback: (...args: SettingsEvents['setting-changed']) => void): void {
    this.on('setting-changed', callback);
  }

  /**
   * Called once per grouped write, after its single events; setSetting does not trigger it.
   */
  onSettingsChanged(callback: (...args: SettingsEvents['settings-changed']) => void): void {
    this.on('settings-changed', callback);
  }

  onSettingsReset(callback: (...args: SettingsEvents['settings-reset']) => void): void {
    this.on('settings-reset', callback);
  }

  getAppDataPath(): string {
    return getUserDataPath();
  }

  getSettingsPath(): string {
    return path.join(getUserDataPath(), 'settings.json');
  }

  private readGroup(action: string, keys: readonly string[]): Promise<ResultEnvelope<SettingValues>> {
    return attemptData(action, () => this.cache.read(keys));
  }

  private writeGroup(
    action: string,
    settings: Readonly<Record<string, SettingValue | TypedSetting>>,
  ): Promise<ResultEnvelope<SettingRecords>> {
    return attempt(action, () => {
      // An object with a 'value' key counts as a record, anything else as the value itself: { x: 1
      // } is stored whole, with the type object.
      const typed = Object.entries(settings).map(([key, setting]) => [key, toTypedSetting(setting)] as const);
      const change = this.write(Object.fromEntries(typed));
      this.emit('settings-changed', change);
      return { success: true, data: change.settings };
    });
  }

  private write(typed: Readonly<Record<string, TypedSetting>>) {
    // Old values must be read before keep overwrites them. setMultiple throws when one value
    // cannot be stored, and then neither the cache nor a listener learns of the group.
    const oldValues = this.cache.peek(Object.keys(typed));
    const settings = this.settingDAO.setMultiple(typed);
    this.cache.keep(settings);
    // Listeners run inside emit, so the cache is filled first: one that asks getCachedSetting gets
    // the new value. The values sent are the stored ones, so '7' written as a number goes out as
    // 7.
    for (const { key, value } of Object.values(settings)) {
      this.emit('setting-changed', { key, value, oldValue: oldValues[key] });
    }
    return { settings, oldValues };
  }

  private replace(write: () => SettingRecords): SettingsReplacement {
    // Without keys, peek takes everything remembered. After the reload below these values would be
    // lost.
    const oldSettings = this.cache.peek();
    const newSettings = write();
    // A reset also removes rows; merely adding the new records would leave deleted keys in memory.
    this.loadCache();
    return { oldSettings, newSettings };
  }

  /**
   * Turns an error into an answer, which lets the constructor finish while the database is closed.
   */
  private loadCache(): ResultEnvelope {
    try {
      this.cache.reload();
      console.log('设置缓存加载完成');
      return { success: true };
    } catch (error) {
      console.error('加载设置缓存失败:', error);
      return { success: false, error: errorMessage(error) };
    }
  }

  private timestamp(): string {
    return new Date(this.now()).toISOString();
  }
}
