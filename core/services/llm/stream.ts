import { cutText } from '../../../common/cutText';
import { errorMessage } from '../../../common/errorMessage';
import { fieldsOf } from '../../../common/isRecord';
import { withoutSecret } from '../../utils/secrets/withoutSecret';
import { abortError } from './errors';
import { type ServerEvent, textOf, type WireFormat } from './formats/WireFormat';
import { GrowingReply } from './GrowingReply';
import { IdleWatch } from './IdleWatch';
import { assistantText, toolCallsOf, withoutImages } from './messages';
import { loadModelRuntime } from './runtime';
import type {
  AgentAssistantMessage,
  ModelDescription,
  ModelEvent,
  ReplyEvent,
  RequestContext,
  RequestOptions,
} from './types';

/** After the finish reason only the token counts are missing, which are not worth a long wait. */
const AFTER_FINISH_MS = 3000;
/** An endpoint may answer a whole web page as its error. */
const MAX_ERROR_CHARS = 1000;

/** One request, which starts when the stream is read. It never throws: a failure is its last event. */
export async function* openStream(
  model: ModelDescription,
  context: RequestContext,
  options: RequestOptions,
): AsyncGenerator<ModelEvent, void> {
  const reply = new GrowingReply(model);
  const watch = new IdleWatch(options.signal);
  let failure = 'AI 服务的回复不完整，请检查 API 地址后重试';
  try {
    // Given no address, the clients would take the key to their vendor.
    if (!model.baseUrl) throw new Error('请先配置自定义API地址');
    const format = (await loadModelRuntime())[model.api];
    watch.waitAtMost(options.timeoutMs);
    const response = await format.send(model, fitTo(model, context), {
      ...options,
      signal: watch.signal,
      onKeepAlive: () => reply.isWhole || watch.extend(),
    });
    for await (const event of format.readEvents(response)) {
      if (watch.signal.aborted) break;
      if (!readEvent(event, format, reply)) continue;
      watch.waitAtMost(reply.isWhole ? Math.min(AFTER_FINISH_MS, options.timeoutMs) : options.timeoutMs);
      for (const news of reply.takeNews()) yield news;
      if (reply.hasEnded) break;
    }
  } catch (error) {
    failure = describeFailure(error);
  } finally {
    watch.end();
  }
  yield lastEvent(
    reply,
    watch.timedOutAfterMs === undefined ? failure : timeOutText(watch.timedOutAfterMs),
    options,
  );
}

/** Reads a stream to its end. Throws when the request has failed or was stopped. */
export async function readReply(
  stream: AsyncIterable<ModelEvent>,
  onEvent?: (event: ReplyEvent) => void,
): Promise<AgentAssistantMessage> {
  let failure: string | undefined;
  for await (const event of stream) {
    if (event.type === 'done') return event.message;
    if (event.type !== 'error') onEvent?.(event);
    else if (event.reason === 'aborted') throw abortError();
    else failure = event.error.errorMessage;
  }
  throw new Error(failure || 'AI 请求失败');
}

/** Providers refuse a reply without content in the history, and pictures for a model that can't see. */
function fitTo(model: ModelDescription, context: RequestContext): RequestContext {
  const messages = context.messages.filter(
    (message) =>
      message.role !== 'assistant' || assistantText(message).trim() || toolCallsOf(message).length > 0,
  );
  return { ...context, messages: model.input.includes('image') ? messages : withoutImages(messages) };
}

/** False for what only keeps the connection open: that must not keep a request alive for ever. */
function readEvent({ event, data }: ServerEvent, format: WireFormat, reply: GrowingReply): boolean {
  const text = data.trim();
  const chunk = text.startsWith('{') ? fieldsOf(JSON.parse(text)) : null;
  if (chunk?.error || event === 'error')
    reply.fail(textOf(fieldsOf(chunk?.error).message) || textOf(chunk?.error) || text);
  else if (text === '[DONE]') reply.end();
  else if (!chunk || chunk.type === 'ping' || event === 'ping') return false;
  else format.readChunk(chunk, reply);
  return true;
}

/** A stop can end a stream as quietly as a cut does, so the signal is looked at first. */
function lastEvent(
  reply: GrowingReply,
  interruption: string,
  { signal, apiKey }: RequestOptions,
): ModelEvent {
  const message = reply.toMessage();
  if (signal?.aborted)
    return { type: 'error', reason: 'aborted', error: { ...message, stopReason: 'aborted' } };

  const failure = reply.failure ?? (reply.isWhole ? null : interruption);
  if (failure === null) return { type: 'done', message };
  const text = cutText(withoutSecret(failure, apiKey), MAX_ERROR_CHARS);
  return { type: 'error', reason: 'error', error: { ...message, stopReason: 'error', errorMessage: text } };
}

function describeFailure(error: unknown): string {
  const { status, error: body, cause } = fieldsOf(error);
  // For a refusal, the client of the messages format has the whole JSON body as its text.
  const reason = textOf(fieldsOf(fieldsOf(body).error).message);
  if (status && reason) return `${status} ${reason}`;

  // A dropped connection says just "terminated"; its cause tells that it was the network.
  const code = textOf(fieldsOf(cause).code);
  if (code) return `${errorMessage(error)} (${code})`;
  // The clients say "Connection error." where our own request has told what is wrong.
  return textOf(fieldsOf(cause).message) || errorMessage(error);
}

function timeOutText(waitedMs: number): string {
  return `AI 请求超时（${Math.round(waitedMs / 1000)} 秒没有收到数据），请检查网络或 AI 服务状态`;
}
