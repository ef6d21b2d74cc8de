/*
 * Defines what is known about a store entry and turns it into values ready to show. Apart from the
 * id nearly everything may be missing, and categories and permissions come in two shapes, so the
 * helpers settle fallbacks and shapes once for the components that call them. They keep no state
 * and leave their input unchanged. Searching builds on the category helper, while the shown name
 * and the built-in check share one pattern.
 */
import { inOneLine } from '../../../common/cutText';

interface EntryManifest {
  readonly name?: string;
  readonly description?: string;
  readonly version?: string;
  readonly minAppVersion?: string;
  readonly builtin?: boolean;
}

interface EntryCommand {
  readonly id: string;
  readonly title?: string | null;
  readonly description?: string | null;
  readonly hidden?: boolean;
}

/** A plugin or a widget, as far as the store's cards read it. */
export interface StoreEntry {
  readonly id: string;
  readonly name?: string;
  readonly description?: string;
  readonly shortDescription?: string;
  readonly version?: string;
  readonly author?: { readonly name?: string } | null;
  /** The address of a picture. */
  readonly icon?: string | null;
  readonly categories?: string | readonly string[];
  /**
   * Either a list of ids, or a map from id to whether it is granted.
   */
  readonly permissions?: readonly string[] | Readonly<Record<string, unknown>>;
  readonly commands?: readonly EntryCommand[];
  readonly installed?: boolean;
  readonly enabled?: boolean;
  readonly lastError?: string | null;
  readonly sourceType?: string;
  readonly sourceLabel?: string;
  readonly builtin?: boolean;
  readonly manifest?: EntryManifest;
}

export type PendingStoreAction = 'install' | 'uninstall' | 'toggle';

/** What the usual buttons of a card and of its drawer do. */
export interface EntryHandlers {
  readonly pendingAction?: PendingStoreAction | null;
  readonly onInstall?: (id: string) => void;
  readonly onEnableToggle?: (id: string, isEnabled: boolean) => void;
  readonly onUninstall?: (id: string) => void;
}

/**
 * Anchored at the end, so 'Graph  (BUILT-IN) ' loses its mark but '(Built-in) tools' stays whole.
 * Without a `g` flag `test` remembers no position, and the shared pattern gives the same answer on
 * every call.
 */
const BUILT_IN_MARK = /\s*\(built-in\)\s*$/i;

export function pluginCategories(entry: StoreEntry | null | undefined): readonly string[] {
  const categories = entry?.categories;
  // An empty string means no category, not one with a blank name.
  if (typeof categories === 'string') return categories ? [categories] : [];
  return Array.isArray(categories) ? categories : [];
}

export function pluginPermissionList(permissions: StoreEntry['permissions'] | null): readonly string[] {
  if (Array.isArray(permissions)) return permissions;
  // Any truthy value counts as granted: { 'notes:write': true, 'tags:read': false } gives
  // ['notes:write'].
  return Object.entries(permissions ?? {}).flatMap(([id, isGranted]) => (isGranted ? [id] : []));
}

export function filterPlugins<Entry extends StoreEntry>(
  entries: readonly Entry[] | null | undefined,
  { search = '', category }: { readonly search?: string; readonly category?: string },
): readonly Entry[] {
  const query = search.toLowerCase();
  return (entries ?? []).filter((entry) => {
    // An empty or missing category lets everything through, just as 'all' does.
    if (category && category !== 'all' && !pluginCategories(entry).includes(category)) return false;
    // `join` writes missing fields as nothing, so they can't match. The fields form one text,
    // which is why 'habit daily' finds the name 'Habit' followed by the description 'Daily marks'.
    // An empty query is part of any text.
    return [entry.name, entry.description, entry.author?.name].join(' ').toLowerCase().includes(query);
  });
}

export function pluginDisplayName({ name, manifest, id }: StoreEntry): string {
  // `||` passes over empty names as well as missing ones. The mark is cut off last, after the
  // fallback is chosen.
  return inOneLine(String(name || manifest?.name || id || '未知插件')).replace(BUILT_IN_MARK, '');
}

export function isBuiltinPlugin({ builtin, manifest, name }: StoreEntry): boolean {
  // A flag on the entry or on its manifest is enough. Only without one does the mark in the name
  // decide.
  return Boolean(builtin || manifest?.builtin) || BUILT_IN_MARK.test(manifest?.name || name || '');
}

export function describeEntry({ shortDescription, description, manifest }: StoreEntry): string | undefined {
  const text = shortDescription || description || manifest?.description;
  // The result may be undefined or empty, so a caller that needs some text brings its own.
  return text && inOneLine(text, 1000);
}

export function entryVersion({ manifest, version }: StoreEntry): string | undefined {
  return manifest?.version || version;
}
