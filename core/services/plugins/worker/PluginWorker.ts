/*
 * Runs a plugin's script, then its activation callbacks, and carries messages between it and the
 * host until shutdown. `bootstrap` hands the script a runtime object whose members collect
 * callbacks, register commands or end in `callHost`. A request passes through the outbox to the
 * host, and its answer returns through `handleParentMessage` to the waiting call. Once
 * `shuttingDown` is set, new requests are refused; a failure while loading or activating is
 * reported as fatal.
 */
import { pluginPermissions } from '../../../../common/types/plugins/plugin';
import { messageOf } from '../messageOf';
import type { HostMessage, WorkerMessage, WorkerStart } from '../messages';
import { WaitingCalls } from '../WaitingCalls';
import { waitsForDialog } from '../waitsForDialog';
import { CommandHandlers } from './CommandHandlers';
import { createLogger, type PluginLogger } from './logger';
import { RequestOutbox } from './RequestOutbox';
import { createRequestMembers } from './requestMembers';
import { runEntry } from './sandbox';

const AI_TIMEOUT_MS = 120_000;
const DIALOG_TIMEOUT_MS = 600_000;

type Callback = (...args: unknown[]) => unknown;

/** The life of one plugin inside its thread: loading, activation, its requests, and the end. */
export class PluginWorker {
  private readonly activateCallbacks: Callback[] = [];
  private readonly deactivateCallbacks: Callback[] = [];
  private readonly requests = new WaitingCalls('宿主 RPC 调用失败');
  private readonly logger: PluginLogger;
  private readonly commands: CommandHandlers;
  private readonly outbox: RequestOutbox;
  private requestCount = 0;
  private activated = false;
  private shuttingDown = false;

  constructor(
    private readonly start: WorkerStart,
    private readonly send: (message: WorkerMessage) => void,
  ) {
    this.logger = createLogger(send);
    this.outbox = new RequestOutbox(send);
    this.commands = new CommandHandlers(send, this.logger);
  }

  async bootstrap(): Promise<void> {
    try {
      runEntry(this.start, this.createRuntime(), this.logger);
      await this.activate();
    } catch (error) {
      this.send({ type: 'fatal', error: messageOf(error) });
    }
  }

  handleParentMessage(message: HostMessage): void {
    if (message.type === 'rpc-response') {
      // An answer frees a place in the outbox, which lets the next held request go out.
      this.outbox.noteAnswer();
      this.requests.settle(message);
    } else if (message.type === 'invoke-command') void this.commands.run(message);
    else if (message.type === 'shutdown') void this.shutdown();
    else this.logger.warn('收到未知的宿主消息', message);
  }

  private createRuntime(): object {
    const addTo = (callbacks: Callback[]) => (callback: unknown) => {
      // Anything but a function is ignored without an error.
      if (typeof callback === 'function') callbacks.push((...args) => callback(...args));
    };
    return {
      onActivate: addTo(this.activateCallbacks),
      onDeactivate: addTo(this.deactivateCallbacks),
      registerCommand: (definition: unknown, handler: unknown) => this.commands.register(definition, handler),
      unregisterCommand: (commandId: string) => this.commands.unregister(commandId),
      logger: { ...this.logger },
      permissions: this.describePermissions(),
      ...createRequestMembers((scope, action, payload) => this.callHost(scope, action, payload)),
    };
  }

  private describePermissions() {
    const list = () => pluginPermissions.filter((id) => this.start.permissions[id]);
    // Compares with the known ids instead of looking `wanted` up in the object, where an inherited
    // name such as "toString" would count as granted.
    return { has: (wanted: unknown) => list().some((id) => id === wanted), list };
  }

  private async activate(): Promise<void> {
    // Set before the callbacks run, so that a shutdown in the middle of activation still calls the
    // deactivation callbacks.
    this.activated = true;
    this.send({ type: 'activating' });
    const { id, name, version } = this.start.manifest;
    const context = { plugin: { id, name, version }, permissions: this.describePermissions() };
    try {
      // One at a time, in order of registration; the first that fails ends activation before
      // "ready" is sent.
      for (const callback of this.activateCallbacks) await callback(context);
    } catch (error) {
      this.logger.error('插件激活回调执行失败', error);
      throw error;
    }
    this.send({ type: 'ready' });
  }

  private async callHost(scope: string, action: string, payload: unknown): Promise<unknown> {
    if (this.shuttingDown) throw new Error('插件正在关闭，无法继续调用宿主 API');
    // The counter keeps ids apart within one millisecond: two calls then end in ":1" and ":2".
    const requestId = `${Date.now()}:${++this.requestCount}`;
    return this.requests.ask({
      requestId,
      timeoutMs: this.timeLimitOf(scope, action),
      timeoutText: `调用宿主 API 超时: ${scope}.${action}`,
      send: () => this.outbox.post({ type: 'rpc', requestId, scope, action, payload }),
    });
  }

  private timeLimitOf(scope: string, action: string): number {
    // `filesystem.pickFile` gets 600,000 ms, `ai.isAvailable` 120,000 ms and `notes.list` the
    // `timeout` from the start data.
    if (waitsForDialog({ scope, action })) return DIALOG_TIMEOUT_MS;
    return scope === 'ai' || action === 'chat' ? AI_TIMEOUT_MS : this.start.timeout;
  }

  private async shutdown(): Promise<void> {
    if (this.shuttingDown) return;
    this.shuttingDown = true;
    // Deactivation callbacks can add nothing after this, since `callHost` already refuses.
    this.outbox.flush();
    // Last registered, first called; none at all if activation never began.
    for (const callback of this.activated ? this.deactivateCallbacks.toReversed() : []) {
      try {
        await callback();
      } catch (error) {
        this.logger.error('插件停用回调执行失败', error);
      }
    }
    // In a worker thread this ends the thread alone, not the program.
    process.exit(0);
  }
}
