import { isDeepStrictEqual } from 'node:util';
import type { SettingValue } from '../../../../common/types/system/setting';
import type { SettingRow, SyncDAO } from '../../../dao/SyncDAO';
import { DEFAULT_CHANGE_TIME } from '../../../dao/schema';
import * as stored from '../../../dao/settingValue';
import { storedNow } from '../../../utils/time/storedTime';
import type { Dated } from '../joinDated';
import type { SettingsData, SettingsWithTimestamps } from '../records';
import { isTable, joinSetting } from './joinSetting';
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

  /** The later change of each setting counts. Tables are joined, with what both sides last had of them. */
  merge({ values, timestamps }: SettingsWithTimestamps, agreed?: SettingsWithTimestamps): MergeCounts {
    const rows = new Map(this.syncDAO.listSettings().map((row) => [row.key, row]));
    const all = Object.entries(values);
    const winners = all.flatMap(([key, value]) => {
      if (!isSharedSetting(key, value)) return [];
      const row = rows.get(key);
      const local = { value: row && parseSettingValue(row), time: parseTimestamp(row?.updated_at) };
      const cloud = { value, time: timestamps[key] ?? 0 };
      const winner = choose(key, local, cloud, agreed);
      return winner ? [{ key, ...winner }] : [];
    });
    for (const { key, value, time } of winners) this.write(key, value, toSQLiteDateTime(time) ?? null);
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

/** Nothing where the value here stays. */
function choose(
  key: string,
  local: Dated<SettingValue | undefined>,
  cloud: Dated<SettingValue>,
  agreed?: SettingsWithTimestamps,
): Dated<SettingValue> | undefined {
  const [ours, theirs] = [local.value, cloud.value];
  if (!isTable(key, ours) || !isTable(key, theirs) || local.time <= NEVER_CHOSEN) {
    return wins(cloud.time, local.time) ? cloud : undefined;
  }
  const known = agreed && Object.hasOwn(agreed.values, key);
  const base = known ? { value: agreed.values[key], time: agreed.timestamps[key] ?? 0 } : undefined;
  const joined = joinSetting(key, base, [
    { value: ours, time: local.time },
    { value: theirs, time: cloud.time },
  ]);
  return joined.time === local.time && isDeepStrictEqual(joined.value, ours) ? undefined : joined;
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
