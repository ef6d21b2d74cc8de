import type { AppBridge, HandlerSignature, RequestChannel } from '../../common/bridge';
import type { AdmittedChannel } from '../../common/bridgeAdmission';
import { isRecord } from '../../common/isRecord';

type InvokedChannel = Extract<RequestChannel, AdmittedChannel>;

export type ArgumentsOn<Channel extends RequestChannel> =
  HandlerSignature<Channel> extends (...args: infer Args) => unknown ? Args : never;
export type AnswerOn<Channel extends RequestChannel> =
  HandlerSignature<Channel> extends (...args: never[]) => infer Answer ? Awaited<Answer> : never;

/** The `data` of an answer whose channel promises some, otherwise the whole answer. Failures never arrive. */
type Content<Answer> = Answer extends { readonly success: false }
  ? never
  : Answer extends { readonly data?: infer Data }
    ? [unknown] extends [Data]
      ? Answer
      : [Data] extends [undefined]
        ? Answer
        : Exclude<Data, undefined>
    : Answer;

/** Answers the core's `data` alone and throws its failures, so that callers have one road for each. */
export async function invokeChannel<Channel extends InvokedChannel>(
  channel: Channel,
  ...args: ArgumentsOn<Channel>
): Promise<Content<AnswerOn<Channel>>> {
  return readContent(channel, await askChannel(channel, ...args)) as Content<AnswerOn<Channel>>;
}

/** Answers as the core did, for callers to whom its refusal and a failed request are two things. */
export async function askChannel<Channel extends InvokedChannel>(
  channel: Channel,
  ...args: ArgumentsOn<Channel>
): Promise<AnswerOn<Channel>> {
  const bridge = requireBridge();
  if (typeof bridge.invoke !== 'function') throw new Error('appBridge.invoke 未实现');
  // The generic member knows no types; those of the bridge table are given back here.
  return (await bridge.invoke(channel, ...args)) as AnswerOn<Channel>;
}

export function requireBridge(): AppBridge {
  if (typeof window === 'undefined') throw new Error('appBridge 未初始化：没有页面的全局对象');
  if (typeof appBridge === 'undefined') throw new Error('appBridge 未初始化：桥接脚本没有提供它');
  return appBridge;
}

/** For what can do without the core: a page opened outside the program has no bridge, or only a part of it. */
export function findBridge(): Partial<AppBridge> | undefined {
  return typeof appBridge === 'undefined' ? undefined : appBridge;
}

function readContent(channel: string, answer: unknown): unknown {
  if (!isRecord(answer)) return answer;
  if (answer.success === false) throw new Error(String(answer.error || `调用 ${channel} 失败`));
  return answer.data === undefined ? answer : answer.data;
}
