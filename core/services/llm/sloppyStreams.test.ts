/*
 * Runs openStream and readReply against a real HTTP server on this machine that answers as
 * imperfect providers do: it ends early, hangs, cuts the connection, redirects or sends malformed
 * events. Each test sets the shared `answer`, directly or through `serve` or `drip`, and then
 * calls `ask`, which builds a model for that server and reads the reply to its end. A good reply
 * comes back as a message; a failure rejects, and normalizeModelError turns it into the text that
 * is compared. Because `answer` is shared, the tests have to run one after another.
 */
import { createServer, type ServerResponse } from 'node:http';
import { afterAll, beforeAll, describe, expect, onTestFinished, test } from 'vitest';
import { listen } from '../../../tests/support/freePort';
import type { ModelFormat } from '../../../tests/support/peers/modelServer';
import { WebPageError } from '../../utils/webPage';
import { normalizeModelError } from './errors';
import { userMessage } from './messages';
import { buildModel } from './model';
import { openStream, readReply } from './stream';

const NETWORK = '网络请求失败，请检查网络或 AI 配置后重试';
const INCOMPLETE = 'AI 服务的回复不完整，请检查 API 地址后重试';
const BUSY = 'AI 服务暂时不可用，请稍后重试';
const DONE = 'data: [DONE]\n\n';
/**
 * Neither symbol is written to the response. `serve` only looks whether the list contains it,
 * after all other pieces have gone out, so its place in the list has no effect.
 */
const HANG = Symbol('the connection stays open');
const DROP = Symbol('the connection is cut');

/** An object is sent as an event, a text as it is. */
type Piece = object | string | typeof HANG | typeof DROP;

let answer: (response: ServerResponse) => void;
let apiUrl = '';
const JSON_HEADERS = { 'content-type': 'application/json' };
/**
 * Without `resume` nothing would read the request's body, and `end` would not come. `answer` is
 * looked up at that moment, so a test can replace it while the server is running.
 */
const server = createServer((request, response) => request.resume().on('end', () => answer(response)));
beforeAll(async () => {
  apiUrl = await listen(server);
});
afterAll(() => {
  // `close` stops new connections but lets active ones go on, so a connection that a test left
  // hanging is cut first.
  server.closeAllConnections();
  server.close();
});

/**
 * openStream does nothing until it is read, so readReply is what sends the request. The model is
 * built here and not when the tests are declared, because `apiUrl` is set only in beforeAll.
 */
function ask(apiFormat: ModelFormat, timeoutMs = 30_000) {
  const model = buildModel({ provider: 'custom', apiFormat, apiUrl });
  return readReply(openStream(model, { messages: [userMessage('你好')] }, { apiKey: 'key', timeoutMs }));
}

function serve(pieces: readonly Piece[]): void {
  answer = (response) => {
    response.writeHead(200, { 'content-type': 'text/event-stream' });
    for (const piece of pieces) if (typeof piece !== 'symbol') response.write(toEvent(piece));
    // The socket ends only once this last write is flushed, so the earlier pieces still go out.
    // The body never gets its closing chunk, which the client sees as a broken connection and not
    // as a normal end.
    if (pieces.includes(DROP)) response.write(':', () => response.socket?.end());
    else if (!pieces.includes(HANG)) response.end();
  };
}

const toEvent = (piece: object | string) =>
  typeof piece === 'string' ? piece : `data: ${JSON.stringify(piece)}\n\n`;
const delta = (fields: object) => ({ choices: [{ delta: fields }] });
const say = (content: string) => delta({ content });
const finish = (finish_reason: string) => ({ choices: [{ finish_reason }] });
/**
 * `place` holds just the id and index that the caller gave, and JSON.stringify drops an undefined
 * name or arguments. So `call({ args: ':1}' })` sends a piece with nothing but
 * `function.arguments`, as the rows below need.
 */
const call = ({ name, args, ...place }: { id?: string; index?: number; name?: string; args?: unknown }) =>
  delta({ tool_calls: [{ ...place, function: { name, arguments: args } }] });
const text = { type: 'content_block_delta', index: 0, delta: { type: 'text_delta', text: '好' } };
const stopFor = (stop_reason: string) => ({ type: 'message_delta', delta: { stop_reason } });
const STOP = { type: 'message_stop' };

