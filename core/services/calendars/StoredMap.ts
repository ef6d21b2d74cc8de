import { isRecord } from '../../../common/isRecord';
import type { SettingDAO } from '../../dao/SettingDAO';
import { jsonOrNothing } from '../../utils/jsonOrNothing';
import { readText } from './storedSettings';

/** A map that can be kept in a setting. */
export class StoredMap<Value> extends Map<string, Value> {
  constructor(
    private readonly settings: SettingDAO,
    private readonly settingKey: string,
    private readonly isValue: (value: unknown) => value is Value,
  ) {
    super();
    this.load();
  }

  /** Goes back to what is stored. */
  load(): void {
    this.clear();
    const stored = jsonOrNothing(readText(this.settings, this.settingKey) ?? '');
    for (const [key, value] of Object.entries(isRecord(stored) ? stored : {})) {
      if (this.isValue(value)) this.set(key, value);
    }
  }

  save(): void {
    try {
      this.settings.set(this.settingKey, JSON.stringify(Object.fromEntries(this)));
    } catch (error) {
      console.error(`保存 ${this.settingKey} 失败:`, error);
    }
  }
}
