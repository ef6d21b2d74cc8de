/*
 * Holds in the main store what the user looks for among plugins and widgets, and the commands that
 * plugins offer while they are on. Filter changes run through one local function, which merges
 * them into the present filters together with whatever else must change in the same step. Commands
 * arrive as a whole list, one by one, or by asking the core for the installed plugins and
 * flattening their commands into one list. Plugin id and command id together tell one entry from
 * another. Lists pass an array check before they are stored, since callers may hand over anything.
 */
import type {
  PluginCommand,
  PluginManifest,
  PluginSnapshotWithIcon,
} from '../../../common/types/plugins/plugin';
import { listInstalledPlugins } from '../../api/plugins';
import type { Navigation } from './navigation';
import type { Slice } from './slice';

interface PluginStoreFilters {
  readonly type: 'plugin' | 'widget';
  /** "market", "local" and so on. */
  readonly tab: string;
  readonly category: string;
  readonly search: string;
}

/** A command of a plugin that is on, as lists offer it. */
export interface OfferedCommand
  extends Pick<PluginCommand, 'title' | 'description' | 'icon' | 'hidden' | 'surfaces' | 'shortcutBinding'> {
  readonly pluginId: string;
  readonly pluginName: string;
  readonly commandId: string;
  /**
   * Null, and not undefined, when the command has none.
   */
  readonly shortcut: PluginCommand['shortcut'] | null;
  /** As the core sent it. */
  readonly raw: PluginCommand;
}

/** The screen on which plugins and widgets are found, and the commands of those that are on. */
export interface PluginStoreSlice {
  readonly pluginStoreFilters: PluginStoreFilters;
  readonly pluginStoreSelectedPluginId: string | null;
  readonly pluginStoreCategories: readonly string[];
  readonly pluginCommands: readonly OfferedCommand[];

  openPluginStore(target?: Partial<Pick<PluginStoreFilters, 'type' | 'tab'>>): void;
  /** Starts again with all categories; widgets have no "local" tab. */
  setPluginStoreType(type: string): void;
  setPluginStoreTab(tab?: string | null): void;
  setPluginStoreCategory(category?: string | null): void;
  setPluginStoreSearch(search?: string | null): void;
  setPluginStoreFilters(filters: Partial<PluginStoreFilters>): void;
  setPluginStoreSelectedPluginId(pluginId?: string | null): void;
  setPluginStoreCategories(categories: readonly string[]): void;

  setPluginCommands(commands: readonly OfferedCommand[]): void;
  /** Lays a command over the one that is known under its ids, or adds it. */
  addPluginCommand(command: OfferedCommand): void;
  removePluginCommand(pluginId: string, commandId: string): void;
  refreshPluginCommands(): Promise<readonly OfferedCommand[]>;
}

