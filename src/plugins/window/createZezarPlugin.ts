export type CommandExecutor = (pluginId: string, commandId: string, payload: unknown) => Promise<unknown>;

export interface PluginIdentity {
  readonly pluginId: string | null;
  readonly manifest: unknown;
  readonly executor: CommandExecutor | null;
}

/** Tells a plugin's window whose it is, and runs commands for it. */
export function createZezarPlugin({ pluginId, manifest, executor }: PluginIdentity) {
  return Object.freeze({
    version: '1.0.0',
    pluginId,
    getPluginId: () => pluginId,
    getManifest: () => manifest ?? null,
    /** `(command)`, `(command, payload)`, `(plugin, command)` or `(plugin, command, payload)`. */
    executeCommand: async (...args: unknown[]) => {
      if (!executor) throw new Error('插件命令执行器不可用');
      const isOwn = args.length === 1 || (args.length === 2 && typeof args[1] !== 'string');
      const [named, commandId, payload] = isOwn ? [null, ...args] : args;
      const owner = named || pluginId;
      if (!commandId) throw new Error('缺少 commandId');
      if (!owner) throw new Error('缺少 pluginId');
      return executor(String(owner), String(commandId), payload ?? {});
    },
  });
}
