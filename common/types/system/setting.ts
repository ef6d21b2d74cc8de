import type { StoredTime } from '../stored';

/** Settings are stored as text and read back by their type. */
export type SettingType = 'string' | 'number' | 'boolean' | 'json' | 'array' | 'object';

/** A text, number or flag, a list or a record. */
export type SettingValue = string | number | boolean | object | null;

export interface SettingRecord {
  readonly key: string;
  readonly value: SettingValue;
  readonly type: SettingType;
  readonly description: string;
  readonly created_at: StoredTime;
  readonly updated_at: StoredTime;
}

/** Values by key. A setting that was never stored is absent. */
export type SettingValues = Readonly<Record<string, SettingValue>>;

export type SettingRecords = Readonly<Record<string, SettingRecord>>;

/** A value with its type; without a type it is a text. */
export interface TypedSetting {
  readonly value: SettingValue;
  readonly type?: SettingType;
  readonly description?: string;
}

export interface SettingsStats {
  readonly total: number;
  readonly byType: readonly { readonly type: SettingType; readonly count: number }[];
  readonly cacheSize: number;
}

export interface SettingsExport {
  readonly version: string;
  /** ISO 8601. */
  readonly timestamp: string;
  readonly settings: Readonly<Record<string, Required<TypedSetting>>>;
}

export interface SettingsImport {
  readonly settings: Readonly<Record<string, TypedSetting>>;
}

export interface SettingChange {
  readonly key: string;
  readonly value: SettingValue;
  /** Absent when the value was not known before. */
  readonly oldValue?: SettingValue;
}
