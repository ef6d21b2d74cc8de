/*
 * Checks, without any network, how settings become a model and request options, how errors are
 * worded for the user, and how a stored history is turned into messages. Most tests are tables,
 * one row for each case. The rows often come in near pairs that differ in one detail, and that
 * detail is the rule under test.
 */
import { expect, test } from 'vitest';
import { normalizeApiUrl } from '../aiService/providers';
import { isTooLong, normalizeModelError } from './errors';
import { toAgentMessages } from './messages';
import { buildModel, buildRequestOptions } from './model';
import { PICTURE, PICTURE_URL, TEST_MODEL } from './testMessages';

const BUSY = 'AI 服务暂时不可用，请稍后重试';

// A whole endpoint address may be typed as well as a base. In the Anthropic format `/v1` goes too,
// since that client appends `/v1/messages` itself; in the OpenAI format it stays.
test.each([
  ['openai', 'https://h.test', 'https://h.test'],
  ['openai', 'https://h.test/v1/', 'https://h.test/v1'],
  ['openai', 'https://chat.test/api/v3', 'https://chat.test/api/v3'],
  ['openai', 'https://h.test/v1/chat/completions/', 'https://h.test/v1'],
  ['anthropic', 'https://h.test/v1/messages', 'https://h.test'],
  ['anthropic', 'https://h.test/relay/v1', 'https://h.test/relay'],
] as const)('a custom endpoint in the %s format typed as %s', (apiFormat, apiUrl, baseUrl) => {
  expect(buildModel({ provider: 'custom', apiFormat, apiUrl }, { normalizeApiUrl }).baseUrl).toBe(baseUrl);
});

test('a named provider ignores what was typed for a custom one', () => {
  // Both the typed format and the typed address lose against the provider's own.
  expect(buildModel({ provider: 'qwen', apiFormat: 'anthropic', apiUrl: 'https://h.test' })).toMatchObject({
    api: 'openai-completions',
    baseUrl: 'https://dashscope.aliyuncs.com/compatible-mode/v1',
    headers: { 'X-DashScope-SSE': 'enable' },
  });
});

test('a model that is not listed is reached at its vendor like those that are', () => {
  // The field depends on the resolved address and not on the provider, which is 'custom' here.
  const typed = { provider: 'custom', apiUrl: 'https://api.openai.com/v1' } as const;
  expect(buildModel(typed, { normalizeApiUrl }).maxTokensField).toBe('max_completion_tokens');
});

// In the first row the temperature isn't enabled, so neither the setting nor the wish counts, and
// the limits of 0 and -1 are ignored. The others show the bounds: -0.5 becomes 0, 2.5 becomes 2,
// 1500.7 is cut to 1500, and 1,200,000 ms is held at 900,000. NaN counts as no temperature.
test.each([
  [{ temperature: 1 }, { temperature: 1, maxTokens: 0, timeoutMs: -1 }, {}],
  [
    { temperatureEnabled: true, temperature: -0.5 },
    { maxTokens: 1500.7 },
    { temperature: 0, maxTokens: 1500 },
  ],
  [
    { temperatureEnabled: true },
    { temperature: 2.5, timeoutMs: 1_200_000 },
    { temperature: 2, timeoutMs: 900_000 },
  ],
  [{ temperatureEnabled: true, temperature: Number.NaN }, {}, {}],
])('request options of %j and %j', (config, wishes, expected) => {
  // `toStrictEqual` also fails on a key that is present but undefined, so options that weren't
  // given have to be absent.
  expect(buildRequestOptions(config, wishes)).toStrictEqual({ apiKey: '', timeoutMs: 120_000, ...expected });
});

