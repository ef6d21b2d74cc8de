/*
 * Checks what is sent to a model server and what is made of its answers, through a mock server
 * that plays queued replies and records the requests. The first group runs in every wire format
 * and covers replies, failures, stopping and generateText's continuations. The second sends
 * histories with tool calls, results, pictures and thinking, and compares the request bodies,
 * since the formats have different rules for them. `ask` sends one request with a fixed system
 * prompt and one tool; a test queues its replies before it and looks at `server.requests` after
 * it.
 */
import { afterEach, describe, expect, test, vi } from 'vitest';
import { fieldsOf } from '../../../common/isRecord';
import {
  callTools,
  MODEL_FORMATS,
  MODEL_KEY,
  type ModelFormat,
} from '../../../tests/support/peers/modelServer';
import { useModelServer } from '../../../tests/support/peers/useModelServer';
import { normalizeModelError } from './errors';
import { generateText, mergeContinuationContent, type TextRequest } from './generateText';
import { IMAGE_DROPPED_NOTE, textBlock, toolCallsOf, userMessage } from './messages';
import { buildModel, buildRequestOptions } from './model';
import { openStream, readReply } from './stream';
import { callBlock, PICTURE, replyOf, resultOf, toolNamed } from './testMessages';
import type { AgentMessage, ReplyEvent, RequestOptions } from './types';

/**
 * The tests count requests from index 0, so they rely on an empty record at the start of each
 * test.
 */
const server = useModelServer();
// A variable left stubbed would reach the clients in the tests that follow.
afterEach(() => vi.unstubAllEnvs());

const modelFor = (format: ModelFormat, vision = true) =>
  buildModel(server.config(format), undefined, { vision });

function ask(
  model: ReturnType<typeof modelFor>,
  messages: readonly AgentMessage[] = [userMessage('你好')],
  options: Partial<RequestOptions> = {},
  onEvent?: (event: ReplyEvent) => void,
) {
  const context = { systemPrompt: '规则', messages, tools: [toolNamed('read_note')] };
  // The given options come last and so win over the defaults, which is how single tests add a
  // signal, a token limit or a tool choice.
  return readReply(
    openStream(model, context, { ...buildRequestOptions(server.config()), ...options }),
    onEvent,
  );
}

