/*
 * Runs whole turns of runChat against a mock model server, once per format, and checks the chunks
 * sent out, the messages kept and the requests received. A test queues the model's replies, calls
 * run with the options it overrides, and then reads server.requests, which has one entry per
 * request, refused ones included. The default tool echoes its arguments, so a scripted call also
 * scripts its own result. The last test needs broken arguments and runs in the openai format
 * alone.
 */
import { describe, expect, test, vi } from 'vitest';
import type { ChatChunk } from '../../../../common/types/ai/chatChunk';
import { callTool, callTools, MODEL_FORMATS } from '../../../../tests/support/peers/modelServer';
import { useModelServer } from '../../../../tests/support/peers/useModelServer';
import { IMAGE_DROPPED_NOTE, textBlock, userMessage } from '../../llm/messages';
import { buildModel, buildRequestOptions } from '../../llm/model';
import { PICTURE, PICTURE_URL, replyOf, toolNamed } from '../../llm/testMessages';
import { BUDGET_STOP_PROMPT } from './notices';
import { runChat } from './runChat';
import type { ChatRequest } from './types';

/**
 * Shared by the tests, whose counts and indexes rely on its requests starting empty each time.
 */
const server = useModelServer();
const CARD = { requiresConfirmation: true, actionId: 'card' };

const times = <Item>(count: number, make: (index: number) => Item) =>
  Array.from({ length: count }, (_, index) => make(index));
/**
 * The closing request is recognised by its tool_choice, which the other requests leave unset.
 */
const isClosing = () => server.requests.map(({ body }) => body.tool_choice !== undefined);

