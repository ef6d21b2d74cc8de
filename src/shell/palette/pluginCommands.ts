/*
 * Turns the commands that plugins offer into palette commands and leaves out the hidden ones.
 * Unlike the built-in ones, they close the palette only after they have succeeded.
 */
import type { OfferedCommand } from '../../store/main/pluginStore';
import { renderPluginCommandIcon } from '../../ui/renderPluginCommandIcon';
import { runPluginCommand } from '../runPluginCommand';
import type { PaletteCommand } from './paletteCommand';

export function listPluginCommands(commands: readonly OfferedCommand[]): readonly PaletteCommand[] {
  return commands.filter(({ hidden }) => !hidden).map(toPaletteCommand);
}

function toPaletteCommand(plugin: OfferedCommand): PaletteCommand {
  const { pluginId, commandId, shortcut, shortcutBinding } = plugin;
  // In an object the current key goes before the default, and an empty one is skipped: a lone
  // default of Alt+R gives Alt+R.
  const declaredKey = typeof shortcut === 'string' ? shortcut : shortcut?.current || shortcut?.default;
  return {
    id: `plugin-${pluginId}-${commandId}`,
    title: plugin.title || commandId,
    description: plugin.description || `来自插件: ${plugin.pluginName || pluginId}`,
    category: '插件',
    icon: renderPluginCommandIcon(plugin),
    // A bound key goes before the declared one; the table passed in is not consulted.
    findKey: () => shortcutBinding?.currentKey || declaredKey,
    run: async (close) => {
      if (await runPluginCommand(plugin)) close();
    },
  };
}