// Once a reply is whole, lastEvent ignores how the connection ended, so a cut or a hang after the
// finish does no harm. With more after the end mark, reading stops at [DONE]: the surplus text is
// not added and the broken JSON is never parsed. Unknown reasons such as `eos`, and even
// `refusal`, count as a plain stop.
test.each<[string, ModelFormat, Piece[]]>([
  ['only the end mark', 'openai', [say('好'), DONE]],
  ['only an unknown reason', 'openai', [say('好'), finish('eos')]],
  ['a cut after the reason', 'openai', [say('好'), finish('stop'), DROP]],
  ['more after the end mark', 'openai', [say('好'), DONE, say('多余'), 'data: {broken\n\n', HANG]],
  [
    'chunks without content',
    'openai',
    [{}, { choices: [] }, { choices: [{ delta: null }] }, say('好'), DONE],
  ],
  ['empty events and comments', 'openai', ['data:\n\n: wait\n\ndata: keep-alive\n\n', say('好'), DONE]],
  ['only the end mark', 'anthropic', [text, STOP, HANG]],
  ['a cut after the reason', 'anthropic', [text, stopFor('refusal'), DROP]],
])('a reply is whole with %s (%s)', async (_name, format, pieces) => {
  serve(pieces);
  expect(await ask(format)).toMatchObject({ stopReason: 'stop', content: [{ text: '好' }] });
});

// The tags are split across chunks, so they can't be found by looking at one chunk alone. Only a
// tag at the start opens a thought: the later `<think>` stays in the answer. In the second row a
// lone `<` could still become that tag, and must not get lost when it turns out to be `<b>`.
test.each([
  [['\n<thi', 'nk>\n他问好</th', 'ink>', '\n\n你好 <think>'], '他问好', '你好 <think>'],
  [['<', 'b>好</b>'], undefined, '<b>好</b>'],
])('thoughts in the text %j are none of the answer', async (pieces, thinking, answered) => {
  serve([...pieces.map(say), DONE]);
  const thoughts = thinking ? [{ type: 'thinking', thinking, inText: true }] : [];
  expect((await ask('openai')).content).toEqual([...thoughts, { type: 'text', text: answered }]);
});

// A 307 asks the client to repeat the POST with its body, while after a 302 fetch goes on with a
// GET. Both are tried, since either could carry headers to the new host.
test.each<[number, ModelFormat]>([
  [302, 'openai'],
  [307, 'openai'],
  [302, 'anthropic'],
  [307, 'anthropic'],
])('neither key nor question follows a redirect to another host (%i, %s)', async (status, format) => {
  const heard: unknown[] = [];
  const stranger = createServer((request, response) => {
    heard.push(request.headers);
    response.end();
  });
  // Both names lead to this machine, but they differ as hosts, and the error has to name the one
  // that the redirect points to.
  const address = (await listen(stranger)).replace('127.0.0.1', 'localhost');
  onTestFinished(() => void stranger.close().closeAllConnections());
  answer = (response) => response.writeHead(status, { location: `${address}/v1` }).end();
  expect(await ask(format).catch(normalizeModelError)).toMatch(/另一台服务器.*localhost/);
  expect(heard).toEqual([]);
});

test('a server that only forgets to hang up does not keep the user waiting', async () => {
  // After a finish reason the wait is min(3000, 900000) = 3000 ms, so this takes about three
  // seconds. The timeout then is no failure, because the reply is already whole.
  serve([say('好'), finish('length'), HANG]);
  expect(await ask('openai', 900_000)).toMatchObject({ stopReason: 'length', content: [{ text: '好' }] });
});

test('an empty reply is no failure, and has no counts that nobody gave', async () => {
  // Zero counts would fail here: `usage` has to stay undefined when the stream has brought none.
  serve([DONE]);
  expect(await ask('openai')).toMatchObject({ content: [], usage: undefined });
});

// The text before a failure does not save the request. `event: error` has no blank line after it,
// so the next piece becomes the data of the same event. An empty finish reason counts as none,
// which leaves openStream's initial text about an incomplete reply. Web pages and plain JSON come
// with the event-stream content type too, so only the body can give them away. The line without
// end must fail by its size, as the connection stays open.
test.each<[string, ModelFormat, Piece[], string]>([
  ['a filter', 'openai', [say('好'), finish('content_filter'), DONE], '模型内容审核拦截，请调整表述后重试'],
  ['an error chunk', 'openai', [say('好'), { error: { message: '模型不存在' } }, DONE], '模型不存在'],
  ['an error as a bare text', 'openai', [{ error: '模型不存在' }], '模型不存在'],
  [
    'an error event',
    'anthropic',
    [text, 'event: error\n', { error: { message: 'Overloaded' } }],
    'Overloaded',
  ],
  ['a lack of resources', 'openai', [say('好'), finish('insufficient_system_resource')], BUSY],
  ['a quiet end', 'openai', [say('好'), finish('')], INCOMPLETE],
  ['a quiet end', 'anthropic', [text], INCOMPLETE],
  ['a cut', 'openai', [say('好'), DROP], NETWORK],
  ['a web page', 'openai', ['<html>Please sign in</html>\n\n'], new WebPageError().message],
  ['a web page', 'anthropic', ['\n<!DOCTYPE html><title>Sign in</title>'], new WebPageError().message],
  ['a line without end', 'openai', ['data: ', 'a'.repeat(9_000_000), HANG], '服务器的回复过大，已中止'],
  ['plain JSON', 'openai', ['\n{"error": {"message": ', '"模型不存在"}}'], '模型不存在'],
  ['plain JSON', 'anthropic', ['{"detail":"模型不存在"}'], '模型不存在'],
])('%s fails the request (%s)', async (_name, format, pieces, expected) => {
  serve(pieces);
  expect(await ask(format).catch(normalizeModelError)).toBe(expected);
});

