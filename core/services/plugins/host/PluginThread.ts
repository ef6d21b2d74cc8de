import { randomUUID } from 'node:crypto';
import { SHARE_ENV, Worker } from 'node:worker_threads';
import { errorMessage } from '../../../../common/errorMessage';
import { messageOf } from '../messageOf';
import type { HostMessage, PluginRequest, RegisteredCommand, WorkerMessage, WorkerStart } from '../messages';
import { WaitingCalls } from '../WaitingCalls';
import { waitsForDialog } from '../waitsForDialog';

const STOP_GRACE_MS = 3000;
/** A plugin that hoards more ends with an error, unless one huge allocation passes the limit: that ends the process. */
const resourceLimits = { maxOldGenerationSizeMb: 512 };

interface ThreadListener {
  ready(): void;
  registerCommand(command: RegisteredCommand): Promise<void>;
  unregisterCommand(commandId: string): Promise<void>;
  answer(request: PluginRequest): Promise<unknown>;
  failed(error: string): void;
  ended(code: number): void;
}

/** One run of one plugin, seen from the core: its thread, and the messages to and from it. */
export class PluginThread {
  private readonly worker: Worker;
  private readonly pluginId: string;
  private readonly calls = new WaitingCalls('插件命令执行失败');
  private readonly exited: Promise<void>;
  private activationWatch?: NodeJS.Timeout;
  /** Set from the moment at which the thread was asked to end. */
  stopping?: Promise<void>;

  constructor(
    script: URL,
    private readonly start: WorkerStart,
    private readonly listener: ThreadListener,
  ) {
    this.pluginId = start.pluginId;
    this.worker = new Worker(script, { workerData: start, env: SHARE_ENV, resourceLimits });
    this.worker.on('message', (message: WorkerMessage) => this.handleWorkerMessage(message));
    this.worker.on('error', (error) => this.fail(messageOf(error)));
    this.worker.on('exit', (code) => {
      clearInterval(this.activationWatch);
      listener.ended(code);
    });
    this.exited = new Promise((resolve) => this.worker.once('exit', () => resolve()));
  }

  run(commandId: string, payload: unknown, timeoutMs: number): Promise<unknown> {
    const requestId = randomUUID();
    const send = () => this.send({ type: 'invoke-command', requestId, commandId, payload });
    return this.calls.ask({ requestId, timeoutMs, timeoutText: '插件命令执行超时', send });
  }

  stop(): Promise<void> {
    if (!this.stopping) {
      this.send({ type: 'shutdown' });
      const grace = setTimeout(() => void this.worker.terminate(), STOP_GRACE_MS);
      this.stopping = this.exited.then(() => clearTimeout(grace));
    }
    return this.stopping;
  }

  private handleWorkerMessage(message: WorkerMessage): void {
    const { listener, pluginId } = this;
    const logFailure = (label: string, commandId: string) => (error: unknown) =>
      console.error(`[PluginManager] ${label} (${pluginId}:${commandId}):`, error);

    if (message.type === 'activating') this.watchActivation();
    else if (message.type === 'ready') {
      clearInterval(this.activationWatch);
      listener.ready();
    } else if (message.type === 'log') console[message.level](`[Plugin:${pluginId}]`, ...message.args);
    else if (message.type === 'register-command') {
      listener.registerCommand(message.command).catch(logFailure('注册命令失败', message.command.id));
    } else if (message.type === 'unregister-command') {
      listener.unregisterCommand(message.commandId).catch(logFailure('注销命令失败', message.commandId));
    } else if (message.type === 'invoke-command-result') this.calls.settle(message);
    else if (message.type === 'rpc') void this.handleRpc(message.requestId, message);
    else if (message.type === 'fatal') this.fail(message.error);
    else console.warn(`[PluginManager] 未处理的插件消息 (${pluginId}):`, message);
  }

  /** An activation may wait as long as it likes. One that never rests for a whole time limit is caught in a loop. */
  private watchActivation(): void {
    const readRest = () => this.worker.performance.eventLoopUtilization().idle;
    let rested = readRest();
    this.activationWatch = setInterval(() => {
      const before = rested;
      rested = readRest();
      if (rested === before) this.fail('插件激活超时');
    }, this.start.timeout).unref();
  }

  private async handleRpc(requestId: string, request: PluginRequest): Promise<void> {
    const reply = { type: 'rpc-response', requestId } as const;
    try {
      const answer = this.listener.answer(request);
      const result = await (waitsForDialog(request) ? this.calls.holdTimeDuring(answer) : answer);
      this.send({ ...reply, success: true, result });
    } catch (error) {
      console.error(`[PluginManager] 处理 RPC 失败 (${this.pluginId}):`, error);
      this.send({ ...reply, success: false, error: errorMessage(error) });
    }
  }

  private fail(error: string): void {
    clearInterval(this.activationWatch);
    this.listener.failed(error || '插件运行时发生未知错误');
  }

  private send(message: HostMessage): void {
    this.worker.postMessage(message);
  }
}
