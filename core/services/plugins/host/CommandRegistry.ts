/*
 * Keeps the commands that running plugins have registered and binds each to a shortcut through the
 * shortcut service. Registering and unregistering are queued for each plugin, and each change is
 * announced with a snapshot taken after the map was updated. A failing shortcut call is logged and
 * never stops the change of the command itself.
 */
import { Turns } from '../../../../common/Turns';
import type { PluginCommand } from '../../../../common/types/plugins/plugin';
import type { ShortcutService } from '../../shortcuts/ShortcutService';
import type { RegisteredCommand } from '../messages';
import type { InstalledPlugin } from '../packages/InstalledPlugins';
import type { Announcer } from './types';

export type CommandKeys = Pick<
  ShortcutService,
  'registerPluginCommand' | 'unregisterPluginCommand' | 'disablePluginCommands' | 'removePluginCommands'
>;

/** The commands of all plugins, with their keys. Two plugins may call theirs the same. */
export class CommandRegistry {
  /**
   * By plugin id, then by command id, so equal command ids of two plugins don't collide.
   */
  private readonly commands = new Map<string, Map<string, PluginCommand>>();
  /** Taking a key takes a moment, and a command must not arrive after its own removal. */
  private readonly turns = new Turns();

  constructor(
    private readonly keys: CommandKeys,
    private readonly announcer: Announcer,
  ) {}

  of(pluginId: string): PluginCommand[] {
    // A new array, which lets `unregisterAll` delete from the map while it loops.
    return [...(this.commands.get(pluginId)?.values() ?? [])];
  }

  register(plugin: InstalledPlugin, command: RegisteredCommand): Promise<void> {
    const { id: pluginId, manifest } = plugin;
    return this.turns.take(pluginId, async () => {
      // Becomes null if the key can't be taken, and the command is registered without one.
      const shortcutBinding = await this.keys
        .registerPluginCommand(pluginId, { ...command, pluginName: manifest.name })
        .catch(logged(`注册插件快捷键失败 (${pluginId}:${command.id})`));
      const definition = { ...command, shortcutBinding };
      const commands = this.commands.get(pluginId) ?? new Map<string, PluginCommand>();
      // `Map.set` returns the map, so this line adds the command and stores the map, new or not.
      // Registering an id again replaces its definition.
      this.commands.set(pluginId, commands.set(command.id, definition));
      const snapshot = this.announcer.snapshot(plugin);
      this.announcer.emit({ type: 'command-registered', pluginId, command: definition, plugin: snapshot });
    });
  }

  unregister(plugin: InstalledPlugin, commandId: string): Promise<void> {
    return this.turns.take(plugin.id, () => this.remove(plugin, commandId));
  }

  /** The keys that the user chose for them stay stored. */
  unregisterAll(plugin: InstalledPlugin): Promise<void> {
    return this.turns.take(plugin.id, async () => {
      // Calls `remove` and not `unregister`, which would wait for the turn that this work already
      // holds.
      for (const { id } of this.of(plugin.id)) await this.remove(plugin, id);
      await this.keys
        .disablePluginCommands(plugin.id)
        .catch(logged(`停止插件时清理快捷键失败 (${plugin.id})`));
    });
  }

  async forgetPlugin(pluginId: string): Promise<void> {
    // Takes no turn and announces nothing. `uninstall` calls it after the plugin was disabled, and
    // here the stored keys go as well.
    this.commands.delete(pluginId);
    await this.keys.removePluginCommands(pluginId).catch(logged(`卸载插件时移除快捷键失败 (${pluginId})`));
  }

  private async remove(plugin: InstalledPlugin, commandId: string): Promise<void> {
    const pluginId = plugin.id;
    // `delete` answers false for an unknown id, so removing a command twice releases its key and
    // emits the event only once.
    if (!this.commands.get(pluginId)?.delete(commandId)) return;
    await this.keys
      .unregisterPluginCommand(pluginId, commandId)
      .catch(logged(`注销插件快捷键失败 (${pluginId}:${commandId})`));
    const snapshot = this.announcer.snapshot(plugin);
    this.announcer.emit({ type: 'command-unregistered', pluginId, commandId, plugin: snapshot });
  }
}

/** A command does without its key. */
function logged(failure: string): (error: unknown) => null {
  return (error) => {
    console.error(`[PluginManager] ${failure}:`, error);
    return null;
  };
}
