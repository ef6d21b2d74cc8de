/*
 * Sends a request in the chat completions format through the OpenAI client and reads the streamed
 * answer. `send` makes a new client for each request and returns the raw response, so that
 * splitting it into events is left to the `readEvents` that is passed in. `readChunk` then adds
 * what one parsed event holds to the reply.
 */
import type { OpenAI } from 'openai';
import { fieldsOf, isRecord } from '../../../../common/isRecord';
import type { GrowingReply } from '../GrowingReply';
import { writeChatCompletionsRequest } from './chatCompletionsRequest';
import { clientOptions } from './clientOptions';
import { type Fields, listOf, numberOf, textOf, type WireFormat } from './WireFormat';

/** Reasons after which a text is not what the model would have said. */
const FAILURES: ReadonlySet<string> = new Set(['content_filter', 'insufficient_system_resource']);

export function chatCompletions(Client: typeof OpenAI, readEvents: WireFormat['readEvents']): WireFormat {
  return {
    send(model, context, options) {
      // The client fills these three from environment variables when they are left undefined; null
      // keeps such values out.
      const client = new Client({
        ...clientOptions(model, options, ['authorization']),
        adminAPIKey: null,
        organization: null,
        project: null,
      });
      const request = writeChatCompletionsRequest(model, context, options);
      return client.chat.completions.create(request, { signal: options.signal }).asResponse();
    },
    readEvents,
    readChunk,
  };
}

function readChunk(chunk: Fields, reply: GrowingReply): void {
  // With `include_usage` the counts come in a chunk whose `choices` is empty. The default lets
  // that chunk reach the usage below.
  const [choice = {}] = listOf(chunk.choices);
  const delta = fieldsOf(choice.delta);
  reply.addThinking(textOf(delta.reasoning_content) || textOf(delta.reasoning));
  reply.addText(textOf(delta.content));
  for (const piece of listOf(delta.tool_calls)) {
    const { name, arguments: args } = fieldsOf(piece.function);
    // Arguments come as pieces of JSON text. A server that sends an object has it written back as
    // such text.
    const json = isRecord(args) ? JSON.stringify(args) : textOf(args);
    reply.addToolCall({ id: textOf(piece.id), index: numberOf(piece.index), name: textOf(name), json });
  }

  if (isRecord(chunk.usage)) {
    reply.count({
      input: numberOf(chunk.usage.prompt_tokens),
      output: numberOf(chunk.usage.completion_tokens),
      totalTokens: numberOf(chunk.usage.total_tokens),
    });
  }

  const reason = textOf(choice.finish_reason);
  // A chunk without a reason ends nothing. `tool_calls` counts as 'stop', like every reason but
  // 'length' and the failures.
  if (FAILURES.has(reason)) reply.fail(reason);
  else if (reason) reply.finish(reason === 'length' ? 'length' : 'stop');
}
