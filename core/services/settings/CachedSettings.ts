/*
 * Keeps settings by key in front of SettingDAO. read asks the database only for the keys it does
 * not hold, and read and readAll both add what they fetched to the map. After forget or clear, the
 * next read goes back to the database.
 */
import type { SettingRecords, SettingValue, SettingValues } from '../../../common/types/system/setting';
import type { SettingDAO } from '../../dao/SettingDAO';

/** The values in memory. What others write meanwhile is seen once everything is read afresh. */
export class CachedSettings {
  private values = new Map<string, SettingValue>();

  constructor(private readonly settingDAO: SettingDAO) {}

  get size(): number {
    return this.values.size;
  }

  has(key: string): boolean {
    return this.values.has(key);
  }

  /** Only what is in memory. */
  peek(keys: readonly string[] = [...this.values.keys()]): SettingValues {
    const known = keys.filter((key) => this.values.has(key));
    return Object.fromEntries(known.map((key) => [key, this.values.get(key) ?? null]));
  }

  read(keys: readonly string[]): SettingValues {
    const unknown = keys.filter((key) => !this.values.has(key));
    // A key that getMultiple does not return stays out of the map, so it is missing from the
    // result and asked for again next time.
    if (unknown.length > 0) this.keep(this.settingDAO.getMultiple(unknown));
    return this.peek(keys);
  }

  readAll(): SettingValues {
    const settings = this.settingDAO.getAll();
    this.keep(settings);
    return valuesOf(settings);
  }

  keep(settings: SettingRecords): void {
    for (const { key, value } of Object.values(settings)) this.values.set(key, value);
  }

  forget(keys: readonly string[]): void {
    for (const key of keys) this.values.delete(key);
  }

  clear(): void {
    this.values.clear();
  }

  reload(): void {
    // Replaces the map where readAll adds to it, so keys that are gone from the database disappear
    // here too. If getAll throws, the old values stay.
    this.values = new Map(Object.entries(valuesOf(this.settingDAO.getAll())));
  }
}

function valuesOf(settings: SettingRecords): SettingValues {
  return Object.fromEntries(Object.values(settings).map(({ key, value }) => [key, value]));
}
