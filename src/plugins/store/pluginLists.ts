/*
 * Holds what is known of plugins as plain data and derives from it what is drawn.
 * `applyStoreEvent` carries an event into the market and installed lists and leaves the local one
 * to the next scan. `describeInstalled` and `findSelectedEntry` then bring entries of different
 * lists into one shape. The functions return new objects and never alter their arguments, as an
 * updater of React state must.
 */
import type { PluginCommand, PluginSnapshotWithIcon } from '../../../common/types/plugins/plugin';
import type { AvailablePlugin, LocalPlugin, StoreEvent } from '../../../common/types/plugins/pluginStore';
import type { StoreEntry } from '../../ui/storeCards/storeEntries';

type MarketPlugin = AvailablePlugin & Pick<StoreEntry, 'lastError'>;

export interface PluginLists {
  readonly market: readonly MarketPlugin[];
  readonly installed: readonly PluginSnapshotWithIcon[];
  readonly local: readonly LocalPlugin[];
}

/**
 * Only these types let the event's snapshot replace an installed entry or add one. A market entry
 * is less strict and takes over the snapshot of any event but `uninstalled`.
 */
const REPLACING_EVENTS: readonly StoreEvent['type'][] = [
  'installed',
  'ready',
  'enabled',
  'disabled',
  'error',
];

/** The lists after something has happened to a plugin. The same event twice changes nothing more. */
export function applyStoreEvent(lists: PluginLists, event: StoreEvent): PluginLists {
  // Returning the same object tells React that nothing has changed.
  if (!event?.pluginId) return lists;
  return {
    ...lists,
    market: lists.market.map((entry) => (entry.id === event.pluginId ? applyToMarket(entry, event) : entry)),
    installed: applyToInstalled(lists.installed, event),
  };
}

function applyToMarket(entry: MarketPlugin, event: StoreEvent): MarketPlugin {
  if (event.type === 'uninstalled') {
    return { ...entry, installed: false, enabled: false, installedVersion: null, lastError: null };
  }
  // Without a snapshot nothing is known of the plugin's state, so at most the commands change.
  if (!('plugin' in event) || !event.plugin)
    return { ...entry, commands: applyToCommands(entry.commands, event) };
  // The default steps in only for `undefined`; an empty array from the snapshot does clear the
  // commands.
  const { enabled, installedVersion, lastError, commands = entry.commands } = event.plugin;
  return { ...entry, installed: true, enabled, installedVersion, lastError: lastError || null, commands };
}

function applyToInstalled(entries: PluginLists['installed'], event: StoreEvent): PluginLists['installed'] {
  if (event.type === 'uninstalled') return entries.filter(({ id }) => id !== event.pluginId);
  // An unknown plugin gives -1 and so no `known`. This must be checked before `with`, which counts
  // -1 from the end and would overwrite the last entry.
  const index = entries.findIndex(({ id }) => id === event.pluginId);
  const known = entries[index];
  if (REPLACING_EVENTS.includes(event.type) && 'plugin' in event && event.plugin) {
    // Only `installed` may bring a new icon; after an `error` event, say, the known one stays.
    const icon = (event.type === 'installed' && event.plugin.icon) || known?.icon || null;
    const entry = { ...event.plugin, icon };
    return known ? entries.with(index, entry) : [...entries, entry];
  }
  return known
    ? entries.with(index, { ...known, commands: applyToCommands(known.commands, event) })
    : entries;
}

function applyToCommands(commands: readonly PluginCommand[], event: StoreEvent): readonly PluginCommand[] {
  if (event.type === 'command-unregistered') return commands.filter(({ id }) => id !== event.commandId);
  // A command whose id is already there is kept as it is, which makes a repeated event harmless.
  if (event.type !== 'command-registered' || commands.some(({ id }) => id === event.command.id))
    return commands;
  return [...commands, event.command];
}

/** Cards and filters read at the top what an installed plugin has only in its manifest. */
export function describeInstalled(plugin: PluginSnapshotWithIcon): StoreEntry {
  const { name, description, shortDescription, author, categories } = plugin.manifest;
  return {
    ...plugin,
    name: name || plugin.id,
    description,
    shortDescription,
    author,
    categories,
    installed: true,
  };
}

/** What the drawer shows of a plugin, from whichever lists know it. */
export function findSelectedEntry(lists: PluginLists, pluginId: string | null): StoreEntry | undefined {
  const isMeant = ({ id }: StoreEntry) => id === pluginId;
  const market = lists.market.find(isMeant);
  const installed = lists.installed.find(isMeant);
  const local = lists.local.find(isMeant);
  if (local) {
    // The folders were scanned earlier: only the installed list follows what has happened since.
    const { enabled = false, lastError, commands = [] } = installed ?? {};
    return { ...local, installed: installed !== undefined, enabled, lastError, commands };
  }
  // The installed list outranks the market's own flags. A plugin that no list knows gives
  // `undefined`.
  if (!installed) return market && { ...market, installed: false, enabled: false };
  if (!market) return describeInstalled(installed);
  // State and version come from the installed entry, name and description from the market first.
  return {
    ...market,
    ...installed,
    installed: true,
    icon: installed.icon || market.icon,
    name: market.name || installed.manifest.name,
    description: market.description || installed.manifest.description,
  };
}