describe.each(MODEL_FORMATS)('in the %s format', (format) => {
  const generate = (more: Partial<TextRequest>) =>
    generateText({
      model: modelFor(format),
      messages: [{ role: 'user', content: '写' }],
      requestOptions: buildRequestOptions(server.config()),
      ...more,
    });

  test('a reply arrives with its thinking, text, calls and counts', async () => {
    // Holds the count names of both formats, so that one reply serves either of them.
    const usage = { prompt_tokens: 7, completion_tokens: 3, input_tokens: 7, output_tokens: 3 };
    const calls = callTools(['read_note', { id: 5 }], ['search_notes', {}]);
    server.replyWith({ reasoning: '想一想', content: '我来读一下', ...calls, usage }, { chunkSize: 2 });
    const events: ReplyEvent[] = [];
    const reply = await ask(modelFor(format), undefined, {}, (event) => events.push(event));

    expect(reply).toMatchObject({
      stopReason: 'stop',
      usage: { input: 7, output: 3 },
      content: [
        { type: 'thinking', thinking: '想一想' },
        { type: 'text', text: '我来读一下' },
        { type: 'toolCall', name: 'read_note', arguments: { id: 5 } },
        { type: 'toolCall', name: 'search_notes', arguments: {} },
      ],
    });
    const said = events.map((event) => ('name' in event ? event.name : event.delta));
    // With chunks of two characters, the three of the thinking arrive as 2 + 1 and the five of the
    // text as 2 + 2 + 1. Each call is announced once, by its name.
    expect(said).toEqual(['想一', '想', '我来', '读一', '下', 'read_note', 'search_notes']);
  });

  test('nothing of the computer or its environment goes with the key', async () => {
    // The client libraries read such variables on their own and would turn them into headers, for
    // example for the organization.
    for (const name of ['OPENAI_ORG_ID', 'OPENAI_PROJECT_ID', 'ANTHROPIC_AUTH_TOKEN'])
      vi.stubEnv(name, 'private');
    for (const name of ['OPENAI_CUSTOM_HEADERS', 'ANTHROPIC_CUSTOM_HEADERS'])
      vi.stubEnv(name, 'x-own: private');
    server.reply('好');
    await ask(modelFor(format));
    const headers = JSON.stringify(server.requests[0]?.headers);
    expect(headers).toContain(MODEL_KEY);
    // `stainless` is in the names of headers in which the clients describe the system and runtime,
    // and `/JS` is in their user agent.
    expect(headers).not.toMatch(/private|stainless|\/JS/);
  });

  test('half an emoji, an empty reply and pictures for a model that cannot see stay here', async () => {
    server.reply('好');
    // The lone surrogate becomes U+FFFD while the whole emoji stays. The last part is a backslash
    // followed by plain letters, which must survive: a replacement made on the finished JSON text
    // could mistake it for an escape. The reply with only a space is dropped by `fitTo`, so the
    // role `assistant` must not occur in the request.
    await ask(modelFor(format, false), [
      userMessage('半个\ud83d，整个😀，字面 \\ud83d'),
      replyOf([textBlock(' ')]),
      { role: 'user', content: [PICTURE], timestamp: 0 },
    ]);
    const sent = server.requests[0]?.text;
    expect(sent).toContain('半个\ufffd，整个😀，字面 \\\\ud83d');
    expect(sent).toContain(IMAGE_DROPPED_NOTE);
    expect(sent).not.toMatch(/assistant|UElD/);
  });

  test('a refused request is made once, and its text is without the key', async () => {
    // A retry would get the second reply and succeed, so both the rejection and the count of one
    // show that there was none. The clients repeat a request after a 500 unless told otherwise.
    server.reply({ error: { message: `Wrong key ${MODEL_KEY}` }, status: 500 }, '第二次');
    await expect(ask(modelFor(format))).rejects.toThrow('Wrong key ***');
    expect(server.requests).toHaveLength(1);
  });

  test('a dropped connection reads as a network failure', async () => {
    server.replyWith('一二三四五六七八', { chunkSize: 1, latency: 5, truncateAfterChunks: 4 });
    const text = await ask(modelFor(format)).catch(normalizeModelError);
    expect(text).toBe('网络请求失败，请检查网络或 AI 配置后重试');
  });

  test('a stop in the middle is no error of the provider', async () => {
    server.replyWith('一二三四五六七八', { chunkSize: 1, latency: 20 });
    const stop = new AbortController();
    // The first event already aborts, while the rest of the text is still on its way. lastEvent
    // looks at the signal before anything else, so readReply throws the abort error and not one
    // about a cut.
    const asking = ask(modelFor(format), undefined, { signal: stop.signal }, () => stop.abort());
    await expect(asking).rejects.toMatchObject({ name: 'AbortError', message: '已取消生成' });
  });

  test('a custom provider without an address is not asked at the vendor', async () => {
    // openStream checks the address before it loads a client, because a client without one would
    // take the key to its vendor.
    const model = buildModel({ provider: 'custom', apiFormat: format });
    await expect(ask(model)).rejects.toThrow('请先配置自定义API地址');
  });

  test('a text that was cut off is continued without its echo', async () => {
    const usage = { prompt_tokens: 10, completion_tokens: 5, input_tokens: 10, output_tokens: 5 };
    // The second reply opens a code fence and repeats `brown fox`, the end of the first. Both are
    // removed, so only ` jumps` is added to the content and handed to `onToken`. The counts of the
    // two requests are summed: 10 + 10 and 5 + 5.
    server.reply(
      { content: 'the quick brown fox', finishReason: 'length', usage },
      { content: '```js\nbrown fox jumps', usage },
    );
    const tokens: string[] = [];
    expect(await generate({ autoContinue: true, onToken: (token) => tokens.push(token) })).toEqual({
      content: 'the quick brown fox jumps',
      finishReason: 'stop',
      truncated: false,
      usage: { prompt_tokens: 20, completion_tokens: 10, total_tokens: 30 },
      reasoningOnly: false,
    });
    expect(tokens).toEqual(['the quick brown fox', ' jumps']);
    expect(server.requests[1]?.text).toMatch(/quick brown fox.*上一条回复因为长度被截断了/);
  });

  test('continuing ends after nine requests', async () => {
    // This answer fits every request and always claims to be cut off, so only the limit can end
    // the loop. The repeated single character is no echo: all nine are kept, and the result still
    // says that it is truncated.
    server.mock.on({}, { content: '又', finishReason: 'length' });
    expect(await generate({ autoContinue: true })).toMatchObject({
      content: '又'.repeat(9),
      truncated: true,
    });
  });
});

