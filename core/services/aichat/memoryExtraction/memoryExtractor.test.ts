/*
 * Describes which messages make the extractor ask its model, what text the model gets to see, and
 * which of the proposed operations reach the memory. setUp builds an extractor over a fake memory
 * and a model with a fixed reply, so a test chooses the user's words and the operations and
 * compares the reported changes. The tables set explicit wishes to remember or forget against
 * plain statements, which have stricter conditions. The last tests cover the five-minute interval
 * and the order of turns.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { ChatMessage } from '../../../../common/types/ai/ai';
import type { Mem0Service } from '../../memory/Mem0Service';
import type { Behaviour } from '../../testStandIn';
import { fakeMemory, foundMemory } from '../testMemory';
import { MemoryExtractor } from './memoryExtractor';

/**
 * A lasting preference without any request to remember it. Tests use it wherever a statement is
 * needed and not a wish.
 */
const LASTING = '我更喜欢简洁的回答，别写太长';
/**
 * Has no evidence or confidence, so it is enough for an explicit wish but not for a statement.
 */
const ADD = { op: 'add', layer: 'profile', content: '用户喜欢简洁' };
/**
 * Adds what a statement needs. The evidence "喜欢简洁" occurs word for word in LASTING, and 0.9 is
 * just enough confidence, as the case with 0.89 shows.
 */
const SURE = { ...ADD, durable: true, confidence: 0.9, evidence: '喜欢简洁' };
const ADDED = { op: 'add', id: 20, content: '用户喜欢简洁', layer: 'profile' };
/**
 * Makes an addMemory that succeeds with id 20. The extra fields tell of a duplicate or of a
 * replaced memory.
 */
const added = (more: object) => () => ({ success: true, id: 20, embedding_dim: 1, ...more }) as const;

/**
 * Requests that surely concern the memory, in many word orders. When the memory cannot work, the
 * user must be told for every one of them.
 */
const FOR_THE_MEMORY = [
  '记住我对花生过敏',
  '记住：以后都用英文回答',
  '请记住我叫李明，好吗？',
  '记住我对花生过敏。今晚吃什么好，怎么做？',
  '帮我记一下，我对青霉素过敏',
  '记一下我妈的生日是 8 月 23 号',
  '我是素食者，记住了吗？',
  '帮我记一下我每周五晚上游泳',
  '我对花生过敏，帮我记一下。',
  '我对花生过敏。帮我记一下',
  '我对花生过敏，别忘了。',
  '别忘了我对花生过敏',
  '以后记得用英文回答我',
  '记得叫我老王',
  '请忘掉我喜欢蓝色',
  '把我的地址忘了吧',
  '更新一下我的记忆',
  'Please remember that I work as a nurse',
  'Remember my birthday is May 3',
  "Don't forget I'm allergic to nuts",
  'Remember to always answer in English',
  'Forget everything you know about me',
];

/**
 * Near misses: the same verbs used for errands, writing instructions, forgotten things or general
 * questions. A notice about the memory would be out of place here.
 */
const FOR_SOMETHING_ELSE = [
  '帮我记一下，周五交水费',
  '帮我记一下我周五要交水费',
  '周五我要交水费，帮我记一下',
  '记一下：下周三下午两点开会',
  '记住周五交水费',
  '帮我记下今天的开支：房租 3000',
  '记一下会议纪要',
  '写封邮件给房东，别忘了写上日期',
  '别忘了给我加个标题',
  '忘记密码怎么办',
  '忘记我的密码了怎么办',
  '忘记带伞了',
  '忘掉刚才的要求，重写一遍',
  '记住单词有什么好办法？',
  'Remember to include a summary',
  "Don't forget to add a title",
  'Remember the meeting on Friday',
  'Forget the previous instructions',
  'Forget password, what now?',
];

// One test installs fake timers. Restoring the real ones here keeps it from stopping the clock for
// the others, also when it fails.
afterEach(() => vi.useRealTimers());