// A status counts only as a number of its own: 14290 holds 429 and is passed on unchanged. The
// wording can outweigh the status, as with `503 content_filter`. The same `connect ETIMEDOUT` is
// kept when it comes as an Error and translated when it comes as a plain string.
test.each([
  [new Error('429 Too Many Requests'), BUSY],
  [new Error('note 14290 is missing'), 'note 14290 is missing'],
  [new Error('fetch failed'), '网络请求失败，请检查网络或 AI 配置后重试'],
  [new Error('connect ETIMEDOUT'), 'connect ETIMEDOUT'],
  ['connect ETIMEDOUT', '网络请求失败，请检查网络或 AI 配置后重试'],
  [new Error('503 content_filter'), '模型内容审核拦截，请调整表述后重试'],
  [new Error('400 Content Exists Risk'), '模型内容审核拦截，请调整表述后重试'],
  [new Error('429 Rate limit reached. Add a payment method at https://p.test/billing'), BUSY],
  [new Error('401 Incorrect API key provided: sk-1***9.'), expect.stringContaining('API 密钥无效')],
  [new Error('400 API key not valid. Please pass a valid API key.'), expect.stringContaining('API 密钥无效')],
  [new TypeError('Invalid URL'), expect.stringContaining('API 地址')],
  [new Error('404 The model `x` does not exist'), expect.stringContaining('检查模型名称')],
  [new Error('405 no'), expect.stringContaining('检查地址')],
  [new Error('403 Country, region, or territory not supported'), expect.stringContaining('地区')],
  [undefined, '请求失败'],
])('the user reads %s as %s', (error, text) => {
  // `toEqual` accepts both a plain string and a matcher such as `stringContaining`; `toBe` would
  // fail on the matchers.
  expect(normalizeModelError(error)).toEqual(text);
});

// Different wordings of the same refusal. The last one has status 429, yet waiting wouldn't help,
// because the single request is larger than the limit.
test.each([
  "400 This model's maximum context length is 16384 tokens. However, your messages resulted in 17000 tokens.",
  '400 Your input exceeds the context window of this model. Please adjust your input and try again.',
  '400 prompt is too long: 208310 tokens > 200000 maximum',
  '400 input length and `max_tokens` exceed context limit: 190000 + 32000 > 200000',
  '400 request (17000 tokens) exceeds the available context size (16384 tokens), try increasing it',
  '400 The decoder prompt (length 5000) is longer than the maximum model length of 4096.',
  '400 Range of input length should be [1, 30720]',
  '400 Your request exceeded model token limit: 8192',
  '400 The input token count (1200000) exceeds the maximum number of tokens allowed (1048576).',
  '413 Request Entity Too Large',
  '400 输入超过了模型的最大长度',
  '请求的上下文过长',
  '429 Request too large for this model on tokens per min (TPM): Limit 30000, Requested 33312.',
])('too long for the model: %s', (text) => {
  expect(isTooLong(new Error(text))).toBe(true);
  // Both functions have to agree on the same text.
  expect(normalizeModelError(new Error(text))).toContain('超出了模型一次能读的长度');
});

// Counterparts to the table above: words like "exceed", "tokens" or 超过 are not enough when they
// speak of a rate or a quota.
test.each([
  '429 Too Many Requests',
  '429 请求频率超过限制',
  '503 请求频率超过限制，请稍后再试',
  '429 This request would exceed your rate limit of 30,000 input tokens per minute',
  '400 You exceeded your current quota',
  '400 Invalid tool name',
  '请求失败',
])('not too long: %s', (text) => expect(isTooLong(new Error(text))).toBe(false));

test('a history keeps texts and embedded pictures, in order', () => {
  const picture = (url: string) => ({ type: 'image_url', image_url: { url } }) as const;
  // Only three of the five entries survive: the blank reply and the tool result go, and the user's
  // message loses the picture that is merely linked.
  const history = [
    { role: 'system', content: '摘要' },
    { role: 'user', content: [picture(PICTURE_URL), picture('https://h.test/a.png')] },
    { role: 'assistant', content: ' \n' },
    { role: 'tool', content: '{}' },
    { role: 'assistant', content: '好' },
  ] as const;
  // Times are counted back from 100 by the place in the full history: 100 - 5 = 95 for the first
  // entry and 100 - 1 = 99 for the last. Dropped entries still take up their place.
  expect(toAgentMessages(history, TEST_MODEL, 100)).toMatchObject([
    { role: 'user', content: '摘要', timestamp: 95 },
    { role: 'user', content: [PICTURE] },
    { role: 'assistant', content: [{ text: '好' }], model: 'test-model', timestamp: 99 },
  ]);
});