export const createPluginStore: Slice<PluginStoreSlice, Pick<Navigation, 'currentView'>> = (set, get) => {
  // Merges inside the updater, so filters that are left out keep their latest values. The others
  // go into the same update, so no subscriber sees new filters next to a selection that should be
  // gone.
  const filter = (
    filters: Partial<PluginStoreFilters>,
    others: Partial<PluginStoreSlice & Pick<Navigation, 'currentView'>> = {},
  ) =>
    set(({ pluginStoreFilters }) => ({
      ...others,
      pluginStoreFilters: { ...pluginStoreFilters, ...filters },
    }));

  return {
    pluginStoreFilters: { type: 'plugin', tab: 'market', category: 'all', search: '' },
    pluginStoreSelectedPluginId: null,
    pluginStoreCategories: [],
    pluginCommands: [],

    // Category and selection start afresh, but the search text stays. The default for the whole
    // target lets callers leave it out.
    openPluginStore: ({ type = 'plugin', tab = 'market' } = {}) =>
      filter({ type, tab, category: 'all' }, { currentView: 'plugins', pluginStoreSelectedPluginId: null }),
    setPluginStoreType: (type) => {
      const { tab } = get().pluginStoreFilters;
      // Whatever is not exactly "widget" counts as "plugin", so the stored type stays one of the
      // two.
      const isWidget = type === 'widget';
      // From the tab "local", a change to "widget" leads to "market", while a change to "plugin"
      // stays on "local".
      filter(
        {
          type: isWidget ? 'widget' : 'plugin',
          tab: isWidget && tab === 'local' ? 'market' : tab,
          category: 'all',
        },
        { pluginStoreSelectedPluginId: null },
      );
    },
    // Null and undefined bring back the default, here and in the next two, while an empty string
    // is kept as it is.
    setPluginStoreTab: (tab) => filter({ tab: tab ?? 'market' }),
    setPluginStoreCategory: (category) => filter({ category: category ?? 'all' }),
    setPluginStoreSearch: (search) => filter({ search: search ?? '' }),
    setPluginStoreFilters: (filters) => filter(filters),
    setPluginStoreSelectedPluginId: (pluginId) => set({ pluginStoreSelectedPluginId: pluginId ?? null }),
    setPluginStoreCategories: (categories) => set({ pluginStoreCategories: toList(categories) }),

    setPluginCommands: (commands) => set({ pluginCommands: toList(commands) }),
    addPluginCommand: (command) => {
      // Without both ids the entry could not be found again to change or remove it.
      if (!command?.pluginId || !command.commandId) return;
      const commands = get().pluginCommands;
      const known = commands.findIndex((other) => isCommand(other, command.pluginId, command.commandId));
      // A known command keeps its place in the list, and fields that the new one lacks keep their
      // old values. Both ways build a new array, so readers of the present one are not disturbed.
      set({
        pluginCommands:
          known === -1 ? [...commands, command] : commands.with(known, { ...commands[known], ...command }),
      });
    },
    removePluginCommand: (pluginId, commandId) => {
      if (!pluginId || !commandId) return;
      set(({ pluginCommands }) => ({
        pluginCommands: pluginCommands.filter((command) => !isCommand(command, pluginId, commandId)),
      }));
    },
    // A failed request does not reject: it is logged, and the empty list is both stored and
    // answered, so commands from before do not linger.
    refreshPluginCommands: async () => {
      let pluginCommands: readonly OfferedCommand[] = [];
      try {
        const plugins = toList(await listInstalledPlugins());
        // Plugins that are off drop out before their commands are read.
        pluginCommands = plugins.filter((plugin) => plugin.enabled).flatMap(listCommands);
      } catch (error) {
        console.error('Failed to refresh plugin commands:', error);
      }
      set({ pluginCommands });
      return pluginCommands;
    },
  };
};

function isCommand(command: OfferedCommand, pluginId: string, commandId: string): boolean {
  return command.pluginId === pluginId && command.commandId === commandId;
}

/**
 * A plugin whose commands are not an array adds nothing.
 */
function listCommands({ id: pluginId, manifest, commands }: PluginSnapshotWithIcon): OfferedCommand[] {
  return toList(commands).map((command) => toOfferedCommand(pluginId, manifest, command));
}

/**
 * Fills gaps with || rather than ??, so that empty strings count as missing too: the id "run" with
 * the title "" gives the title "run". A plugin without a name goes by its id.
 */
export function toOfferedCommand(
  pluginId: string,
  manifest: PluginManifest | undefined,
  command: PluginCommand,
): OfferedCommand {
  return {
    pluginId,
    pluginName: manifest?.name || pluginId,
    commandId: command.id,
    title: command.title || command.id,
    description: command.description || '',
    icon: command.icon || null,
    shortcut: command.shortcut || null,
    shortcutBinding: command.shortcutBinding || null,
    hidden: Boolean(command.hidden),
    surfaces: readSurfaces(command.surfaces),
    raw: command,
  };
}

/**
 * Trims texts and drops whatever is empty or no text: [' toolbar ', '', 3] becomes ['toolbar'].
 */
function readSurfaces(surfaces: unknown): string[] {
  return toList(surfaces)
    .map((surface) => (typeof surface === 'string' ? surface.trim() : ''))
    .filter((surface) => surface !== '');
}

/** Plugins reach these actions as well, and nothing checks what they pass. */
function toList<Item>(items: readonly Item[]): readonly Item[];
/**
 * For values that no type vouches for; the items come back as unknown, so the caller has to test
 * each one.
 */
function toList(items: unknown): readonly unknown[];
function toList(items: unknown): readonly unknown[] {
  return Array.isArray(items) ? items : [];
}