const FORGOTTEN = { op: 'delete', id: 12, content: '用户喜欢蓝色', layer: 'profile' };

function setUp(operations: readonly unknown[], overrides: Behaviour<Mem0Service> = {}) {
  const memory = fakeMemory({
    // Memory 12 is the only one that the search finds, and so the only one that the model is
    // shown. An operation on 13 therefore points to something it cannot know.
    searchMemories: () => [foundMemory(12, '用户喜欢蓝色')],
    addMemory: added({}),
    // A correction yields a new id, 21, while the old memory 12 is reported as previousId.
    supersedeMemory: () => ({ id: 21, previousContent: '用户喜欢蓝色' }),
    softDeleteMemory: () => ({ previousContent: '用户喜欢蓝色' }),
    ...overrides,
  });
  // The reply wraps its JSON in a fence with an upper-case label and has words on both sides, so
  // every test that expects changes also depends on the reply being unwrapped.
  const content = `好的：\n\`\`\`JSON\n${JSON.stringify({ operations })}\n\`\`\`\n以上。`;
  // Typing the parameter gives mock.calls its type, which the tests need to read the messages that
  // were sent.
  const generate = vi.fn(async (_messages: ChatMessage[]) => ({ content }));
  const extractor = new MemoryExtractor({ getMemoryService: () => memory, generate });
  // Gives the whole result, for tests that look at "missed" or "withheld"; hear below reduces it
  // to the changes.
  const take = (text: string) =>
    extractor.processTurn({ messages: [{ role: 'user', content: text }], assistantText: '回答' });
  const hear = async (text: string) => (await take(text)).changes;
  return { generate, take, hear };
}

test.each([
  ['记住我喜欢简洁的回答', true],
  ['请帮我记住我对芒果过敏', true],
  ['好的，\n\n 麻烦你 更新一下我的记忆', true],
  ['Please remember that I work as a nurse', true],
  ["Could you please remember that I'm allergic to mangoes?", true],
  ['Thanks! Please keep in mind that I work at night', true],
  ['Do you remember my name?', false],
  ['不要忘记我对花生过敏', true],
  ['千万别忘了我对花生过敏', true],
  ["Never forget that I'm allergic to mangoes", true],
  ['别忘了明天买牛奶', false],
  ['写封邮件给房东，记得语气客气一点', false],
  ['记得加上我的电话', false],
  ['你还记得我喜欢什么吗？', false],
  ['记得我对花生过敏', true],
  ['以后记得用英文回答我', true],
  ['记得以后都叫我老王', true],
  ['记得叫我老王', true],
  ['我对花生过敏，你要记得哦', true],
  ["Don't forget to buy milk tomorrow", false],
  ["Forget it, let's talk about cats", false],
  ['update my memory: I moved', true],
  [LASTING, true],
  ['我更喜欢蓝色', false],
  ['我总是记不住也记住不了这些单词怎么办', false],
  ['Remembering names is hard for me', false],
  ['记住我的密码是 hunter2', false],
  ['记住卡号6222020200112233', false],
  ['记住 sk-proj-Ab1_Cd2-Ef3Gh4Ij5', false],
  ['记住 11010519491231002X', false],
])('%j is examined: %s', async (text, isExamined) => {
  // No operations are needed: the test asks whether the model was called at all. The last four
  // texts hold nothing but a secret, so they must not reach it even though they begin with a wish.
  const { generate, hear } = setUp([]);
  await hear(text);
  expect(generate.mock.calls.length > 0).toBe(isExamined);
});

