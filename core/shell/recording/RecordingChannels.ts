import type { RequestChannel, SendChannel, SendMessage } from '../../../common/bridge';
import type { AnyHandler, ChannelRegistry, DesktopWindow, Sender } from '../types';

/** Lets a test ask what a page would ask. */
export class RecordingChannels implements ChannelRegistry {
  private readonly handlers = new Map<string, AnyHandler>();
  private readonly listeners = new Map<string, (sender: Sender, message: never) => void>();

  handle(channel: RequestChannel, handler: AnyHandler): void {
    if (this.handlers.has(channel)) throw new Error(`A handler for '${channel}' is registered already`);
    this.handlers.set(channel, handler);
  }

  removeHandler(channel: RequestChannel): void {
    this.handlers.delete(channel);
  }

  listen<Channel extends SendChannel>(
    channel: Channel,
    listener: (sender: Sender, message: SendMessage<Channel>) => void,
  ): void {
    this.listeners.set(channel, listener as (sender: Sender, message: never) => void);
  }

  has(channel: RequestChannel): boolean {
    return this.handlers.has(channel);
  }

  /** Asks as the page of a window; what comes back is a copy, as it would be there. */
  async ask(window: DesktopWindow, channel: RequestChannel, ...args: unknown[]): Promise<unknown> {
    const handler = this.handlers.get(channel);
    if (!handler) throw new Error(`No handler registered for '${channel}'`);
    return structuredClone(await handler(senderOf(window), ...(structuredClone(args) as never[])));
  }

  tell(window: DesktopWindow, channel: SendChannel, message: unknown): void {
    this.listeners.get(channel)?.(senderOf(window), message as never);
  }
}

function senderOf(window: DesktopWindow): Sender {
  return { id: window.id, window, send: (channel, payload) => window.send(channel, payload) };
}
