import type {
  SettingRecord,
  SettingRecords,
  SettingsExport,
  SettingsImport,
  SettingsStats,
  SettingType,
  SettingValue,
  TypedSetting,
} from '../../common/types/system/setting';
import { storedNow } from '../utils/time/storedTime';
import { CHANGE_TIME } from './changeTimes';
import { StoredTables } from './StoredTables';
import { DEFAULT_CHANGE_TIME, insertDefaultSettings } from './schema';
import { readSettingsImport } from './settingsImport';
import { isValidSettingValue, parseSettingValue, stringifySettingValue } from './settingValue';

type StoredSetting = Omit<SettingRecord, 'value'> & { readonly value: string };

export const SETTING_GROUPS = {
  theme: ['theme', 'customThemeColor'],
  window: ['window_width', 'window_height', 'window_x', 'window_y'],
  editor: ['auto_save', 'auto_save_interval'],
} as const;

const ABSENT_UNTIL_NEXT_START = [...SETTING_GROUPS.window, 'userAvatar', 'mcpEnabled'];

/** The program's configuration: typed values by key. */
export class SettingDAO extends StoredTables {
  get(key: string): SettingRecord | null {
    const row = this.prepare<StoredSetting>('SELECT * FROM settings WHERE key = ?').get(key);
    return row ? readRow(row) : null;
  }

  /** Keys without a row are absent from the answer. */
  getMultiple(keys: readonly string[]): SettingRecords {
    return this.select('WHERE key IN (SELECT value FROM json_each(?))', JSON.stringify(keys));
  }

  getAll(): SettingRecords {
    return this.select();
  }

  /** Replaces the whole row: a description that is not given again is gone, and `created_at` starts anew. */
  set(
    key: string,
    value: SettingValue,
    type: SettingType = 'string',
    description = '',
  ): SettingRecord | null {
    this.prepare(
      `REPLACE INTO settings (key, value, type, description, updated_at)
       VALUES (@key, @value, @type, @description,
               ifnull((SELECT ${CHANGE_TIME} FROM settings WHERE key = @key), @now))`,
    ).run({ key, value: stringifySettingValue(value, type), type, description, now: storedNow() });
    return this.get(key);
  }

  /** For a value that the program wrote unasked: it gives way to whatever another device has. */
  markAsDefault(key: string): void {
    this.prepare('UPDATE settings SET updated_at = ? WHERE key = ?').run(DEFAULT_CHANGE_TIME, key);
  }

  /** Writes all or nothing. */
  setMultiple(settings: Readonly<Record<string, TypedSetting>>): SettingRecords {
    return this.manager.transaction(() => {
      for (const [key, { value, type, description }] of Object.entries(settings)) {
        this.set(key, value, type || 'string', description || '');
      }
      return this.getMultiple(Object.keys(settings));
    })();
  }

  /** Whether there was something to delete. */
  delete(key: string): boolean {
    return this.prepare('DELETE FROM settings WHERE key = ?').run(key).changes > 0;
  }

  deleteMultiple(keys: readonly string[]): void {
    this.prepare('DELETE FROM settings WHERE key IN (SELECT value FROM json_each(?))').run(
      JSON.stringify(keys),
    );
  }

  exists(key: string): boolean {
    return this.getType(key) !== null;
  }

  getType(key: string): SettingType | null {
    return this.get(key)?.type ?? null;
  }

  /** Looks in keys and descriptions. "%" and "_" are wildcards. */
  search(query: string): SettingRecords {
    const pattern = `%${query}%`;
    return this.select('WHERE key LIKE ? OR description LIKE ?', pattern, pattern);
  }

  getByType(type: SettingType): SettingRecords {
    return this.select('WHERE type = ?', type);
  }

  getStats(): Omit<SettingsStats, 'cacheSize'> {
    const byType = this.prepare<SettingsStats['byType'][number]>(
      'SELECT type, count(*) AS count FROM settings GROUP BY type ORDER BY count DESC, type',
    ).all();
    return { total: byType.reduce((total, { count }) => total + count, 0), byType };
  }

  /** Deletes every setting, those of the services too. What only the program's start needs gets its default there. */
  resetToDefaults(): SettingRecords {
    return this.manager.transaction(() => {
      this.prepare('DELETE FROM settings').run();
      // This is the user's choice, and it reaches the other devices as one.
      insertDefaultSettings(this.manager.getDatabase(), storedNow());
      this.deleteMultiple(ABSENT_UNTIL_NEXT_START);
      return this.getAll();
    })();
  }

  /** Secrets leave as they are stored: encrypted. */
  export(): SettingsExport {
    const settings = Object.entries(this.getAll()).map(
      ([key, { value, type, description }]) => [key, { value, type, description }] as const,
    );
    return {
      version: '1.0.0',
      timestamp: new Date().toISOString(),
      settings: Object.fromEntries(settings),
    };
  }

  /** Settings that are not in the data stay as they are. */
  import(data: SettingsImport): SettingRecords {
    return this.setMultiple(readSettingsImport(data));
  }

  getWindowSettings(): SettingRecords {
    return this.getMultiple(SETTING_GROUPS.window);
  }

  getThemeSettings(): SettingRecords {
    return this.getMultiple(SETTING_GROUPS.theme);
  }

  getEditorSettings(): SettingRecords {
    return this.getMultiple(SETTING_GROUPS.editor);
  }

  parseValue(text: string, type: SettingType): SettingValue {
    return parseSettingValue(text, type);
  }

  stringifyValue(value: unknown, type: SettingType): string {
    return stringifySettingValue(value, type);
  }

  validateValue(value: unknown, type: SettingType): boolean {
    return isValidSettingValue(value, type);
  }

  private select(condition = '', ...args: string[]): SettingRecords {
    const rows = this.prepare<StoredSetting>(`SELECT * FROM settings ${condition} ORDER BY key`);
    return Object.fromEntries(rows.all(...args).map((row) => [row.key, readRow(row)]));
  }
}

function readRow(row: StoredSetting): SettingRecord {
  return { ...row, value: parseSettingValue(row.value, row.type) };
}
