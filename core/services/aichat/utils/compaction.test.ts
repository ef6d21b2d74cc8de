/*
 * Checks the whole way from folding single messages to summarizing a history, with texts of exact
 * length so that each threshold can be computed. The helpers build messages whose estimated tokens
 * are half their characters, rounded up. The folding cases come first, then grouping and the
 * budget levels, and last the summary with its cache and its fallbacks.
 */
import { describe, expect, test, vi } from 'vitest';
import type { HistoryMessage } from '../../llm/types';
import { groupMessagesAtomically, prepareBudgetSplit, trimMessagesToBudget } from './budgetSplit';
import { type CompactionCache, compactHistoryWithLLM, type Summarizer } from './compactHistory';
import { estimateHistory } from './estimateTokens';
import { compactEarlyTurnMessage, compactToolMessageContent } from './folding';

const x = (length: number) => 'x'.repeat(length);
const user = (content: HistoryMessage['content']): HistoryMessage => ({ role: 'user', content });
const reply = (content: string): HistoryMessage => ({ role: 'assistant', content });
const result = (id: string, content = ''): HistoryMessage => ({ role: 'tool', tool_call_id: id, content });
const calls = (...ids: string[]): HistoryMessage => ({
  ...reply(''),
  tool_calls: ids.map((id) => ({ id, type: 'function', function: { name: 'read_note', arguments: '{}' } })),
});
/**
 * One turn is estimated at 207 tokens: 51 for the question, 6 for the call, 100 for the result and
 * 50 for the reply. Its results are too short to be folded, so only eviction can make such a
 * history smaller.
 */
const turns = (count: number) =>
  Array.from({ length: count }, (_, n) => [
    user(`问${n}${x(99)}`),
    calls(`${n}`),
    result(`${n}`, x(200)),
    reply(x(99)),
  ]).flat();

// 421 is the first length that folds: 421 - 240 - 120 leaves 61, just over the least saving of 60.
// The snippet of 220 stays whole because only 40 would go. In the last case the JSON is 500
// characters long and is cut as raw text, so its 260 leading characters include the six of {"a":".
test.each<[string, unknown, unknown]>([
  ['a short output', x(420), x(420)],
  ['plain text', x(421), `${x(240)}\n…[L1历史工具输出已压缩 61 字符]…\n${x(120)}`],
  [
    'a skill',
    { skill: 'notes', tools: ['a'], instructions: x(2000), note: '…' },
    { skill: 'notes', tools: ['a'], instructions: '[L1已压缩 notes 技能说明（原长 2000 字符），工具已开放]' },
  ],
  [
    'a note',
    { id: 5, content: x(500), next_offset: 9 },
    { id: 5, content: `${x(200)}\n…[L1字段 content 已压缩 200 字符]…\n${x(100)}`, next_offset: 9 },
  ],
  [
    'matches',
    { matches: [{ snippet: x(220) }, { line: 3, snippet: x(300) }, null] },
    {
      matches: [{ snippet: x(220) }, { line: 3, snippet: `${x(120)}\n…[L1摘要 120 字符]…\n${x(60)}` }, null],
    },
  ],
  ['other JSON', { a: x(492) }, `{"a":"${x(254)}\n…[L1历史工具输出已压缩 120 字符]…\n${x(118)}"}`],
])('the old output of %s', (_name, output, expected) => {
  const asText = (value: unknown) => (typeof value === 'string' ? value : JSON.stringify(value));
  expect(compactToolMessageContent(asText(output))).toBe(asText(expected));
});

test('an early message loses its long code and its pictures', () => {
  const code = (lines: number) => `\`\`\`js\n${`${x(50)}\n`.repeat(lines)}\`\`\``;
  // Twelve lines count as 13, because the body ends in a line break. The block of five counts as 6
  // and stays.
  expect(compactEarlyTurnMessage(reply(`${code(12)}和${code(5)}`)).content).toBe(
    `[L2历史代码块已折叠，共 13 行]和${code(5)}`,
  );
  expect(compactEarlyTurnMessage(user([{ type: 'image_url', image_url: { url: 'a' } }])).content).toEqual([
    { type: 'text', text: '[L2历史图片已省略]' },
  ]);
});

