/*
 * Ties the commands of plugins to system-wide keys and keeps the user's choices under the setting
 * 'pluginShortcuts'. A registration reads the stored record, merges the command into it, saves the
 * whole record, and then takes the key through HeldKeys or releases it. One map mirrors the
 * bindings last read or saved and answers lookups without waiting; the other remembers which keys
 * to take again after a full release. Reading, changing and saving are separate steps with no lock
 * here, so callers must run the changes one after the other, as ShortcutService does with its
 * queue.
 */
import { isRecord } from '../../../common/isRecord';
import { isTypingKey } from '../../../common/shortcutEntries';
import type { PluginShortcutBinding } from '../../../common/types/plugins/plugin';
import type { PluginCommandAction } from '../../../common/types/system/shortcut';
import type { HeldKeys } from './HeldKeys';
import { bindCommand, type CommandWithKey, readBinding } from './pluginBinding';
import { readStored, type ShortcutSettings, store } from './storedShortcuts';

/** As stored, by "<plugin id>:<command id>". */
export type StoredBindings = Readonly<Record<string, unknown>>;

interface KeyInForce {
  readonly keyText: string;
  readonly action: PluginCommandAction;
}

/** The keys of plugin commands: what the user has for each is stored, and held while the plugin runs. */
export class PluginShortcuts {
  private bindings: ReadonlyMap<string, PluginShortcutBinding> = new Map();
  /** Also those that were refused: the next full registration tries them again. */
  private readonly inForce = new Map<string, KeyInForce>();

  constructor(
    private readonly settings: ShortcutSettings,
    private readonly heldKeys: HeldKeys,
  ) {}

  getBinding(pluginId: string, commandId: string): PluginShortcutBinding | null {
    return this.bindings.get(nameOf(pluginId, commandId)) ?? null;
  }

  async load(): Promise<StoredBindings> {
    return (await this.read()) ?? {};
  }

  async save(bindings: StoredBindings = {}): Promise<void> {
    // The copy in memory changes before the write, so lookups see the new bindings even when
    // storing them fails, which is only logged.
    this.keep(bindings);
    try {
      await store(this.settings, 'pluginShortcuts', bindings);
    } catch (error) {
      console.error('保存插件快捷键配置失败:', error);
    }
  }

  async register(pluginId: string, command: CommandWithKey): Promise<PluginShortcutBinding | null> {
    if (!pluginId || !command?.id) return null;
    const stored = await this.read();
    // Saving now would wipe out the keys that the user chose for other commands.
    if (!stored) return null;

    const name = nameOf(pluginId, command.id);
    const binding = bindCommand(pluginId, command, stored[name]);
    await this.save({ ...stored, [name]: binding });
    // A binding that is switched off, has an empty key or has a key used for typing takes the
    // other branch, which also frees a key that the command held from an earlier registration.
    if (binding.enabled && binding.currentKey && !isTypingKey(binding.currentKey)) {
      const action = { type: 'plugin-command', pluginId, commandId: command.id } as const;
      this.inForce.set(name, { keyText: binding.currentKey, action });
      // The answer is ignored: the caller gets the binding even when the key was refused.
      await this.heldKeys.take(shortcutIdOf(name), binding.currentKey, action);
    } else this.release(name);
    return binding;
  }

  async unregister(pluginId: string, commandId: string, forgetBinding: boolean): Promise<void> {
    const name = nameOf(pluginId, commandId);
    this.release(name);
    if (forgetBinding) await this.forget((other) => other === name);
  }

  disable(pluginId: string): void {
    // Releasing deletes from the map during the loop. A Map allows that and still visits the
    // entries that remain.
    for (const [name, { action }] of this.inForce) if (action.pluginId === pluginId) this.release(name);
  }

  async remove(pluginId: string): Promise<void> {
    this.disable(pluginId);
    await this.forget((_name, binding) => isRecord(binding) && binding.pluginId === pluginId);
  }

  /** After all keys of the program were released. */
  async takeAgain(): Promise<void> {
    const keys = [...this.inForce];
    // The takes start in the order of the map, and each lists its key before it first waits. Of
    // two commands with the same key, the earlier one gets it.
    await Promise.all(
      keys.map(([name, { keyText, action }]) => this.heldKeys.take(shortcutIdOf(name), keyText, action)),
    );
  }

  private release(name: string): void {
    this.heldKeys.release(shortcutIdOf(name));
    this.inForce.delete(name);
  }

  private async forget(isMeant: (name: string, binding: unknown) => boolean): Promise<void> {
    // After a failed read this is an empty record, so nothing is filtered out and nothing is
    // written over the stored bindings.
    const stored = Object.entries(await this.load());
    const kept = stored.filter(([name, binding]) => !isMeant(name, binding));
    if (kept.length < stored.length) await this.save(Object.fromEntries(kept));
  }

  /** Nothing when the settings cannot be read. */
  private async read(): Promise<StoredBindings | undefined> {
    try {
      const value = await readStored(this.settings, 'pluginShortcuts');
      const bindings = isRecord(value) ? value : {};
      this.keep(bindings);
      return bindings;
    } catch (error) {
      console.error('加载插件快捷键配置失败:', error);
      return undefined;
    }
  }

  private keep(stored: StoredBindings): void {
    // Values that cannot be read as a binding are left out of the lookup only. The stored record
    // keeps them.
    const bindings = Object.entries(stored).flatMap(([name, value]) => {
      const binding = readBinding(value);
      return binding ? [[name, binding] as const] : [];
    });
    this.bindings = new Map(bindings);
  }
}

function nameOf(pluginId: string, commandId: string): string {
  return `${pluginId}:${commandId}`;
}

/**
 * The prefix marks the ids of plugin keys in HeldKeys: "hello:greet" becomes "plugin:hello:greet".
 */
function shortcutIdOf(name: string): string {
  return `plugin:${name}`;
}