describe.each(MODEL_FORMATS)('in the %s format', (format) => {
  /** Unless a test says otherwise, a tool answers its own arguments. */
  async function run(more: Partial<ChatRequest> = {}) {
    const chunks: ChatChunk[] = [];
    const result = await runChat({
      model: buildModel(server.config(format), undefined, { vision: true }),
      requestOptions: buildRequestOptions(server.config()),
      systemPrompt: '规则',
      history: [userMessage('早先')],
      prompt: userMessage('问题'),
      toolSession: { getTools: () => ['echo', 'web_search'].map(toolNamed), canExecute: () => true },
      // Echoing lets the arguments set the result's fields: delivered, error or success in a call
      // come back as if the tool had said them.
      executeTool: (_name, args) => JSON.stringify(args),
      onChunk: (chunk) => chunks.push(chunk),
      ...more,
    });
    return {
      ...result,
      chunks,
      results: chunks.flatMap((chunk) => (chunk.type === 'tool_end' ? chunk.result : [])),
    };
  }

  test('calls run in order, also of tools that are not on offer, and new tools come with the next request', async () => {
    const offered = ['open'];
    server.reply({ content: '先看。', ...callTools(['open', { skill: 'notes' }], ['guess', {}]) }, '答案');
    const { chunks, content, newMessages } = await run({
      toolSession: { getTools: () => offered.map(toolNamed), canExecute: () => true },
      // push returns the new length, so the call to open answers 2 and guess answers 3. The next
      // request reads the list afresh and offers three tools.
      executeTool: async (name) => `{"count":${offered.push(name === 'open' ? 'read' : 'write')}}`,
    });

    expect(chunks).toEqual([
      { type: 'content', content: '先看。' },
      { type: 'tool_call_prepare', name: 'open' },
      { type: 'tool_call_prepare', name: 'guess' },
      { type: 'tool_start', name: 'open', args: { skill: 'notes' } },
      { type: 'tool_end', name: 'open', result: '{"count":2}' },
      { type: 'tool_start', name: 'guess', args: {} },
      { type: 'tool_end', name: 'guess', result: '{"count":3}' },
      { type: 'content', content: '\n\n' },
      { type: 'content', content: '答案' },
    ]);
    expect(content).toBe('先看。\n\n答案');
    expect(newMessages.map(({ role }) => role)).toEqual([
      'user',
      'assistant',
      'toolResult',
      'toolResult',
      'assistant',
    ]);
    expect(server.requests.map(({ tools }) => tools)).toEqual([['open'], ['open', 'read', 'write']]);
  });

  // A plain card has no rendering and no failure, so the tools stop after the first round. The
  // second call is answered with an error in place of a run. There are two requests in all, so the
  // nudge was not sent.
  test('after a card the closing request keeps its tools, and a call in it is not run', async () => {
    const executeTool = vi.fn(() => JSON.stringify(CARD));
    server.reply(callTool('echo'), callTool('echo'));
    const result = await run({ executeTool, phantomNudge: () => '（系统提示）' });
    expect(result).toMatchObject({ taskStatus: 'awaiting_confirmation', pendingConfirmation: true });
    expect(result.results[1]).toBe('{"success":false,"error":"本轮已停止调用工具，请直接用文字回答。"}');
    expect(result.newMessages.at(-1)).toMatchObject({ role: 'toolResult', isError: true });
    expect(executeTool).toHaveBeenCalledOnce();
    expect(isClosing()).toEqual([false, true]);
    expect(server.requests[1]?.tools).toEqual(['echo', 'web_search']);
  });

  test('a rendered result or a failure buys a correction, at most twice', async () => {
    // Rounds one and two may go on, the first for its rendering and the second for its failure.
    // The third is rendered again, but roundsAfterCard is then 3, above the limit of 2, so the
    // fourth request closes.
    const rendered = callTool('echo', { delivered: true, rendered: { elements: 3 } });
    server.reply(rendered, callTool('echo', { error: '错' }), rendered, '完成');
    expect(await run()).toMatchObject({ taskStatus: 'delivered', pendingConfirmation: false });
    expect(isClosing()).toEqual([false, false, false, true]);
  });

  const same = callTool('echo', { page: 1 });
  // For budget, 24 different pages make progress each time and use up the rounds. For no_progress,
  // the stall count runs 0, 1, 2, is reset by a new call, then runs 1, 2, 3, as a known answer and
  // a failure both count. For context_budget, the long text counts twice, as argument and as
  // echoed result, and the result stays whole because it follows the latest call.
  test.each([
    ['budget', times(24, (page) => callTool('echo', { page }))],
    ['no_progress', [same, same, same, callTool('echo'), same, callTool('echo', { success: false }), same]],
    ['context_budget', [callTool('echo', { text: 'x'.repeat(103_000) })]],
  ])('the tools are stopped for "%s"', async (stopReason, replies) => {
    for (const reply of replies) server.replyWith(reply, { chunkSize: 10_000 });
    server.reply('还没做完');
    expect(await run({ phantomNudge: () => '（系统提示）' })).toMatchObject({
      taskStatus: 'incomplete',
      stopReason,
    });
    expect(isClosing().indexOf(true)).toBe(replies.length);
    expect(server.requests.at(-1)?.text).toContain(BUDGET_STOP_PROMPT);
  });

  test('the search is taken off the offer after three', async () => {
    // All four come in one reply and all run: the limit of three bears on what the next request
    // offers, not on calls already made.
    server.reply(callTools(...times(4, (page) => ['web_search', { page }] as const)), '答案');
    expect((await run()).results).toHaveLength(4);
    expect(server.requests[1]?.tools).toEqual(['echo']);
  });

  test('old outputs are shortened in the request only', async () => {
    server.reply(callTool('echo', { page: 1 }), callTool('echo', { page: 2 }), '答案');
    // Each answer repeats its page digit 80,000 times. At the third request the first answer lies
    // before the latest call and is shortened, while the second follows it and is kept.
    const { newMessages } = await run({ executeTool: (_name, { page }) => String(page).repeat(80_000) });
    expect(server.requests[2]?.text).not.toContain('1'.repeat(500));
    expect(server.requests[2]?.text).toContain('2'.repeat(80_000));
    expect(JSON.stringify(newMessages)).toContain('1'.repeat(80_000));
  });

  test('the windows get the whole card and the model gets the pictures', async () => {
    const card = {
      ...CARD,
      args: { content: '长'.repeat(5000), id: 1 },
      context: { referenceImages: ['REFERENCE'] },
    };
    const answers = [
      { delivered_image: PICTURE_URL, path: 'a.png' },
      { ...card, preview_image: PICTURE_URL },
    ];
    server.reply(callTools(['echo', {}], ['echo', {}]), '请确认');
    const { results } = await run({ executeTool: () => JSON.stringify(answers.shift()) });

    // The picture fields are gone from what the windows get; the card's long content and reference
    // image stay.
    expect(results).toEqual(['{"ok":true,"path":"a.png"}', JSON.stringify(card)]);
    const sent = server.requests[1]?.text ?? '';
    // Three parts mean that the picture occurs twice, once for each answer.
    expect(sent.split(PICTURE.data)).toHaveLength(3);
    expect(sent).toMatch(/（已提交，5000 字符，此处省略）.*referenceImageCount/);
    expect(sent).not.toMatch(/长长|REFERENCE/);
  });

  test('a model that refuses pictures is asked without them from then on', async () => {
    // The refusal comes before any event, so ModelRequests may ask again. The tool round then
    // brings a third request, which shows that the concession lasts.
    server.reply(
      { error: { message: 'This model does not support image input' }, status: 400 },
      same,
      '答案',
    );
    const { content, newMessages } = await run({
      prompt: { role: 'user', content: [PICTURE], timestamp: 0 },
    });
    expect(content).toBe('答案');
    expect(server.requests.map(({ text }) => text.includes(PICTURE.data))).toEqual([true, false, false]);
    expect(server.requests[2]?.text).toContain(IMAGE_DROPPED_NOTE);
    expect(newMessages[0]?.content).toEqual([PICTURE]);
  });

  // The last column is what each request offers: the refused one, its retry and the one after the
  // tool call. The fourth message also matches the later reasoning_content pattern, but the first
  // match wins, so reasoning is returned rather than stripped.
  test.each([
    ['tools', 'registry.ollama.ai/library/gemma:2b does not support tools', [['echo', 'web_search'], [], []]],
    [
      'reasoning beside tools',
      "To use function tools, use /v1/responses or set reasoning_effort to 'none'.",
      times(3, () => ['echo', 'web_search']),
    ],
    [
      'long ids',
      'Tool call IDs should be alphanumeric strings with length 9!',
      times(3, () => ['echo', 'web_search']),
    ],
    [
      'replies without reasoning',
      'The reasoning_content in the thinking mode must be passed back to the API.',
      times(3, () => ['echo', 'web_search']),
    ],
  ])('a model that refuses %s is asked without from then on', async (_what, message, tools) => {
    server.reply({ error: { message }, status: 400 }, same, '答案');
    expect((await run()).content).toBe('答案');
    expect(server.requests.map((request) => request.tools)).toEqual(tools);
    if (format === 'openai') {
      const effort = message.includes('effort') ? 'none' : undefined;
      expect(server.requests.map(({ body }) => body.reasoning_effort)).toEqual([undefined, effort, effort]);
    }
  });

  test.each(['Extra inputs are not permitted', "property 'reasoning_content' is unsupported"])(
    'thoughts of earlier replies are left out from then on after %j',
    async (message) => {
      const model = buildModel(server.config(format), undefined, { vision: true });
      // ModelRequests strips thoughts only if some message has one, so the history needs this
      // block; without it the error would be thrown.
      const thought = { type: 'thinking', thinking: '早先想过', signature: 'seal' } as const;
      server.reply({ error: { message }, status: 422 }, same, '答案');
      const history = [userMessage('早先'), replyOf([thought, textBlock('早先答过')], model)];
      expect((await run({ model, history })).content).toBe('答案');
      expect(server.requests.map(({ text }) => text.includes('早先想过'))).toEqual([true, false, false]);
      expect(server.requests[2]?.text).not.toContain('reasoning_content');
    },
  );

  test('a conversation that is too long for the model goes without its oldest turns, but never without the question', async () => {
    const tooLong = { error: { message: 'the request exceeds the available context size' }, status: 400 };
    // Messages 0 to 7 are history and the question is 8. The first refusal moves the start to 5,
    // the middle of turns 1 to 8, and the second to 7, the middle of 6 to 8. The third attempt is
    // accepted with 第7问 and the question.
    const history = times(8, (index) => userMessage(`第${index}问`));
    server.reply(tooLong, tooLong, same, '答案');
    expect(await run({ history })).toMatchObject({ content: '答案', omitsOldest: true });
    expect(server.requests.map(({ text }) => text.includes('第0问'))).toEqual([true, false, false, false]);
    expect(server.requests[3]?.text).toMatch(/第7问.*问题/);

    // With no history there is nothing older to drop, so the error comes through after a single
    // request, the fifth in all.
    server.reply(tooLong);
    await expect(run({ history: [] })).rejects.toThrow('context size');
    expect(server.requests).toHaveLength(5);
  });

  test('a tool that throws fails its call, and the turn goes on', async () => {
    server.reply(same, '抱歉');
    const result = await run({
      executeTool: () => {
        throw new Error('磁盘已满');
      },
    });
    expect(result).toMatchObject({ content: '抱歉', results: ['{"success":false,"error":"磁盘已满"}'] });
  });

  test('a claimed card is asked for once', async () => {
    // The second reply claims a card too, yet it ends the turn instead of drawing another nudge.
    server.reply('请点击确认', '请再点击确认');
    const result = await run({ phantomNudge: (text) => `（系统提示）${text}` });
    expect(result).toMatchObject({ content: '请点击确认\n\n请再点击确认', retriedPhantomClaim: true });
    expect(server.requests[1]?.text).toContain('（系统提示）请点击确认');
  });

  test('a stop does not wait for a tool, and the next call never starts', async () => {
    const stop = new AbortController();
    // The promise never settles and only schedules the abort, so nothing but the stop can end the
    // wait.
    const executeTool = vi.fn(() => new Promise<string>(() => setTimeout(() => stop.abort())));
    server.reply(callTools(['echo', {}], ['echo', {}]));
    await expect(run({ executeTool, abortSignal: stop.signal })).rejects.toMatchObject({
      name: 'AbortError',
    });
    expect(executeTool).toHaveBeenCalledOnce();
  });

  test('without tools none is declared or run', async () => {
    const executeTool = vi.fn(() => '{}');
    // The model calls a tool though none was declared. The call is not run, and the turn ends with
    // the next reply, whose length finish marks it as truncated.
    server.reply(same, { content: '一半', finishReason: 'length' });
    expect(await run({ executeTool, disableTools: true })).toMatchObject({
      truncated: true,
      finishReason: 'length',
    });
    expect(server.requests[0]?.body).not.toHaveProperty('tools');
    expect(executeTool).not.toHaveBeenCalled();
  });

  // In the other format the mock cannot send broken arguments.
  if (format !== 'openai') return;

  test('a call whose arguments were cut off is not run', async () => {
    const executeTool = vi.fn(() => '{}');
    // The arguments break off inside a string and are no valid JSON. The call gets a result saying
    // it was not run.
    server.reply(
      { toolCalls: [{ name: 'echo', arguments: '{"content":"一半' }], finishReason: 'length' },
      '重来',
    );
    expect((await run({ executeTool })).results).toEqual([expect.stringContaining('没有执行')]);
    expect(executeTool).not.toHaveBeenCalled();
  });
});
