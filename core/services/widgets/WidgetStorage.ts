import type { PluginStorageDAO } from '../../dao/PluginStorageDAO';
import { jsonOrNothing } from '../../utils/jsonOrNothing';

const OWNER_PREFIX = 'widget:';

interface StoredValue {
  readonly widgetId: string;
  /** What follows the prefix that was asked for. */
  readonly name: string;
  readonly value: unknown;
}

/** What a widget has on this computer alone: approvals, quotas, reminders and the state of its interface. */
export class WidgetStorage {
  constructor(private readonly rows: PluginStorageDAO) {}

  /** A text that is no JSON reads like a missing one. */
  get(widgetId: string, key: string, fallback: unknown = null): unknown {
    const value = jsonOrNothing(this.rows.get(OWNER_PREFIX + widgetId, key) ?? '');
    return value === undefined ? fallback : value;
  }

  /** Null removes the key. */
  set(widgetId: string, key: string, value: unknown): void {
    if (value === null || value === undefined) this.rows.remove(OWNER_PREFIX + widgetId, key);
    else this.rows.set(OWNER_PREFIX + widgetId, key, JSON.stringify(value));
  }

  /** Of all widgets. */
  findByPrefix(prefix: string): StoredValue[] {
    return this.rows.findByPrefixes(OWNER_PREFIX, prefix).map(({ owner, key, value }) => ({
      widgetId: owner.slice(OWNER_PREFIX.length),
      name: key.slice(prefix.length),
      value: jsonOrNothing(value ?? ''),
    }));
  }
}