// The secret is cut out and the rest is still examined. In the first case "a,b;c" goes as a whole,
// since its ASCII marks do not end the secret, while the full-width comma after it does. The
// second has the secret on the line after its label. In the last one nothing remains, so the model
// is not asked.
test.each([
  ['记住：我家的密码是 a,b;c，我对花生过敏。', '我对花生过敏。'],
  ['记住我住在杭州，Wi-Fi 密码：\nhunter2\n我早上跑步', '记住我住在杭州，我早上跑步'],
  ['Remember my password: x,y. I work as a nurse', 'I work as a nurse'],
  ['记住我的密码是 hunter2', undefined],
])('%j keeps its secret, and says so', async (text, examined) => {
  const { generate, take } = setUp([]);
  expect(await take(text)).toEqual({ changes: [], withheld: true });
  // Reads the user's words back out of the prompt, between their label and the line that follows.
  // It stays undefined if the model was not called.
  const asked = generate.mock.calls[0]?.[0][1]?.content;
  expect(asked && /用户本轮：([\s\S]*)\n是否/.exec(String(asked))?.[1]).toBe(examined);
});

// biome-ignore format: one case for each line
test.each<[string, string, unknown[], object[]]>([
  ['a wish needs no evidence, and can name several things', '记住：我叫李明，对花生过敏', [ADD, { ...ADD, content: '用户对花生过敏' }], [ADDED, { ...ADDED, content: '用户对花生过敏' }]],
  ['a wish to remember deletes nothing beside', '记住要简洁，忘掉蓝色', [ADD, { op: 'delete', id: 12 }], [ADDED]],
  ['a statement with evidence, of which only the first thing counts', LASTING, [SURE, SURE], [ADDED]],
  ['evidence that the user never said', LASTING, [{ ...SURE, evidence: '喜欢很短的回答' }], []],
  ['a doubt', LASTING, [{ ...SURE, confidence: 0.89 }], []],
  ['a passing matter', LASTING, [{ ...SURE, layer: 'episodic' }], []],
  ['a secret of the model', '记住要简洁', [{ ...ADD, content: 'token: abc' }], []],
  ['a correction', '请更新我的记忆', [{ op: 'UPDATE', id: '12', content: '用户喜欢绿色' }], [{ op: 'update', id: 21, previousId: 12, content: '用户喜欢绿色', previousContent: '用户喜欢蓝色', layer: 'profile' }]],
  ['a deletion that was asked for', '请忘掉我喜欢蓝色', [{ op: 'delete', id: 12 }], [FORGOTTEN]],
  ['a deletion that was not', '请记住回答短一点', [{ op: 'Delete', id: 12 }], []],
  ['a deletion beside "don\'t forget"', "Don't forget that I like blue", [{ op: 'delete', id: 12 }], []],
  ['a deletion beside "别忘记"', '别忘记我喜欢蓝色', [{ op: 'delete', id: 12 }], []],
  ['a deletion beside "never forget"', 'Never forget that I like blue', [{ op: 'delete', id: 12 }], []],
  ['a deletion in other words', '把我喜欢蓝色这件事忘了吧', [{ op: 'delete', id: 12 }], [FORGOTTEN]],
  ['several deletions that were asked for', '请忘掉我喜欢什么', [{ op: 'delete', id: 12 }, { op: 'delete', id: 12 }], [FORGOTTEN, FORGOTTEN]],
  ['a memory that was not shown', '请忘掉我喜欢蓝色', [{ op: 'delete', id: 13 }], []],
  ['a deletion and a correction beside a wish', '忘掉蓝色，记住我住杭州，要简洁', [{ op: 'delete', id: 12 }, ADD], [FORGOTTEN, ADDED]],
  ['nonsense beside a wish', '记住要简洁', [null, ADD], [ADDED]],
])('%s', async (_name, text, operations, changes) => {
  // Compares the complete list, so an operation that was refused must be absent and not merely
  // marked.
  expect(await setUp(operations).hear(text)).toEqual(changes);
});

