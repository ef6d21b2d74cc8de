import type { HandlerSignature, RequestChannel } from '../../../common/bridge';

/** A method that a channel passes its requests on to: it takes what pages send and answers what they get. */
export type Answering<Channel extends RequestChannel> =
  HandlerSignature<Channel> extends (...args: infer Args) => infer Answer
    ? (...args: Args) => Answer | Promise<Answer>
    : never;