describe.each<ModelFormat>(['openai', 'anthropic'])('a refusal says why (%s)', (format) => {
  // A body without a known message field is shown as it is. The last body has 2019 characters,
  // more than the 1000 that lastEvent keeps, so it ends in an ellipsis and its final dot is gone.
  test.each([
    ['{"error":{"message":"模型不存在","code":1}}', '400 模型不存在'],
    ['{"message":"模型不存在"}', '400 模型不存在'],
    ['{"detail":[{"loc":["body"],"msg":"模型不存在"}]}', '400 模型不存在'],
    ['[{"error":{"code":400,"message":"模型不存在"}}]', '400 模型不存在'],
    ['{"code":7}', '400 {"code":7}'],
    [`404 page not found${' '.repeat(2000)}.`, /^400 404 page not found\s+…$/],
  ])('in %j', async (body, expected) => {
    answer = (response) => response.writeHead(400, JSON_HEADERS).end(body);
    expect(await ask(format).catch(normalizeModelError)).toEqual(
      typeof expected === 'string' ? expected : expect.stringMatching(expected),
    );
  });
});

// biome-ignore format: one refusal for each line
test.each<[string, ModelFormat, number, string, string]>([
  ['OpenAI', 'openai', 429, 'insufficient_quota', 'You exceeded your current quota, please check your plan and billing details.'],
  ['Anthropic', 'anthropic', 400, 'invalid_request_error', 'Your credit balance is too low to access the Anthropic API. Please go to Plans & Billing.'],
  ['DeepSeek', 'openai', 402, 'unknown_error', 'Insufficient Balance'],
  ['Qwen', 'openai', 400, 'Arrearage', 'Access denied, please make sure your account is in good standing.'],
  ['Qwen', 'openai', 403, 'AllocationQuota.FreeTierOnly', 'The free tier of the model has been exhausted.'],
  ['a relay', 'openai', 403, 'new_api_error', '用户额度不足, 剩余额度: 0'],
])('an empty account at %s reads as one (%s, %i, %s)', async (_name, format, status, type, message) => {
  // The status can't decide this: 400 is also what the ordinary refusals above use. Some rows can
  // be told by their type, others, like `unknown_error`, only by their message.
  answer = (response) => response.writeHead(status, JSON_HEADERS).end(JSON.stringify({ error: { type, message } }));
  expect(await ask(format).catch(normalizeModelError)).toContain('额度已用完或账户欠费');
});

