/*
 * Checks how a transcript is stored, read, rebuilt, cut back for a retry, extended after a stopped
 * reply and compacted. Most cases build two views of the same talk, the transcript and the shown
 * messages, and compare the joined words that remain. Where a function must hand back what it was
 * given, `toBe` or `includes` checks for the same object, not for an equal one.
 */
import { describe, expect, test } from 'vitest';
import { CONTINUE_TEXTS } from '../../../../common/chat/continueTexts';
import { STOPPED_TEXT } from '../../../../common/chat/messageModel';
import type { DisplayMessage } from '../../../../common/types/ai/conversation';
import { assistantMessage, assistantText, textBlock, userMessage } from '../../llm/messages';
import { callBlock, PICTURE, replyOf, resultOf, TEST_MODEL } from '../../llm/testMessages';
import type { AgentMessage } from '../../llm/types';
import { BUDGET_STOP_PROMPT } from '../agent/notices';
import { compactTranscript } from './compactTranscript';
import { fromDisplayMessages, readTranscript, toPersisted } from './transcript';
import { dropRetriedTurn, withBrokenTurn } from './transcriptTurns';

const said = (text: string) => assistantMessage(text, TEST_MODEL);
/**
 * Without a request id the question stays unmarked, as in older transcripts, and has to be found
 * by its words.
 */
const stored = (question: string, requestId?: string, ...more: AgentMessage[]) =>
  toPersisted([userMessage(question), said('答'), ...more], requestId);
/**
 * With `stoppedAt` the reply counts as stopped and holds that text in place of the full answer.
 */
const shown = (question: string, requestId: string, stoppedAt?: string): DisplayMessage[] => [
  { role: 'user', content: question },
  {
    role: 'assistant',
    content: stoppedAt ?? '答',
    metadata: { requestId },
    ...(stoppedAt && { stopped: true }),
  },
];
const words = (transcript: readonly AgentMessage[]) => transcript.map(assistantText).join(' ');

test('tool results are stored without pictures and cut', () => {
  // The limit is inclusive: 20,000 characters stay whole, while 25,000 are cut to 20,000 and a
  // note with the old length. A result of pictures alone gets a placeholder, so its content is
  // never empty.
  const results = [
    resultOf('a', PICTURE),
    resultOf('b', 'x'.repeat(25_000)),
    resultOf('c', 'x'.repeat(20_000)),
  ];
  expect(toPersisted(results).map(({ content }) => content)).toEqual([
    [textBlock('(no tool output)')],
    [textBlock(`${'x'.repeat(20_000)}…[已截断，原长 25000 字符]`)],
    [textBlock('x'.repeat(20_000))],
  ]);
});

test('what is no message is passed over', () => {
  const good = stored('一', 'r1');
  expect(readTranscript([null, { role: 'system', content: '规则' }, { role: 'assistant' }, ...good])).toEqual(
    good,
  );
  // The report on a card was not spoken by the model, so a rebuilt transcript leaves it out.
  const report = { role: 'assistant', content: '已创建', actionResultFor: 'card' } as const;
  expect(words(fromDisplayMessages([...shown('一', 'r1'), report], TEST_MODEL))).toBe('一 答');
});

describe('a retry', () => {
  // The loop adds such user messages itself. They must not be taken for the question when the
  // start of a turn is sought.
  const notices = [userMessage(BUDGET_STOP_PROMPT), said('停'), userMessage('（系统提示）再来'), said('好')];

  // A mark outranks the words: with 'other' the question 二 matches, yet the turn stays because its
  // id isn't r2. Without a mark the words decide, so 二 is cut and 别的 is kept.
  test.each<[string, AgentMessage[], string]>([
    ['cuts its own turn', stored('二', 'r2'), '一 答'],
    ['cuts before the notices of the loop', stored('二', 'r2', ...notices), '一 答'],
    ['leaves all when its turn had failed', [], '一 答'],
    ['leaves an earlier turn with the same question', stored('二', 'other'), '一 答 二 答'],
    ['cuts an unmarked turn with its question', stored('二', undefined, ...notices), '一 答'],
    ['leaves an unmarked turn with another question', stored('别的'), '一 答 别的 答'],
  ])('%s', (_name, last, expected) => {
    const messages = [...shown('一', 'r1'), ...shown('二', 'r2')];
    expect(words(dropRetriedTurn([...stored('一', 'r1'), ...last], messages))).toBe(expected);
  });
});

describe('a stopped reply', () => {
  const messages = [...shown('一', 'r1'), ...shown('二', 'r2', '一半')];
  const before = stored('一', 'r1');

  // The last text is an ordinary request: a stopped reply comes back whatever the user writes
  // next.
  test.each([...Object.values(CONTINUE_TEXTS), '短一点'])('becomes context once for "%s"', (text) => {
    const after = withBrokenTurn(before, messages, text, TEST_MODEL);
    expect(words(after)).toBe('一 答 二 一半');
    // The first call marked the added question with r2, and the second finds that mark and adds
    // nothing.
    expect(withBrokenTurn(after, messages, text, TEST_MODEL)).toBe(after);
  });

  test('is not doubled in a rebuilt transcript', () => {
    const rebuilt = fromDisplayMessages(messages, TEST_MODEL);
    // A rebuilt transcript has no marks, so the equal answer, 一半, shows that the turn is there.
    expect(withBrokenTurn(rebuilt, messages, '继续', TEST_MODEL)).toBe(rebuilt);
  });

  test('without a word brings only its question, also when that was asked before', () => {
    // The unmarked question matches by its words, but its answer 答 differs from the stopped reply,
    // so it is an earlier turn and the question is added again.
    const after = withBrokenTurn(stored('二'), shown('二', 'r2', STOPPED_TEXT), '继续', TEST_MODEL);
    expect(words(after)).toBe('二 答 二');
  });
});

describe('compaction', () => {
  const thinking = { type: 'thinking', thinking: '想', signature: 'seal' } as const;
  // The long text in the second message is what the larger budget makes the compactor fold.
  // Thinking and calls around it must survive.
  const transcript = [
    userMessage('问'),
    replyOf([thinking, textBlock('x'.repeat(4000)), callBlock('a')]),
    resultOf('a', '{}'),
    replyOf([callBlock('b')]),
    resultOf('b', '{}'),
    ...['一', '二', '三'].flatMap((question) => stored(question.repeat(300))),
    userMessage('新问题'),
  ];
  const compact = (budget: number) =>
    compactTranscript('', transcript, budget, { summarize: () => '摘要' }, TEST_MODEL);

  test('folds only texts, and hands back what it has not touched', async () => {
    const compacted = await compact(1000);
    expect(compacted[1]?.content).toEqual([
      textBlock(expect.stringContaining('L2历史对话已折叠')),
      thinking,
      callBlock('a'),
    ]);
    // One message is a new object, the folded one. All others are the very objects that went in.
    expect(compacted.filter((message) => !transcript.includes(message))).toHaveLength(1);
  });

  test('puts its summary before the newest messages', async () => {
    const compacted = await compact(400);
    // Neither message was in the transcript, so both come from the conversion, which gives the
    // assistant one the model's id.
    expect(compacted.slice(0, 2)).toMatchObject([
      { role: 'user', content: '[L3早期对话记忆摘要]\n摘要' },
      { role: 'assistant', model: TEST_MODEL.id },
    ]);
    expect(compacted.at(-1)).toBe(transcript.at(-1));
  });
});
