/*
 * Gives a component the commands of one extension point and a function to run them. The list is
 * fetched on mount, again when the extension point changes, and again when a plugin event of one
 * of the reload types arrives.
 */
import { useEffect, useState } from 'react';
import type { StoreEvent } from '../../../common/types/plugins/pluginStore';
import {
  type ExtensionPointCommand,
  executePluginCommand,
  getExtensionPointCommands,
  onPluginEvent,
} from '../../api/plugins';

type Payload = Readonly<Record<string, unknown>>;

const RELOAD_EVENTS: readonly StoreEvent['type'][] = ['installed', 'uninstalled', 'enabled', 'disabled'];

/** The commands that plugins add at a place such as "tag-input". They are run with the context and whatever is given besides. */
export function usePluginExtensions(extensionPoint: string, context: Payload = {}) {
  const [extensions, setExtensions] = useState<readonly ExtensionPointCommand[]>([]);
  const [loading, setLoading] = useState(false);

  useEffect(() => {
    // Numbers the loads of this effect. When load 1 answers after load 2 has begun, 1 !== 2 and
    // its commands are dropped, so a slow old answer cannot replace a newer list.
    let newest = 0;
    const load = async () => {
      newest += 1;
      const own = newest;
      setLoading(true);
      const commands = await getExtensionPointCommands(extensionPoint);
      if (own !== newest) return;
      setExtensions(commands);
      setLoading(false);
    };
    void load();
    const stop = onPluginEvent(({ type }) => {
      if (RELOAD_EVENTS.includes(type)) void load();
    });
    return () => {
      // Outdates a load that is still under way, so it sets no state after the cleanup.
      newest += 1;
      stop();
    };
  }, [extensionPoint]);

  const executeExtension = async (extension: ExtensionPointCommand, extra: Payload = {}) => {
    try {
      // A key that stands in both takes its value from `extra`.
      return await executePluginCommand(extension.pluginId, extension.commandId, { ...context, ...extra });
    } catch (error) {
      console.error('[usePluginExtensions] 执行插件命令失败:', error);
      throw error;
    }
  };

  return { extensions, loading, executeExtension };
}