describe('tool calls', () => {
  const both = [
    { name: 'a', arguments: { x: 1 } },
    { name: 'b', arguments: { y: 2 } },
  ];

  // biome-ignore format: one stream for each line
  test.each<[string, Parameters<typeof call>[0][]]>([
    ['by index', [{ index: 0, name: 'a', args: '{"x"' }, { index: 1, name: 'b', args: '{"y":2}' }, { index: 0, id: '', args: ':1}' }]],
    ['by id under one index', [{ id: '1', index: 0, name: 'a', args: '{"x"' }, { id: '2', index: 0, name: 'b', args: '{"y":2}' }, { id: '1', index: 0, name: 'a', args: ':1}' }]],
    ['by index under changing ids', [{ id: '1', index: 0, name: 'a' }, { id: '2', index: 0, args: '{"x":1}' }, { id: '3', index: 1, name: 'b', args: '{"y":2}' }]],
    ['by their order', [{ name: 'a', args: '{"x"' }, { args: ':1}' }, { name: 'b' }, { args: '{"y":2}' }]],
    ['by index under one id', [{ id: '1', index: 0, name: 'a', args: '{"x":1}' }, { id: '1', index: 1, name: 'b', args: '{"y"' }, { id: '1', index: 1, args: ':2}' }]],
    ['by names under one index', [{ index: 0, name: 'a', args: '{"x"' }, { index: 0, name: 'a', args: ':1}' }, { index: 0, name: 'b', args: '{"y":2}' }]],
    ['by names that are repeated', [{ name: 'a', args: '' }, { name: 'a', args: '{"x"' }, { name: 'a', args: ':1}' }, { name: 'b', args: '{"y"' }, { name: 'b', args: ':2}' }]],
    ['by repeated names around a brace in a text', [{ name: 'a', args: '{"t":"\\"}' }, { name: 'a', args: '","x":1}' }, { name: 'b', args: '{"y":2}' }]],
    ['with a late name and an object', [{ index: 0, args: '{"x":1}' }, { index: 0, name: 'a' }, { index: 1, name: 'b', args: { y: 2 } }]],
  ])('are put together %s', async (_name, pieces) => {
    // Pieces belong together by whichever of index, id, name or order still tells them apart. With
    // the brace in a text, the first piece reads `{"t":"\"}`: the quote is escaped, so the brace
    // is part of the string and the call is not complete. The next piece makes it
    // `{"t":"\"}","x":1}`, and only then may another call begin.
    serve([...pieces.map(call), finish('stop')]);
    const { content } = await ask('openai');
    expect(content).toMatchObject(both);
    // Each call needs an id of its own, even where the stream gave none or gave both the same one,
    // because results are matched to calls by id.
    expect(new Set(content.flatMap((block) => ('id' in block && block.id ? block.id : []))).size).toBe(2);
  });

  // No arguments at all mean an empty object, which is fine for a tool without parameters. Text
  // that was cut off, and valid JSON that is not an object, such as `[1]`, also give `{}` but are
  // marked as malformed.
  test.each([
    ['', undefined],
    ['{"content":"写到一', true],
    ['[1]', true],
  ])('with the arguments %j', async (args, malformed) => {
    serve([call({ id: '1', name: 'a', args }), finish('length')]);
    expect((await ask('openai')).content).toEqual([
      { type: 'toolCall', id: '1', name: 'a', arguments: {}, malformed },
    ]);
  });

  test('that are nested too deep to reach a window are not run', async () => {
    // The brackets are balanced and the JSON is valid, so the depth of 3000 alone has to mark the
    // call.
    serve([call({ id: '1', name: 'a', args: `{"x":${'['.repeat(3000)}${']'.repeat(3000)}}` }), DONE]);
    expect((await ask('openai')).content).toMatchObject([{ malformed: true }]);
  });

  test('of a relay may come whole', async () => {
    // The whole input is in the start event, with no index, no id, no later deltas and no stop
    // reason.
    serve([
      { type: 'content_block_start', content_block: { type: 'tool_use', name: 'a', input: { x: 1 } } },
      STOP,
    ]);
    expect((await ask('anthropic')).content).toMatchObject([both[0]]);
  });
});

describe('the time limit', () => {
  // The tests wait 500 ms, and timeOutText rounds 500 / 1000 up to 1 second.
  const TIME_OUT = 'AI 请求超时（1 秒没有收到数据），请检查网络或 AI 服务状态';

  // Sends the piece every 50 ms, `times` times, and then the end mark. The timer is also cleared
  // when the client hangs up, or it would go on writing after a timeout.
  function drip(piece: object | string, times: number): void {
    answer = (response) => {
      let sent = 0;
      const timer = setInterval(
        () => (++sent > times ? response.end(DONE) : response.write(toEvent(piece))),
        50,
      );
      response.on('close', () => clearInterval(timer));
    };
  }

  // The pings would last 50 seconds. readEvent returns false for them, so they don't restart the
  // limit as real content does.
  test.each<[string, ModelFormat, () => void]>([
    ['never answers', 'openai', () => (answer = () => {})],
    ['falls silent', 'anthropic', () => serve([text, HANG])],
    ['only says that it is still there', 'anthropic', () => drip({ type: 'ping' }, 1000)],
  ])('ends a request to a server that %s', async (_name, format, behave) => {
    behave();
    expect(await ask(format, 500).catch(normalizeModelError)).toBe(TIME_OUT);
  });

  test('is longer for a slow server that sends comments meanwhile', async () => {
    // Thirty comments at 50 ms take 1.5 seconds, three times the limit, and the reply still has to
    // reach its end mark.
    drip(': keep-alive\n\n', 30);
    expect(await ask('openai', 500)).toMatchObject({ content: [] });
  });

  test('lets a model think for longer than that', async () => {
    // Fifty chunks take 2.5 seconds, more than the limit of 2 seconds. Each one restarts the wait
    // in openStream, so the limit applies to silence and not to the whole reply.
    drip(delta({ reasoning: '想' }), 50);
    expect((await ask('openai', 2000)).content).toEqual([{ type: 'thinking', thinking: '想'.repeat(50) }]);
  });
});
