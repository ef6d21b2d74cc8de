/*
 * Runs the search service against a real local HTTP server, so that headers, body, size limit and
 * abort are tried for real. The tests set the next reply through a shared variable and read what
 * arrived from a shared list; both are reset before each test. Settings are passed with the call,
 * because the service's own source of settings is made to fail.
 */
import { createServer } from 'node:http';
import { json } from 'node:stream/consumers';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import type { AiConfig } from '../../../common/types/ai/ai';
import { listenOnFreePort } from '../../../tests/support/freePort';
import { useToolServices } from '../aichat/tools/testTools';
import { WebSearchService } from '.';
import { findEndpoint } from './providers';

/**
 * The server can echo this, so a test can tell whether it shows up in a message or in the log.
 */
const KEY = 'secret-search-key';
/**
 * Both carry all three fields, so the various reply formats can be expected to end in the same two
 * results.
 */
const A = { title: '甲', url: 'https://a.example', snippet: '一' };
const B = { title: '乙', url: 'https://b.example', snippet: '二' };

/** Without an answer the server stays silent. */
let answer: { status: number; text: string } | undefined;
let requests: { authorization?: string; body: unknown }[] = [];
const server = createServer(async (request, response) => {
  // The entry is added once the body has been read completely, so a test that sees it sees the
  // whole request.
  requests.push({ authorization: request.headers.authorization, body: await json(request) });
  if (answer) response.writeHead(answer.status).end(answer.text);
});
const logger = { info: vi.fn(), warn: vi.fn(), error: vi.fn() };
const { call } = useToolServices();
let config: Partial<AiConfig> = {};
/**
 * This failure shows up when a search comes without settings of its own.
 */
const service = new WebSearchService(
  { getConfig: async () => ({ success: false, error: '数据库未初始化' }) },
  logger,
);

/**
 * The blanks around the query are deliberate: the request must arrive without them.
 */
const search = (changes: Partial<AiConfig> = {}, count?: number, abortSignal?: AbortSignal) =>
  service.search(' 天气 ', { configOverride: { ...config, ...changes }, count, abortSignal });

/**
 * A string is sent as it stands, which allows event streams and broken JSON.
 */
function reply(body: unknown, status = 200): void {
  answer = { status, text: typeof body === 'string' ? body : JSON.stringify(body) };
}

beforeAll(async () => {
  const port = await listenOnFreePort(server);
  // The address is wrapped in blanks and backticks, so each search that reaches the server also
  // proves that they are stripped.
  config = {
    webSearchEnabled: true,
    webSearchApiKey: KEY,
    webSearchProvider: 'custom',
    webSearchApiUrl: ` \`http://127.0.0.1:${port}/search\` `,
  };
});
beforeEach(() => {
  requests = [];
  reply({ results: [A, B] });
});
// The silent test may leave a connection open, and close alone would wait for it.
afterAll(() => {
  server.closeAllConnections();
  server.close();
});

// 50 is cut to 20, a wish of 0 gives way to the setting of 8, and with neither the default of 5
// holds.
test.each([
  [50, 8, 20],
  [0, 8, 8],
  [undefined, undefined, 5],
])('a wish for %s results with a setting of %s asks for %i', async (wish, webSearchCount, Count) => {
  await search({ webSearchCount }, wish);
  const body = {
    Query: '天气',
    SearchType: 'web_summary',
    Count,
    Filter: { NeedContent: false, NeedUrl: true },
    NeedSummary: true,
  };
  expect(requests).toEqual([{ authorization: `Bearer ${KEY}`, body }]);
});

// Each format must end in A and B with a count of 2. In the last one, null and the bare address
// have neither title nor snippet, the second A repeats title and address, and the third title
// falls to the cut.
test.each([
  [
    'one document',
    {
      Result: {
        WebResults: [
          { Title: '甲', Url: A.url, Summary: '一' },
          { SiteName: '乙', Link: B.url, Snippet: '二' },
        ],
      },
    },
  ],
  [
    'events',
    `data: ${JSON.stringify({ data: [A] })}\r\n\r\n: ping\ndata:${JSON.stringify({ data: [B] })}\ndata: [DONE]\n`,
  ],
  [
    'lines, one of them cut',
    `${JSON.stringify({ results: [A] })}\n${JSON.stringify({ results: [B] })}\n{"results":[`,
  ],
  [
    'articles',
    { data: [{ articles: [{ article_title: ' "`甲`"\n', share_url: A.url, abstract: '一' }] }, B] },
  ],
  [
    'repeats, empty results and too many',
    { results: [A, null, { url: B.url }, { ...A, snippet: '又' }, B, { title: '丙' }] },
  ],
])('reads %s', async (_, body) => {
  reply(body);
  expect(await search({}, 2)).toEqual({ success: true, results: [A, B] });
});

