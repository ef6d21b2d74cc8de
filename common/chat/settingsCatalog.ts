import entries from './settingsCatalog.json';

/** The page's main store, the page's preferences, or the settings table. */
const STORES = ['app', 'prefs', 'database'] as const;
const TYPES = ['boolean', 'integer'] as const;

export interface CatalogSetting {
  readonly key: string;
  readonly label: string;
  readonly store: (typeof STORES)[number];
  /** The values of a choice, each with its label. A choice has no `type`. */
  readonly options?: Readonly<Record<string, string | undefined>>;
  readonly type?: (typeof TYPES)[number];
  readonly min?: number;
  readonly max?: number;
  /** What holds while the settings table lacks the key. */
  readonly default?: boolean | number;
}

/** All that the assistant may change: local preferences, never a key or a connection. */
export const SETTINGS_CATALOG: readonly CatalogSetting[] = entries.map((entry) => {
  const store = STORES.find((known) => known === entry.store);
  if (!store) throw new Error(`The setting ${entry.key} names an unknown store`);
  return { ...entry, store, type: TYPES.find((known) => known === entry.type) };
});

export function findCatalogSetting(key: unknown): CatalogSetting | undefined {
  return SETTINGS_CATALOG.find((setting) => setting.key === key);
}
