/*
 * Draws a plugin's icon by its name, with the graph icon for null and for unknown names.
 */
import { ZezarGraphIcon } from '../../icons/appIcons';
import { PLUGIN_ICONS } from '../../icons/pluginIconTable';

const ICONS = new Map(Object.entries(PLUGIN_ICONS));

export function PluginViewIcon({ name }: { readonly name: string | null }) {
  const Icon = ICONS.get(name ?? '') ?? ZezarGraphIcon;
  return <Icon />;
}
