/*
 * Keeps the functions behind a plugin's commands inside the thread and tells the host only their
 * descriptions. `register` checks both arguments, stores the function by id and sends the
 * description; `run` later finds the function by that id and answers under the call's `requestId`.
 * What the plugin passes in can have any shape, so `readCommand` copies it field by field into the
 * one that is sent.
 */
import { isRecord } from '../../../../common/isRecord';
import { messageOf } from '../messageOf';
import type { CommandCall, RegisteredCommand, WorkerMessage } from '../messages';
import type { PluginLogger } from './logger';

/** The commands that the plugin has registered, and the functions behind them. */
export class CommandHandlers {
  private readonly handlers = new Map<string, (payload: unknown) => unknown>();

  constructor(
    private readonly send: (message: WorkerMessage) => void,
    private readonly logger: PluginLogger,
  ) {}

  /** Answers the function that takes the command away again. */
  register(definition: unknown, handler: unknown): () => void {
    const command = readCommand(definition);
    if (typeof handler !== 'function') throw new Error('命令处理函数必须是 function');
    // A second registration under the same id replaces the first function.
    this.handlers.set(command.id, (payload) => handler(payload));
    this.send({ type: 'register-command', command });
    return () => this.unregister(command.id);
  }

  unregister(commandId: string): void {
    // Sends only if something was there, so taking a command away twice is reported once.
    if (this.handlers.delete(commandId)) this.send({ type: 'unregister-command', commandId });
  }

  async run({ requestId, commandId, payload }: CommandCall): Promise<void> {
    const reply = { type: 'invoke-command-result', requestId } as const;
    const handler = this.handlers.get(commandId);
    if (!handler) return this.send({ ...reply, success: false, error: `命令处理函数不存在: ${commandId}` });
    try {
      // Sending is inside the `try` too: a result that can't be cloned makes it throw, and the
      // caller then gets a failure instead of no answer.
      this.send({ ...reply, success: true, result: await handler(payload) });
    } catch (error) {
      this.logger.error('命令执行失败', error);
      this.send({ ...reply, success: false, error: messageOf(error) || '命令执行失败' });
    }
  }
}

function readCommand(definition: unknown): RegisteredCommand {
  if (!isRecord(definition)) throw new Error('registerCommand 需要提供命令描述对象');
  const id = text(definition.id);
  if (!id) throw new Error('命令必须包含字符串类型的 id');
  // `{ id: 'x', surface: ' toolbar:notes ' }` becomes title "x" and surfaces ["toolbar:notes"];
  // entries that are empty or not strings drop out.
  const surfaces: unknown[] = Array.isArray(definition.surfaces) ? definition.surfaces : [definition.surface];
  return {
    id,
    title: text(definition.title) || id,
    description: text(definition.description) ?? '',
    group: text(definition.group) || null,
    icon: text(definition.icon) || null,
    hidden: Boolean(definition.hidden),
    surfaces: [...surfaces].flatMap((surface) => text(surface)?.trim() || []),
    shortcut: readShortcut(definition.shortcut),
  };
}

function readShortcut(shortcut: unknown): RegisteredCommand['shortcut'] {
  if (!isRecord(shortcut)) return text(shortcut);
  return { default: text(shortcut.default), key: text(shortcut.key), current: text(shortcut.current) };
}

function text(value: unknown): string | undefined {
  return typeof value === 'string' ? value : undefined;
}
