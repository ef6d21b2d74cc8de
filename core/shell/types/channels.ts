import type {
  BridgeEvents,
  EventChannel,
  HandlerSignature,
  RequestChannel,
  SendChannel,
  SendMessage,
} from '../../../common/bridge';
import type { DesktopWindow } from './windows';

/** The window that asks, and the way back to its page alone. */
export interface Sender {
  /** Numeric id of the window; the same for all its pages. */
  readonly id: number;
  readonly window: DesktopWindow;
  send<Channel extends EventChannel>(channel: Channel, payload: BridgeEvents[Channel]): void;
}

type Answer<Signature> = Signature extends (...args: never[]) => infer Result
  ? Result | Promise<Result>
  : never;
type Arguments<Signature> = Signature extends (...args: infer Args) => unknown ? Args : never;

type Handlers = {
  [Channel in RequestChannel]: (
    sender: Sender,
    ...args: Arguments<HandlerSignature<Channel>>
  ) => Answer<HandlerSignature<Channel>>;
};

export type Handler<Channel extends RequestChannel> = Handlers[Channel];

/** Any handler, for those who keep them. */
export type AnyHandler = (sender: Sender, ...args: never[]) => unknown;

/** Meets the requests of all pages. Inert in a process without a desktop. */
export interface ChannelRegistry {
  /** One handler for each channel; a second one is a programming error and throws. */
  handle<Channel extends RequestChannel>(channel: Channel, handler: Handler<Channel>): void;
  removeHandler(channel: RequestChannel): void;
  /** Listens to one-way messages. */
  listen<Channel extends SendChannel>(
    channel: Channel,
    listener: (sender: Sender, message: SendMessage<Channel>) => void,
  ): void;
}
