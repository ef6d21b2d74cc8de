import { bridge, type RequestChannel, type SendChannel, type SendMessage } from '../../../../common/bridge';
import { requestsOf } from '../../../../common/bridgeMembers';
import { pageOnlyRequests } from '../../../../common/namespaces/withoutMember';
import type { ChannelRegistry, Handler, Sender } from '../../types/channels';
import type { DesktopWindow } from '../../types/windows';
import type { PageRequests } from './PageRequests';

// What pages send has the types of the bridge table only as far as they keep to it; handlers check what matters.
type AnyHandler = (sender: Sender, ...args: never[]) => unknown;
type AnyListener = (sender: Sender, message: never) => void;

/** Runs what answers a request, now or when it is its turn. */
export type AnswerInTurn = (asks: boolean | undefined, answer: () => unknown) => unknown;

const REQUESTS = new Map(
  requestsOf({ bridge, pageOnlyRequests }).map((request) => [request.channel, request]),
);

/** Where the requests of pages meet the handlers of the core. */
export class BridgeChannels implements ChannelRegistry, PageRequests {
  private readonly handlers = new Map<string, AnyHandler>();
  private readonly listeners = new Map<string, AnyListener[]>();

  constructor(
    private readonly findWindow: (id: number) => DesktopWindow | undefined,
    private readonly answerInTurn: AnswerInTurn = (_asks, answer) => answer(),
  ) {}

  handle<Channel extends RequestChannel>(channel: Channel, handler: Handler<Channel>): void {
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
    this.listeners.set(channel, [...(this.listeners.get(channel) ?? []), listener]);
  }

  async answer(windowId: number, channel: string, args: readonly unknown[]): Promise<unknown> {
    const handler = this.handlers.get(channel);
    if (!handler) throw new Error(`No handler registered for '${channel}'`);
    // Now: who asks may be gone when it is answered.
    const sender = this.describeSender(windowId);
    return this.answerInTurn(REQUESTS.get(channel)?.asks, () => handler(sender, ...(args as never[])));
  }

  hear(windowId: number, channel: string, message: unknown): void {
    const sender = this.describeSender(windowId);
    for (const listener of this.listeners.get(channel) ?? []) listener(sender, message as never);
  }

  private describeSender(id: number): Sender {
    const window = this.findWindow(id);
    if (!window) throw new Error(`Window ${id} is gone`);
    return { id, window, send: (channel, payload) => window.send(channel, payload) };
  }
}