test('a question stays with the calls that it has started', () => {
  const history = [
    user('a'),
    calls('1', '2'),
    result('1'),
    result('2'),
    calls('3'),
    result('3'),
    reply('b'),
    user('c'),
  ];
  // Result 0 follows a question that has no call yet, so it stands alone. Calls 4 and 5 have no
  // question before them and each takes just its own result.
  const lone = [result('0'), calls('4'), result('4'), calls('5'), result('5')];
  expect(groupMessagesAtomically([...history, ...lone]).map(({ length }) => length)).toEqual([
    6, 1, 1, 1, 2, 2,
  ]);
});

// The history is estimated at 6368 tokens, within 55% of 20,000. Shortening the first result
// brings it to 4561, within 75% of 8000; folding the first question brings it to 2803, within
// 4000. At 100 the least room of 200 holds just the question.
test.each([
  [20_000, 0, [4000, 4000, 4000]],
  [8000, 1, [4000, 385, 4000]],
  [4000, 2, [483, 385, 4000]],
  [100, 3, []],
])('a budget of %i takes level %i', (budget, level, lengths) => {
  const early = [user(x(4000)), calls('1'), result('1', x(4000)), calls('2'), result('2', x(4000))];
  const question = user(x(400));
  const split = prepareBudgetSplit(
    '',
    [...early, ...Array(6).fill(reply('好')), reply(x(300)), question],
    budget,
  );
  expect(split.level).toBe(level);
  expect(split.keptMessages.at(-1)).toBe(question);
  // Leaves out the last two messages, then the empty calls and the one-character replies, so that
  // the three long texts remain.
  const long = split.keptMessages.slice(0, -2).filter(({ content }) => content.length > 1);
  expect(long.map(({ content }) => content.length)).toEqual(lengths);
});

test('at no budget does a result go out without its call', () => {
  // The whole history takes 2071 tokens, so the loop runs through many cuts and then some budgets
  // where nothing is evicted. It starts above the 200 tokens that are kept at the least, below
  // which the last check need not hold.
  for (let budget = 300; budget < 2500; budget += 7) {
    const kept = trimMessagesToBudget('', [...turns(10), user('问')], budget);
    const called = kept.flatMap(({ tool_calls = [] }) => tool_calls.map(({ id }) => id));
    expect(kept.flatMap(({ tool_call_id }) => tool_call_id ?? [])).toEqual(called);
    expect(estimateHistory(kept)).toBeLessThanOrEqual(budget);
  }
});

describe('a summary', () => {
  // Ten turns take 2070 tokens against 1000. With 200 reserved, 13 messages of 671 tokens are kept
  // and 27 are evicted.
  const compact = (count: number, summarize: Summarizer, cache?: CompactionCache) =>
    compactHistoryWithLLM('', turns(count), 1000, { summarize, cache });
  const fail = () => Promise.reject(new Error('503'));

  test('is reused, extended, and stands in when the next one fails', async () => {
    const cache: CompactionCache = new Map();
    const summarize = vi.fn<Summarizer>().mockReturnValueOnce(' 一 ').mockReturnValueOnce('二');
    await compact(10, summarize, cache);
    expect((await compact(10, summarize, cache))[0]).toEqual(user('[L3早期对话记忆摘要]\n一'));
    expect(summarize).toHaveBeenCalledOnce();

    // One more turn evicts more messages, so the fingerprint no longer matches and the old summary
    // goes into the new request.
    await compact(11, summarize, cache);
    expect(summarize.mock.lastCall?.[0][1]?.content).toMatch(
      /^此前已压缩摘要：\n一\n\n新增早期对话：\n用户：问0x+\nAI：\[调用工具: read_note\]\n工具结果：x/,
    );
    expect((await compact(12, fail, cache))[0]).toEqual(user('[L3早期对话记忆摘要]\n二'));
  });

  test.each<[string, Summarizer]>([
    ['fails', fail],
    ['is empty', () => ' '],
    ['does not fit', () => x(2000)],
  ])('that %s leaves the newest turns', async (_name, summarize) => {
    // With no reserve the newest 17 messages fit, at 878 tokens.
    expect(await compact(10, summarize)).toEqual(trimMessagesToBudget('', turns(10), 1000));
  });
});
