import type { HandlerSignature, RequestChannel } from '../../common/bridge';
import { errorMessage } from '../../common/errorMessage';
import type { ResultEnvelope } from '../../common/types/result';
import type { AnyHandler, Sender } from '../shell';
import { errorCode } from '../utils/codedError';
import type { HandlerEntry } from './helpers';

/** Like a channel's handler, but it answers only the `data` of the channel's envelope. */
type DataHandler<Channel extends RequestChannel> =
  HandlerSignature<Channel> extends (...args: infer Args) => ResultEnvelope<infer Data>
    ? (sender: Sender, ...args: Args) => Data | Promise<Data>
    : never;

/** Makes handlers whose failures all carry a code. Those that bring none are unexpected, and logged under `logTag`. */
export function codedEntries(logTag?: string) {
  function codedEntry<Channel extends RequestChannel>(
    channel: Channel,
    handler: DataHandler<Channel>,
  ): HandlerEntry;
  function codedEntry(
    channel: string,
    handler: AnyHandler,
  ): { readonly channel: string; readonly handler: AnyHandler } {
    return {
      channel,
      handler: async (sender: Sender, ...args: never[]) => {
        try {
          return { success: true, data: await handler(sender, ...args) };
        } catch (error) {
          const code = errorCode(error);
          if (!code && logTag) console.error(`[${logTag}] ${channel} 失败:`, error);
          return { success: false, error: errorMessage(error), code: code ?? 'ERROR' };
        }
      },
    };
  }
  return codedEntry;
}
