import { isDeepStrictEqual } from 'node:util';
import type { SettingValue } from '../../../../common/types/system/setting';
import type { SettingRow, SyncDAO } from '../../../dao/SyncDAO';
import { DEFAULT_CHANGE_TIME } from '../../../dao/schema';
import * as stored from '../../../dao/settingValue';
import { storedNow } from '../../../utils/time/storedTime';
import type { SettingsData, SettingsWithTimestamps } from '../records';
import { isSharedSetting } from './syncableSettings';
import { parseTimestamp, toSQLiteDateTime } from './times';

export interface MergeCounts {
  readonly updated: number;
  readonly skipped: number;
}

const NEVER_CHOSEN = parseTimestamp(DEFAULT_CHANGE_TIME);

/** The settings that all devices share. The others are neither read nor written. */
export class SyncedSettings {
  constructor(private readonly syncDAO: SyncDAO) {}

  getAll(): SettingsWithTimestamps {
    const rows = this.syncDAO.listSettings().filter(({ key, value }) => isSharedSetting(key, value));
    return {
      values: Object.fromEntries(rows.map((row) => [row.key, parseSettingValue(row)])),
      timestamps: Object.fromEntries(rows.map((row) => [row.key, parseTimestamp(row.updated_at)])),
    };
  }

  overwrite(values: SettingsData): void {
    for (const [key, value] of Object.entries(values)) {
      if (isSharedSetting(key, value)) this.write(key, value, storedNow());
    }
  }

  merge({ values, timestamps }: SettingsWithTimestamps): MergeCounts {
    const localTimes = new Map(
      this.syncDAO.listSettings().map((row) => [row.key, parseTimestamp(row.updated_at)]),
    );
    const all = Object.entries(values);
    const winners = all.filter(
      ([key, value]) => isSharedSetting(key, value) && wins(timestamps[key] ?? 0, localTimes.get(key) ?? 0),
    );
    for (const [key, value] of winners) this.write(key, value, toSQLiteDateTime(timestamps[key]) ?? null);
    return { updated: winners.length, skipped: all.length - winners.length };
  }

  /** Of two values chosen in the same second neither is the later one. The one here is made so, and goes up next. */
  breakTies({ values, timestamps }: SettingsWithTimestamps): void {
    for (const row of this.syncDAO.listSettings()) {
      const time = parseTimestamp(row.updated_at);
      const isTie = Object.hasOwn(values, row.key) && timestamps[row.key] === time && time > NEVER_CHOSEN;
      if (!isTie || !isSharedSetting(row.key, row.value)) continue;
      if (isDeepStrictEqual(values[row.key], parseSettingValue(row))) continue;
      this.syncDAO.writeSetting({ ...row, updated_at: toSQLiteDateTime(time + 1000) ?? null });
    }
  }

  private write(key: string, value: SettingValue, updated_at: SettingRow['updated_at']): void {
    this.syncDAO.writeSetting({ key, ...serializeSettingValue(value), updated_at });
  }
}

/** Defaults differ between computers, the language for one. Were each to keep its own, they would never agree. */
function wins(cloudTime: number, localTime: number): boolean {
  return cloudTime > localTime || (cloudTime === NEVER_CHOSEN && localTime === NEVER_CHOSEN);
}

function serializeSettingValue(value: SettingValue): Pick<SettingRow, 'value' | 'type'> {
  if (typeof value === 'object') return { value: JSON.stringify(value), type: 'json' };
  if (typeof value === 'number') return { value: String(value), type: 'number' };
  return { value: String(value), type: typeof value === 'boolean' ? 'boolean' : 'string' };
}

/** A damaged value travels as its text, not as an empty record that would take the place of a sound one. */
function parseSettingValue({ key, value, type }: SettingRow): SettingValue {
  if (stored.isValidSettingValue(value, type) || !['json', 'object', 'array'].includes(type)) {
    return stored.parseSettingValue(value, type);
  }
  console.warn(`[StorageAdapter] 解析设置失败: ${key}`);
  return type === 'array' ? [] : value;
}
