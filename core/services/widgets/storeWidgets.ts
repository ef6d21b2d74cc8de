import { readFileSync } from 'node:fs';
import { errorMessage } from '../../../common/errorMessage';
import type { RegistryEntry } from '../../../common/types/plugins/pluginStore';
import type { WidgetItem, WidgetManifest } from '../../../common/types/widgets/widget';
import type { StoreWidgetEntry } from '../../../common/types/widgets/widgetSummary';
import type { WidgetDAO } from '../../dao/WidgetDAO';
import { parseManifest } from './manifest';
import type { NewWidget, StoredWidgets } from './StoredWidgets';

const FROM_STORE = /^从商店(添加|更新)「/;

/** Finds the document of a store entry. */
export type PathResolver = (entry: RegistryEntry) => string;

/** An entry whose file can't be read is listed with what the registry says. `widgets` come oldest first. */
export function describeStoreEntry(
  entry: RegistryEntry,
  resolvePath: PathResolver,
  widgets: readonly WidgetItem[],
): StoreWidgetEntry {
  const manifest = readManifest(entry, resolvePath);
  const added = widgets.findLast(({ storeId }) => storeId === entry.id);
  return {
    id: entry.id,
    name: entry.name || manifest?.name || '',
    description: entry.description || manifest?.description || '',
    help: manifest?.help ?? '',
    icon: manifest?.icon ?? '',
    version: entry.version || '1.0.0',
    author: entry.author ?? null,
    categories: Array.isArray(entry.categories) ? entry.categories : [],
    tags: Array.isArray(entry.tags) ? entry.tags : [],
    permissions: manifest?.permissions ?? [],
    sizes: manifest?.sizes ?? [],
    installed: added !== undefined,
    widgetId: added?.id ?? null,
  };
}

export function readStoreCode(entry: RegistryEntry, resolvePath: PathResolver): string {
  return readFileSync(resolvePath(entry), 'utf8');
}

export function toNewWidget(entry: RegistryEntry, resolvePath: PathResolver): NewWidget {
  const code = readStoreCode(entry, resolvePath);
  return {
    code,
    source: 'store',
    storeId: entry.id,
    trusted: entry.trusted !== false,
    versionNote: `从商店添加「${entry.name || parseManifest(code).manifest.name}」`,
  };
}

/**
 * Brings the widgets that were added earlier up to date with the program. What the user or the assistant has changed stays as it
 * is, and what came from another computer follows that one.
 */
export function updateFromStore(
  entries: readonly RegistryEntry[],
  resolvePath: PathResolver,
  { dao, widgets }: { readonly dao: WidgetDAO; readonly widgets: StoredWidgets },
): void {
  const present = dao.listWidgets(); // once, as each comes with its code
  for (const entry of entries.filter(({ trusted }) => trusted !== false)) {
    const added = present.filter(({ id, storeId, code }) => {
      const latest = storeId === entry.id && dao.getVersion(id, dao.latestVersion(id));
      return latest && latest.code === code && FROM_STORE.test(latest.note);
    });
    if (added.length === 0) continue;
    const code = readStoreCode(entry, resolvePath);
    for (const widget of added.filter((candidate) => candidate.code !== code)) {
      widgets.updateCode(widget.id, code, `从商店更新「${widget.name}」`);
    }
  }
}

function readManifest(entry: RegistryEntry, resolvePath: PathResolver): WidgetManifest | undefined {
  try {
    return parseManifest(readStoreCode(entry, resolvePath)).manifest;
  } catch (error) {
    console.warn(`[Widget] 无法读取商店组件 ${entry.id}:`, errorMessage(error));
    return undefined;
  }
}
