/*
 * Starts, stops and watches one worker thread for each running plugin, and passes commands to it.
 * An entry in `threads` lasts from the creation of a thread until its end is reported, and `start`
 * relies on that to avoid running a plugin twice. What a thread reports comes back through the
 * callbacks in `createThread`, which update the plugin's state, announce events and hand crashes
 * to Restarts. That in turn starts and stops threads through this class.
 */
import { fieldsOf } from '../../../../common/isRecord';
import type { CommandOptions } from '../../../../common/types/plugins/pluginStore';
import type { PluginRequest, WorkerStart } from '../messages';
import type { InstalledPlugin } from '../packages/InstalledPlugins';
import { DEFAULT_TIMEOUT_MS } from '../packages/manifest';
import type { PluginFolders } from '../packages/PluginFolders';
import { LONGEST_WAIT_MS } from '../WaitingCalls';
import type { CommandRegistry } from './CommandRegistry';
import { PluginThread } from './PluginThread';
import { Restarts } from './Restarts';
import type { Announcer } from './types';

export type IngressHandler = (payload: unknown, context: unknown) => Promise<unknown>;

/**
 * Milliseconds, used when the caller gives no usable limit.
 */
const COMMAND_TIMEOUT_MS = { plain: 15_000, ai: 120_000, ingress: 180_000 } as const;

interface Parts {
  readonly workerScript: URL;
  readonly folders: PluginFolders;
  readonly commands: CommandRegistry;
  readonly announcer: Announcer;
  readonly requests: {
    answer(plugin: InstalledPlugin, request: PluginRequest): Promise<unknown>;
    endSession(pluginId: string): void;
  };
  readonly wait?: (ms: number) => Promise<void>;
}

/** Runs each plugin in a thread of its own, where it can crash or hang without harming anything else. */
export class PluginHost {
  readonly restarts: Restarts;
  private readonly threads = new Map<string, PluginThread>();
  private isClosed = false;

  constructor(private readonly parts: Parts) {
    const threads = {
      start: (plugin: InstalledPlugin) => this.start(plugin),
      // `endThread` and not `stop`, because `stop` cancels pending restarts and a restart would
      // call itself off.
      stop: (plugin: InstalledPlugin) => this.endThread(plugin),
    };
    this.restarts = new Restarts(threads, parts.announcer, parts.wait);
  }

  isRunning(pluginId: string): boolean {
    return this.threads.has(pluginId);
  }

  /** Answers once the thread exists; `ready` is announced later. */
  async start(plugin: InstalledPlugin): Promise<void> {
    // A thread that is being stopped must end first. With no thread, or one that isn't stopping,
    // this is undefined and the await passes.
    await this.threads.get(plugin.id)?.stopping;
    // Checked after the await, as the host may have closed or another start may have come first
    // meanwhile.
    if (this.isClosed || this.isRunning(plugin.id)) return;
    // The thread is created before the map and the status change, so a throw from `createThread`
    // leaves both untouched.
    this.threads.set(plugin.id, this.createThread(plugin));
    plugin.state.runtimeStatus = 'starting';
  }

  stop(plugin: InstalledPlugin): Promise<void> {
    // Comes first, or a restart still waiting could bring the plugin back after it was stopped.
    this.restarts.cancel(plugin.id);
    return this.endThread(plugin);
  }

  /** Stops them side by side, and starts none afterwards. */
  async close(plugins: readonly InstalledPlugin[]): Promise<void> {
    // Set before any stop, so a start that is still waiting for an old thread finds the host
    // closed.
    this.isClosed = true;
    const stop = (plugin: InstalledPlugin) =>
      this.stop(plugin).catch((error) => console.error(`[PluginManager] 停止插件 ${plugin.id} 失败:`, error));
    await Promise.all(plugins.map(stop));
    console.log('[PluginManager] 清理完成');
  }

  async executeCommand(
    pluginId: string,
    commandId: string,
    payload?: unknown,
    options?: CommandOptions,
  ): Promise<unknown> {
    const thread = this.threads.get(pluginId);
    if (!thread) throw new Error('插件未运行或已禁用');
    // Matches anywhere in the id, in lower case only: `chat-send` gets 120,000 ms, and so does
    // `email`, which contains `ai`, while `copy` gets 15,000 ms.
    const usual = /ai|generate|chat/.test(commandId) ? COMMAND_TIMEOUT_MS.ai : COMMAND_TIMEOUT_MS.plain;
    return thread.run(commandId, payload, readDuration(options?.timeoutMs) ?? usual);
  }

