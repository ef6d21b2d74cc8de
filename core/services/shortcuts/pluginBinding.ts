import { isRecord } from '../../../common/isRecord';
import { isTypingKey } from '../../../common/shortcutEntries';
import type { PluginShortcut, PluginShortcutBinding } from '../../../common/types/plugins/plugin';

/** A plugin's command, as far as its key is concerned. */
export interface CommandWithKey {
  readonly id: string;
  readonly title?: string;
  readonly description?: string;
  readonly pluginName?: string;
  readonly shortcut?: string | PluginShortcut | null;
}

/** What is stored goes before what the plugin declares: the user may have chosen another key, or none. */
export function bindCommand(
  pluginId: string,
  command: CommandWithKey,
  stored: unknown,
): PluginShortcutBinding {
  const known = readBinding(stored);
  const { shortcut } = command;
  const declared: PluginShortcut = typeof shortcut === 'string' ? { default: shortcut } : (shortcut ?? {});
  const hasChoice =
    isRecord(stored) && typeof stored.currentKey === 'string' && !isTypingKey(stored.currentKey);
  return {
    pluginId,
    commandId: command.id,
    pluginName: command.pluginName || known?.pluginName || '',
    title: command.title || command.id,
    description: command.description || '',
    defaultKey: known?.defaultKey || declared.default || declared.key || '',
    currentKey: (hasChoice ? known?.currentKey : declared.current || declared.default) ?? '',
    enabled: known?.enabled ?? true,
  };
}

/** Nothing when the stored value is no record. What is missing in it is filled up. */
export function readBinding(stored: unknown): PluginShortcutBinding | undefined {
  if (!isRecord(stored)) return undefined;
  const text = (name: keyof PluginShortcutBinding) => {
    const value = stored[name];
    return typeof value === 'string' ? value : '';
  };
  return {
    pluginId: text('pluginId'),
    commandId: text('commandId'),
    pluginName: text('pluginName'),
    title: text('title'),
    description: text('description'),
    defaultKey: text('defaultKey'),
    currentKey: text('currentKey'),
    enabled: stored.enabled !== false,
  };
}