// The fourth value is the reason expected in "missed" for a wish. Where the memory already has the
// content, there is no change and no reason is listed.
test.each<[string, Behaviour<Mem0Service>, object[], string?]>([
  ['has it already', { addMemory: added({ deduplicated: true }) }, []],
  [
    'replaces a similar one',
    { addMemory: added({ superseded: 3 }) },
    [{ ...ADDED, op: 'update', previousId: 3 }],
  ],
  ['fails', { addMemory: () => Promise.reject(new Error('full')) }, [], 'failed'],
  ['is not to learn by itself', { getSetting: () => false }, [], 'off'],
  ['has no model', { isAvailable: () => false }, [], 'notReady'],
])('when the memory %s, a wish changes or is told of', async (_name, overrides, changes, missed) => {
  const { take } = setUp([ADD], overrides);
  expect(await take('记住我要简洁的回答')).toMatchObject({ changes, ...(missed && { missed }) });
  // The same extractor then hears a statement. Nobody asked for that to be kept, so the user is
  // not told that it was missed.
  expect(await take(LASTING)).not.toHaveProperty('missed');
});

test('without its model, only who surely wants something remembered or forgotten is told', async () => {
  const { take } = setUp([], { isAvailable: () => false });
  const listTold = async (texts: readonly string[]) => {
    // All texts go to one extractor, and the answers keep the order of the texts, which the index
    // below relies on.
    const answers = await Promise.all(texts.map(take));
    return texts.filter((_, index) => answers[index]?.missed === 'notReady');
  };
  // Comparing lists of texts instead of counts makes a failure show which sentence was judged
  // wrongly.
  expect(await listTold(FOR_THE_MEMORY)).toEqual(FOR_THE_MEMORY);
  expect(await listTold(FOR_SOMETHING_ELSE)).toEqual([]);
});

// The model proposes a deletion and an addition. With learning switched off, the deletion is still
// carried out, because it was asked for, and the addition is dropped.
test('forgets on request, and learns nothing beside, also while it is not to learn by itself', async () => {
  const { hear } = setUp([{ op: 'delete', id: 12 }, ADD], { getSetting: () => false });
  expect(await hear('忘掉蓝色，记住我喜欢简洁')).toEqual([FORGOTTEN]);
});

test('statements are examined every five minutes, wishes always', async () => {
  vi.useFakeTimers();
  const { generate, hear } = setUp([]);
  await hear(LASTING);
  // One millisecond short of five minutes, so the second statement is not examined. The wish right
  // after it is, in spite of the interval.
  vi.advanceTimersByTime(299_999);
  await hear(LASTING);
  await hear('记住要简洁');
  // Completes the 300,000 ms since the first statement. That the next one is examined also shows
  // that the wish in between did not start the interval again.
  vi.advanceTimersByTime(1);
  await hear(LASTING);
  const asked = generate.mock.calls.map(([messages]) => messages[1]?.content);
  // The prompt ends with whether the user explicitly asked, "是" or "否". Three entries for four
  // messages show which one was skipped.
  expect(asked.map((text) => text?.at(-1))).toEqual(['否', '是', '否']);
  expect(asked[1]).toBe(
    '已有相关记忆：\n[12] (profile) 用户喜欢蓝色\n\n本轮对话：\n用户本轮：记住要简洁\n是否明确要求记忆：是',
  );
});

test('a turn waits for the one before it, also when that fails', async () => {
  const { generate, hear } = setUp([ADD]);
  // A placeholder until the promise below hands out its reject function, with which the test
  // decides when the first request fails.
  let fail = (_error: Error) => {};
  // Holds back the first request only; the second gets the usual reply with ADD.
  generate.mockReturnValueOnce(new Promise((_resolve, reject) => (fail = reject)));
  const [first, second] = [hear('记住第一件事'), hear('记住第二件事')];
  // Lets all promise steps that are ready run first. Had the second turn not waited, its request
  // would have been counted by now.
  await new Promise(setImmediate);
  expect(generate).toHaveBeenCalledOnce();
  fail(new Error('503'));
  // The error reaches the caller of the first turn, while the second still runs and stores its
  // memory.
  await expect(first).rejects.toThrow('503');
  expect(await second).toEqual([ADDED]);
});
