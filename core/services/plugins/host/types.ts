import type { PluginSnapshot } from '../../../../common/types/plugins/plugin';
import type { StoreEvent } from '../../../../common/types/plugins/pluginStore';
import type { InstalledPlugin } from '../packages/InstalledPlugins';

/** How the pages learn what has happened to a plugin. */
export interface Announcer {
  emit(event: StoreEvent): void;
  snapshot(plugin: InstalledPlugin): PluginSnapshot;
}
