import type { HandlerSignature, RequestChannel } from '../../common/bridge';
import type { Failure, ResultEnvelope } from '../../common/types/result';
import type { AnyHandler, Sender } from '../shell';
import { errorCode } from '../utils/codedError';
import { toFailure } from './failures';
import type { HandlerEntry } from './helpers';

/** Like a channel's handler, but it answers only the `data` of the channel's envelope. */
type DataHandler<Channel extends RequestChannel> =
  HandlerSignature<Channel> extends (...args: infer Args) => ResultEnvelope<infer Data>
    ? (sender: Sender, ...args: Args) => Data | Promise<Data>
    : never;

/** Makes handlers that answer in envelopes. `explain` turns what is thrown into the answer. */
export function dataEntries(explain: (error: unknown, channel: string) => Failure) {
  function dataEntry<Channel extends RequestChannel>(
    channel: Channel,
    handler: DataHandler<Channel>,
  ): HandlerEntry;
  function dataEntry(
    channel: string,
    handler: AnyHandler,
  ): { readonly channel: string; readonly handler: AnyHandler } {
    return {
      channel,
      handler: async (sender: Sender, ...args: never[]) => {
        try {
          return { success: true, data: await handler(sender, ...args) };
        } catch (error) {
          return explain(error, channel);
        }
      },
    };
  }
  return dataEntry;
}

/** The failures of these all carry a code. Those that bring none are unexpected, and logged under `logTag`. */
export function codedEntries(logTag?: string) {
  return dataEntries((error, channel) => {
    const code = errorCode(error);
    if (!code && logTag) console.error(`[${logTag}] ${channel} 失败:`, error);
    return { ...toFailure(error), code: code ?? 'ERROR' };
  });
}