test('an echo of five characters may be meant', () => {
  // `hello` ends the first text and starts the second, but five characters could be a coincidence
  // and are kept. The nine of `brown fox` in the test above are taken for an echo.
  expect(mergeContinuationContent('a hello', 'hello b').added).toBe('hello b');
});

describe('a history with tools', () => {
  // `author` is the id of the model that wrote the reply. With the default it is the model being
  // asked, which gets its own thinking back; any other id makes it a foreign reply. The id with a
  // dot and the bitmap are there because the messages format takes neither.
  const history = (format: ModelFormat, author = 'test-model'): AgentMessage[] => [
    userMessage('看图'),
    replyOf(
      [
        { type: 'thinking', thinking: '想', signature: 'seal' },
        callBlock('a.1', 'read_note', { id: 1 }),
        callBlock('b12345678'),
      ],
      { ...modelFor(format), id: author },
    ),
    resultOf('a.1', '一', PICTURE),
    resultOf('b12345678', '二', { ...PICTURE, mimeType: 'image/bmp' }),
    userMessage('然后'),
  ];

  test('as chat completions has its pictures behind the results', async () => {
    server.reply('好');
    await ask(modelFor('openai'), history('openai'), { toolChoice: 'none', maxTokens: 9 });
    expect(server.requests[0]).toMatchObject({ path: '/v1/chat/completions', tools: ['read_note'] });
    // toMatchObject wants arrays of the same length, so these seven messages are all that is sent.
    // The pictures follow in a user message after the last result, since nothing may stand between
    // the results of one reply.
    expect(server.requests[0]?.body).toMatchObject({
      tool_choice: 'none',
      max_tokens: 9,
      messages: [
        { role: 'system', content: '规则' },
        { role: 'user', content: '看图' },
        {
          reasoning_content: '想',
          tool_calls: [{ id: 'a.1', function: { arguments: '{"id":1}' } }, { id: 'b12345678' }],
        },
        { role: 'tool', tool_call_id: 'a.1', content: '一' },
        { role: 'tool', tool_call_id: 'b12345678', content: '二' },
        { role: 'user', content: [{ type: 'text' }, { type: 'image_url' }, { type: 'image_url' }] },
        { role: 'user', content: '然后' },
      ],
    });
  });

  test('as messages has all results in one turn, and no bitmap', async () => {
    server.reply('好');
    await ask(modelFor('anthropic'), history('anthropic'), { toolChoice: 'none' });
    expect(server.requests[0]).toMatchObject({ path: '/v1/messages', tools: ['read_note'] });
    // The id `a.1` becomes `a_1` in the call and in its result, which have to agree. Both results
    // and the next question share one user turn, and a text stands in for the bitmap. `max_tokens`
    // is sent although no limit was given, because this format requires one.
    expect(server.requests[0]?.body).toMatchObject({
      system: '规则',
      tool_choice: { type: 'none' },
      max_tokens: 32_000,
      messages: [
        { role: 'user', content: [{ text: '看图' }] },
        {
          role: 'assistant',
          content: [{ signature: 'seal' }, { id: 'a_1', input: { id: 1 } }, { id: 'b12345678' }],
        },
        {
          role: 'user',
          content: [
            { tool_use_id: 'a_1', content: [{ text: '一' }, { source: { data: PICTURE.data } }] },
            { tool_use_id: 'b12345678', content: [{ text: '二' }, { type: 'text' }] },
            { text: '然后' },
          ],
        },
      ],
    });
  });

  test('lets the sides take turns, and gives other models no ids or names that they refuse', async () => {
    const another = { ...modelFor('openai'), id: 'another-model' };
    server.reply('好');
    // This history breaks several rules at once: it starts with a reply, has two replies in a row
    // and goes from a tool result straight to a question. The call comes from another model, with
    // an id and a tool name that not every endpoint accepts.
    await ask(modelFor('openai'), [
      replyOf([textBlock('（用户已确认）一')]),
      replyOf([textBlock('（用户已确认）二')]),
      userMessage('问'),
      replyOf([callBlock('call_1', 'multi_tool_use.parallel')], another),
      resultOf('call_1', '一'),
      userMessage('请说明'),
    ]);
    const [, ...messages] = server.requests[0]?.body.messages ?? [];
    const id = expect.stringMatching(/^[a-z\d]{9}$/);
    // Placeholders fill the missing turns, the two replies are joined by a blank line, and the dot
    // in the tool name becomes an underscore.
    expect(messages).toEqual([
      { role: 'user', content: '（无内容）' },
      { role: 'assistant', content: '（用户已确认）一\n\n（用户已确认）二' },
      { role: 'user', content: '问' },
      {
        role: 'assistant',
        content: null,
        tool_calls: [
          { id, type: 'function', function: { name: 'multi_tool_use_parallel', arguments: '{}' } },
        ],
      },
      { role: 'tool', tool_call_id: id, content: '一' },
      { role: 'assistant', content: '（无内容）' },
      { role: 'user', content: '请说明' },
    ]);
  });

  test('has short ids and reasoning everywhere once the model has asked for them', async () => {
    server.reply('好');
    const own = [userMessage('问'), replyOf([callBlock('a.1')], modelFor('openai')), resultOf('a.1', '一')];
    // Unlike in the chat completions test above, even the model's own id `a.1` is now replaced.
    // The reply had no thinking, so a single space stands in for its reasoning.
    await ask(modelFor('openai'), own, { shortensIds: true, returnsReasoning: true });
    expect(server.requests[0]?.body.messages.slice(2)).toMatchObject([
      { reasoning_content: ' ', tool_calls: [{ id: expect.stringMatching(/^\w{9}$/) }] },
      { tool_call_id: expect.stringMatching(/^\w{9}$/) },
    ]);
  });

  // Each list holds what the three replies of the history carry. One real thought is enough for
  // the later replies to get a space as a placeholder; without any, the field is left out. A
  // change of model drops the thought and the placeholders with it, while `deepseek` gets them
  // even when nothing was reasoned.
  test.each([
    ['has reasoned', '想', {}, ['想', ' ', ' ']],
    ['has not reasoned', '', {}, [undefined, undefined, undefined]],
    ['is another now', '想', { id: 'another-model' }, [undefined, undefined, undefined]],
    ['is of DeepSeek', '', { provider: 'deepseek' }, [' ', ' ', ' ']],
  ] as const)(
    'returns reasoning with every reply when the model %s',
    async (_when, thinking, change, sent) => {
      server.reply('好');
      const author = modelFor('openai');
      // Only the model being asked is changed; the replies keep `author`, and the difference
      // between the two is what the third row tests.
      await ask({ ...author, ...change }, [
        userMessage('问'),
        replyOf([{ type: 'thinking', thinking }, callBlock('a.1')], author),
        resultOf('a.1', '一'),
        replyOf([textBlock('答')], author),
        userMessage('再问'),
        replyOf([textBlock('再答')], author),
        userMessage('三问'),
      ]);
      const messages = server.requests[0]?.body.messages.map(fieldsOf) ?? [];
      const replies = messages.filter(({ role }) => role === 'assistant');
      expect(replies.map(({ reasoning_content }) => reasoning_content)).toEqual(sent);
    },
  );

  test('has thoughts where the endpoint had written them, and only beside calls', async () => {
    const thoughts = '<think>\n想\n</think>\n\n';
    const model = modelFor('openai');
    server.reply({ content: `${thoughts}查一下`, ...callTools(['read_note', {}]) }, `${thoughts}好`, '再见');
    const call = await ask(model);
    const question = [userMessage('你好'), call, ...toolCallsOf(call).map(({ id }) => resultOf(id, '一'))];
    // The inner `ask` runs first and makes the second request, so the history checked below is
    // that of the third, at index 2. The thoughts beside the call go back inside the text just as
    // they came, and those of the plain answer are left out.
    await ask(model, [...question, await ask(model, question), userMessage('再问')]);
    const written = server.requests[2]?.body.messages.map(fieldsOf) ?? [];
    expect(written.map(({ content }) => content)).toEqual([
      '规则',
      '你好',
      `${thoughts}查一下`,
      '一',
      '好',
      '再问',
    ]);
    expect(server.requests[2]?.text).not.toContain('reasoning_content');
  });

  test.each(MODEL_FORMATS)('keeps the thinking of another model back (%s)', async (format) => {
    server.reply('好');
    await ask(modelFor(format), history(format, 'another-model'));
    // The character occurs in this history only as the thinking, so searching the whole request
    // finds it in whatever field it might be sent.
    expect(server.requests[0]?.text).not.toContain('想');
  });
});
