/*
 * Sends a request in the messages format through the Anthropic client and reads the streamed
 * answer. `send` returns the raw response, `readEvents` is passed in, and `readChunk` sorts the
 * parsed events by their type. Text, thinking, tool calls and counts all go into the one growing
 * reply, which is ended by `message_stop`.
 */
import type { Anthropic } from '@anthropic-ai/sdk';
import { fieldsOf, isRecord } from '../../../../common/isRecord';
import type { GrowingReply } from '../GrowingReply';
import { clientOptions } from './clientOptions';
import { writeMessagesRequest } from './messagesRequest';
import { type Fields, numberOf, textOf, type WireFormat } from './WireFormat';

/**
 * Stop reasons that mean the reply lacks its end. `satisfies` has the compiler check the spelling,
 * while the wider type lets `includes` take any string.
 */
const CUT_OFF: readonly string[] = [
  'max_tokens',
  'model_context_window_exceeded',
] satisfies Anthropic.StopReason[];

export function messagesFormat(Client: typeof Anthropic, readEvents: WireFormat['readEvents']): WireFormat {
  return {
    send(model, context, options) {
      const headers = ['x-api-key', 'anthropic-version'];
      // Left undefined, `authToken` would be read from the environment by the client. Null
      // prevents that.
      const client = new Client({ ...clientOptions(model, options, headers), authToken: null });
      const request = writeMessagesRequest(model, context, options);
      return client.messages.create(request, { signal: options.signal }).asResponse();
    },
    readEvents,
    readChunk,
  };
}

/**
 * Event types that aren't listed, such as `ping`, change nothing.
 */
function readChunk(chunk: Fields, reply: GrowingReply): void {
  const index = numberOf(chunk.index);
  const delta = fieldsOf(chunk.delta);
  switch (chunk.type) {
    case 'message_start':
      readUsage(fieldsOf(chunk.message).usage, reply);
      break;
    case 'content_block_start':
      readBlockStart(fieldsOf(chunk.content_block), index, reply);
      break;
    case 'content_block_delta':
      readContent(delta, reply);
      // Pieces of arguments carry no id, so the block's index is what ties them to the call begun
      // by `content_block_start`.
      if (delta.type === 'input_json_delta') reply.addToolCall({ index, json: textOf(delta.partial_json) });
      break;
    case 'message_delta':
      readUsage(chunk.usage, reply);
      // `end_turn` and `tool_use` both become 'stop'; `max_tokens` becomes 'length'. Without a
      // stop reason the event only brings counts.
      if (delta.stop_reason) reply.finish(CUT_OFF.includes(textOf(delta.stop_reason)) ? 'length' : 'stop');
      break;
    case 'message_stop':
      reply.end();
  }
}

function readBlockStart(block: Fields, index: number | undefined, reply: GrowingReply): void {
  readContent(block, reply);
  if (block.type !== 'tool_use') return;
  // Some relays give the arguments here, whole, and no pieces afterwards.
  reply.addToolCall({ id: textOf(block.id), index, name: textOf(block.name), given: fieldsOf(block.input) });
}

/**
 * Serves block starts and deltas alike, since both name their fields `thinking`, `signature` and
 * `text`.
 */
function readContent(piece: Fields, reply: GrowingReply): void {
  reply.addThinking(textOf(piece.thinking), textOf(piece.signature));
  reply.addText(textOf(piece.text));
}

function readUsage(usage: unknown, reply: GrowingReply): void {
  if (!isRecord(usage)) return;
  reply.count({
    input: numberOf(usage.input_tokens),
    output: numberOf(usage.output_tokens),
    cacheRead: numberOf(usage.cache_read_input_tokens),
    cacheWrite: numberOf(usage.cache_creation_input_tokens),
  });
}
