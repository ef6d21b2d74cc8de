/*
 * Keeps named values in memory and stores them together as one JSON object in a single setting.
 * The constructor loads them; `set` and `delete` change only memory, until `save` writes the
 * changes or `load` drops them.
 */
import { isDeepStrictEqual } from 'node:util';
import { isRecord } from '../../../common/isRecord';
import type { SettingDAO } from '../../dao/SettingDAO';
import { jsonOrNothing } from '../../utils/jsonOrNothing';
import { readText } from './storedSettings';

/** Records by their names, kept in a setting. */
export class StoredMap<Value> {
  private readonly values = new Map<string, Value>();
  private isSaved = true;

  constructor(
    private readonly settings: SettingDAO,
    private readonly settingKey: string,
    private readonly isValue: (value: unknown) => value is Value,
  ) {
    this.load();
  }

  get(name: string): Value | undefined {
    return this.values.get(name);
  }

  entries(): (readonly [name: string, value: Value])[] {
    return [...this.values];
  }

  set(name: string, value: Value): void {
    // An equal value leaves the map as saved, so the next `save` needn't write.
    if (isDeepStrictEqual(this.values.get(name), value)) return;
    this.values.set(name, value);
    this.isSaved = false;
  }

  delete(name: string): void {
    if (this.values.delete(name)) this.isSaved = false;
  }

  /** Goes back to what is stored. */
  load(): void {
    this.values.clear();
    const stored = jsonOrNothing(readText(this.settings, this.settingKey) ?? '');
    for (const [name, value] of Object.entries(isRecord(stored) ? stored : {})) {
      // A value that fails the check is left out here, and goes from the setting with the next
      // write.
      if (this.isValue(value)) this.values.set(name, value);
    }
    this.isSaved = true;
  }

  /** Only after a change: with thousands of records it takes a while. */
  save(): void {
    if (this.isSaved) return;
    try {
      this.settings.set(this.settingKey, JSON.stringify(Object.fromEntries(this.values)));
      // Not reached when the write fails, so a later `save` tries again.
      this.isSaved = true;
    } catch (error) {
      console.error(`保存 ${this.settingKey} 失败:`, error);
    }
  }
}
