import { executePluginCommand } from '../../api/plugins';
import type { OfferedCommand } from '../../store/main/pluginStore';
import { renderPluginCommandIcon } from '../../ui/renderPluginCommandIcon';
import type { PaletteCommand } from './paletteCommand';

export function listPluginCommands(commands: readonly OfferedCommand[]): readonly PaletteCommand[] {
  return commands.filter(({ hidden }) => !hidden).map(toPaletteCommand);
}

function toPaletteCommand(plugin: OfferedCommand): PaletteCommand {
  const { pluginId, commandId, shortcut, shortcutBinding } = plugin;
  const declaredKey = typeof shortcut === 'string' ? shortcut : shortcut?.current || shortcut?.default;
  return {
    id: `plugin-${pluginId}-${commandId}`,
    title: plugin.title || commandId,
    description: plugin.description || `来自插件: ${plugin.pluginName || pluginId}`,
    category: '插件',
    icon: renderPluginCommandIcon(plugin),
    findKey: () => shortcutBinding?.currentKey || declaredKey,
    run: async (close) => {
      try {
        await executePluginCommand(pluginId, commandId);
        close();
      } catch (error) {
        console.error('[CommandPalette] 执行插件命令失败:', error);
      }
    },
  };
}