  findIngressHandler(plugins: readonly InstalledPlugin[], kind: string): IngressHandler | null {
    for (const { id, state, manifest } of plugins) {
      if (!state.enabled || !this.isRunning(id) || !state.permissions['ingress:receive']) continue;
      const declared = manifest.capabilities?.ingress;
      // The declaration comes from the plugin's manifest and may have any shape. Anything but an
      // array counts as empty, and an entry without a string command is skipped.
      for (const { kind: taken, command } of Array.isArray(declared) ? declared.map(fieldsOf) : []) {
        if (taken !== kind || typeof command !== 'string') continue;
        const options = { timeoutMs: COMMAND_TIMEOUT_MS.ingress };
        // The thread is looked up when the handler is called, so if the plugin has stopped by then
        // the call rejects.
        return (payload, context) => this.executeCommand(id, command, { payload, context }, options);
      }
    }
    return null;
  }

  /** Also without a thread: one that crashed has left its commands and keys behind. */
  private async endThread(plugin: InstalledPlugin): Promise<void> {
    const thread = this.threads.get(plugin.id);
    // The commands go after the thread has stopped, so it can't register more behind their
    // removal.
    if (thread) await thread.stop();
    else plugin.state.runtimeStatus = 'stopped';
    await this.parts.commands.unregisterAll(plugin);
  }

  private createThread(plugin: InstalledPlugin): PluginThread {
    const { workerScript, commands, requests, announcer } = this.parts;
    const pluginId = plugin.id;
    // An error and the end that follows it are one crash, and an end that was asked for is none.
    let hasCrashed = false;
    const restartOnce = (reason: string) => {
      // Say the plugin throws: `failed` asks for a restart, then `ended` comes with code 1 and
      // finds `hasCrashed` set, so no second attempt is made.
      if (!hasCrashed && !thread.stopping) void this.restarts.attempt(plugin, reason);
      hasCrashed = true;
    };
    const thread: PluginThread = new PluginThread(workerScript, this.describeStart(plugin), {
      ready: () => {
        // Errors travel apart from messages, and may overtake them.
        if (hasCrashed) return;
        Object.assign(plugin.state, { runtimeStatus: 'ready', lastError: null });
        announcer.emit({ type: 'ready', pluginId, plugin: announcer.snapshot(plugin) });
      },
      registerCommand: (command) => commands.register(plugin, command),
      unregisterCommand: (commandId) => commands.unregister(plugin, commandId),
      answer: (request) => requests.answer(plugin, request),
      failed: (error) => {
        console.error(`[PluginManager] 插件线程错误 (${pluginId}):`, error);
        // Errors during a requested stop are logged but don't change the state or reach the user.
        if (thread.stopping) return;
        Object.assign(plugin.state, { runtimeStatus: 'error', lastError: error });
        announcer.emit({ type: 'error', pluginId, error, plugin: announcer.snapshot(plugin) });
        restartOnce(error);
      },
      ended: (code) => {
        // With code 1, an enabled plugin that wasn't being stopped has crashed, and `exit` is
        // announced. The same code during a stop is passed on as 0 and announced as `stopped`.
        const isCrash =
          code !== 0 && !thread.stopping && (plugin.state.enabled || plugin.state.lastError !== null);
        // Forgets the thread before asking for a restart, since `start` does nothing while an
        // entry exists.
        this.handleWorkerExit(plugin, isCrash ? code : 0);
        if (isCrash) restartOnce(`插件异常退出，代码: ${code}`);
      },
    });
    return thread;
  }

  /** The only place that forgets a thread, so the next one never starts before the last has ended. */
  private handleWorkerExit({ id: pluginId, state }: InstalledPlugin, code: number): void {
    this.threads.delete(pluginId);
    this.parts.requests.endSession(pluginId);
    // Replaces the `error` status too, while `lastError` stays and still tells the reason.
    state.runtimeStatus = 'stopped';
    if (code !== 0) console.warn(`[PluginManager] 插件 ${pluginId} 线程异常退出，代码: ${code}`);
    this.parts.announcer.emit(code === 0 ? { type: 'stopped', pluginId } : { type: 'exit', pluginId, code });
  }

  private describeStart({ id, folder, manifest, state }: InstalledPlugin): WorkerStart {
    return {
      pluginId: id,
      pluginPath: folder,
      manifest,
      permissions: state.permissions,
      storagePath: this.parts.folders.storageFile(id),
      timeout: readDuration(manifest.runtime.timeout) ?? DEFAULT_TIMEOUT_MS,
    };
  }
}

function readDuration(ms: unknown): number | undefined {
  // Undefined lets callers fall back with `??`: 0, negative numbers, NaN and strings all give it.
  // 0.2 becomes 1, and Infinity becomes the longest wait a timer can take.
  return typeof ms === 'number' && ms > 0 ? Math.min(Math.ceil(ms), LONGEST_WAIT_MS) : undefined;
}
