/*
 * Holds two measurements of the assistant in processor time. The first runs a whole chat turn over
 * a recorded reply, through `runChat` and `ConversationRun`, and sets it against the bare client
 * library reading the same bytes, once for each model format. The second compacts a transcript of
 * 5000 turns and one of 500, to show how the work grows with the length. No real model takes part
 * in either.
 */
import { createServer } from 'node:http';
import { Anthropic } from '@anthropic-ai/sdk';
import { OpenAI } from 'openai';
import { onTestFinished } from 'vitest';
import { emptyDraft } from '../../common/chat/draft';
import { runChat } from '../../core/services/aichat/agent/runChat';
import { MAX_CONTEXT_TOKENS } from '../../core/services/aichat/constants';
import { ConversationRun } from '../../core/services/aichat/sessions/ConversationRun';
import { compactTranscript } from '../../core/services/aichat/sessions/compactTranscript';
import { textBlock, userMessage } from '../../core/services/llm/messages';
import { buildModel, buildRequestOptions } from '../../core/services/llm/model';
import { callBlock, replyOf, resultOf, TEST_MODEL } from '../../core/services/llm/testMessages';
import { listen } from '../../tests/support/freePort';
import { MODEL_FORMATS, type ModelFormat, startModelServer } from '../../tests/support/peers/modelServer';
import { compare } from './support/compare';
import { cpuTime } from './support/timeWork';

const CHUNKS = 5000;
/**
 * `as const` keeps `stream` a literal `true`, by which both client libraries choose the type that
 * can be iterated. The low `max_tokens` does not shorten the replay, which sends its recorded
 * bytes whatever is asked.
 */
const REQUEST = { model: 'test-model', max_tokens: 1, stream: true } as const;
const QUESTION = { role: 'user', content: '写' } as const;

for (const format of MODEL_FORMATS) {
  compare(`A turn of ${CHUNKS} chunks in the ${format} format`, {
    unit: 'µs',
    rounds: 9,
    prepare: async () => {
      const url = await replayLongReply(format);
      return {
        program: { name: 'loop and drafts', measure: () => cpuTime(() => runTurn(format, url)) },
        baseline: { name: 'bare client', measure: () => cpuTime(() => readWithClient(format, url)) },
      };
    },
  });
}

compare('Compacting 5000 turns against 500', {
  unit: 'µs',
  rounds: 9,
  prepare: async () => {
    // The transcript is built once for each side and outside `compact`, so making it is not
    // measured.
    const side = (turns: number) => {
      const transcript = Array.from({ length: turns }, (_, index) => makeTurn(`${index}`)).flat();
      // The summary is a fixed word, so the time is that of the compacting alone and not of a
      // model.
      const compact = () =>
        compactTranscript('', transcript, MAX_CONTEXT_TOKENS, { summarize: () => '摘要' }, TEST_MODEL);
      return { name: `${turns}:`, measure: () => cpuTime(compact) };
    };
    return { program: side(5000), baseline: side(500) };
  },
});

/** The stream is written once and then only sent again, so that the server's work counts on neither side. */
async function replayLongReply(format: ModelFormat): Promise<string> {
  const model = await startModelServer();
  // The repeated text has four characters, as many as a chunk, so each repeat becomes one chunk.
  model.replyWith('一些文字'.repeat(CHUNKS), { chunkSize: 4 });
  const response = await fetch(`${model.url}/v1/${format === 'openai' ? 'chat/completions' : 'messages'}`, {
    method: 'POST',
    body: JSON.stringify({ ...REQUEST, messages: [QUESTION] }),
  });
  // The body has to be read to its end before the model server is stopped.
  const stream = Buffer.from(await response.arrayBuffer());
  await model.stop();

  // Path and body of the request are ignored. The recording therefore has to come from the same
  // format that the client will speak, which is why each format gets its own.
  const server = createServer((_request, answer) => answer.end(stream));
  onTestFinished(() => void server.close());
  return listen(server);
}

async function runTurn(apiFormat: ModelFormat, apiUrl: string): Promise<void> {
  const stream = { conversationId: 'bench', requestId: 'ai', draft: emptyDraft() };
  // Each payload is turned into JSON and dropped. The cost of writing it out counts, but nobody
  // receives it.
  const run = new ConversationRun(stream, (_channel, payload) => void JSON.stringify(payload));
  await runChat({
    model: buildModel({ provider: 'custom', apiFormat, apiUrl }),
    requestOptions: buildRequestOptions({ apiKey: 'key' }),
    systemPrompt: '',
    history: [],
    prompt: userMessage(QUESTION.content),
    toolSession: { getTools: () => [], canExecute: () => false },
    executeTool: () => '{}',
    // Each chunk goes straight to the run that holds this turn's draft. Both are made anew for
    // every turn, so no measurement starts with the text of the one before.
    onChunk: (chunk) => run.add(chunk),
  });
  run.end();
}

async function readWithClient(format: ModelFormat, baseURL: string): Promise<void> {
  const request = { ...REQUEST, messages: [QUESTION] };
  const stream = await (format === 'openai'
    ? new OpenAI({ baseURL, apiKey: 'key' }).chat.completions.create(request)
    : new Anthropic({ baseURL, apiKey: 'key' }).messages.create(request));
  // The empty body is enough: iterating is what makes the client read and parse the stream.
  for await (const _chunk of stream);
}

/**
 * A turn is a question, a tool call, its result and a reply, so 5000 turns make 20,000 entries.
 * The id ties the call to its result. The text of 1200 characters is in three of the four.
 */
function makeTurn(id: string) {
  const text = '会议记录：下周完成设计。'.repeat(100);
  const note = JSON.stringify({ id, content: text });
  return [userMessage(text), replyOf([callBlock(id)]), resultOf(id, note), replyOf([textBlock(text)])];
}