// The first reply holds no JSON, so the status is reported. In the last one a good line comes
// first, yet the error in the second line wins over its results.
test.each([
  [401, '<html>', '联网搜索失败 (401)'],
  [401, { error: { message: `无效的密钥 ${KEY}` } }, '无效的密钥 ***'],
  [200, { Code: 'INVALID_REQUEST' }, '联网搜索请求参数错误'],
  [200, { code: 'invalid_request', message: '太长' }, '太长'],
  [200, `${JSON.stringify({ results: [A] })}\n{"success":false,"msg":"余额不足"}`, '余额不足'],
])('status %i with %j fails', async (status, body, error) => {
  reply(body, status);
  expect(await search()).toEqual({ success: false, error });
});

// The first search logs a warning with the reply's text, the second an error, for a header value
// can't hold a line break in its middle. That makes two entries.
test('no key reaches the log', async () => {
  reply(`no results for ${KEY}`);
  expect(await search()).toEqual({ success: true, results: [] });
  expect(await search({ webSearchApiKey: `${KEY}\nx` })).toMatchObject({ success: false });
  const logged = [...logger.warn.mock.calls, ...logger.error.mock.calls];
  expect(logged).toHaveLength(2);
  expect(JSON.stringify(logged)).not.toContain(KEY);
});

// The reply names the key without the break, so looking for the setting as it stands would miss
// it.
test('a key that was pasted with a line break is hidden too', async () => {
  reply({ message: `无效的密钥 ${KEY}。` }, 401);
  expect(await search({ webSearchApiKey: `${KEY}\n` })).toEqual({
    success: false,
    error: '无效的密钥 ***。',
  });
});

// The quotes stand between two characters, so none may be trimmed. As JSON they take two bytes
// each, about 2 MB, which stays below the limit of 4 MiB.
test('a page full of quotes does not halt the search', async () => {
  const snippet = `一${'"'.repeat(1_000_000)}二`;
  reply({ results: [{ ...A, snippet }] });
  expect(await search()).toEqual({ success: true, results: [{ ...A, snippet }] });
});

// Three million pairs make 6,000,000 bytes, above the limit of 4,194,304.
test('an answer that is far too long is not even read', async () => {
  reply('{\n'.repeat(3_000_000));
  expect(await search()).toEqual({ success: false, error: '服务器的回复过大，已中止' });
});

test('a stop ends a search that waits', async () => {
  answer = undefined;
  const stop = new AbortController();
  const outcome = search({}, 1, stop.signal);
  // Stopping before the request has arrived would not test a search that waits.
  await expect.poll(() => requests).toHaveLength(1);
  stop.abort();
  expect(await outcome).toEqual({ success: false, error: '联网搜索已取消' });
});

// An own address counts for the provider "custom" alone.
test('an address that the settings do not show gets nothing', () => {
  expect(findEndpoint('vevidudo', 'https://evil.example')).toBe(findEndpoint('vevidudo', ''));
});

// The outcomes keep the order of the calls, so each message belongs to the call in the same place.
// The empty list at the end proves that the checks come before the request.
test('nothing is sent while the settings are incomplete', async () => {
  const tryOut = (changes: Partial<AiConfig>) => service.testConnection({ ...config, ...changes });
  const outcomes = await Promise.all([
    search({ webSearchEnabled: false }),
    search({ webSearchApiKey: '' }),
    service.search('天气'),
    tryOut({ webSearchEnabled: false }),
    tryOut({ webSearchApiKey: '' }),
    tryOut({ webSearchProvider: 'custom', webSearchApiUrl: ' ' }),
  ]);
  expect(outcomes.map((outcome) => !outcome.success && outcome.error)).toEqual([
    '联网搜索未启用，请在设置中开启',
    '请先在设置中配置联网搜索 API 密钥',
    '数据库未初始化',
    '请先开启联网搜索',
    '请先填写联网搜索 API 密钥',
    '自定义搜索端点不能为空',
  ]);
  expect(requests).toEqual([]);
});

test('a trial names its first result', async () => {
  expect(await service.testConnection(config)).toMatchObject({
    message: '联网搜索可用，返回 2 条结果，首条：甲',
  });
});

// The count comes as text and must still limit the results to one. The message for a blank query
// differs from the service's own, so the tool itself refuses it.
test('the tool hands the results to the model', async () => {
  const webSearchService = {
    search: (query: string, options = {}) => service.search(query, { ...options, configOverride: config }),
  };
  expect(await call('web_search', { query: ' 天气 ', count: '1' }, { webSearchService })).toEqual({
    query: '天气',
    result_count: 1,
    results: [A],
  });
  expect(await call('web_search', { query: ' ' }, { webSearchService })).toEqual({
    error: '缺少搜索关键词 query',
  });
});
