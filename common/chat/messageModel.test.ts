/*
 * Checks how messages are built, shortened and labelled, and that the hints added under a reply
 * can be taken off again. Several cases sit exactly on a length limit, to show which side of it is
 * cut.
 */
import { expect, test } from 'vitest';
import type { UserContent } from '../types/ai/conversation';
import {
  buildMessageMetadata,
  createAssistantMessage,
  formatAssistantCompletion,
  getContextSources,
  slimStepsForPersist,
  spokenText,
  titleFromMessages,
} from './messageModel';

// The limit is 24, with the ellipsis on top. In the second case the emoji takes two UTF-16 units,
// the 24th and 25th, so it is left out whole and not split.
test.each<[UserContent, string]>([
  ['字'.repeat(30), `${'字'.repeat(24)}…`],
  [`${'字'.repeat(23)}😀`, `${'字'.repeat(23)}…`],
  [' 一\n二 ', '一 二'],
  [[{ type: 'image_url', image_url: { url: 'a' } }], '[图片]'],
  ['', '新对话'],
])('the title of %j', (content, title) => {
  expect(
    titleFromMessages([
      { role: 'assistant', content: '你好' },
      { role: 'user', content },
    ]),
  ).toBe(title);
});

// `toStrictEqual` also fails on keys that hold `undefined`, so this proves that empty fields are
// absent. The metadata has no field left and goes as well.
test('a stored reply has nothing empty, and no card on a marker', () => {
  const action = { actionId: 'a', name: 'create_note', label: '', summary: '', args: {}, context: null };
  const toolCalls = [{ name: 'create_note', done: true, action }];
  const metadata = buildMessageMetadata({ noteId: null });
  expect(createAssistantMessage({ toolCalls, actions: [], stopped: false, metadata })).toStrictEqual({
    role: 'assistant',
    content: '',
    toolCalls: [{ name: 'create_note', done: true }],
  });
});

// Exactly 400 characters stay, as the same object even when a neighbour is cut.
test('only long steps are cut', () => {
  const whole = { id: 'a', content: 'x'.repeat(400) };
  const [first, second] = slimStepsForPersist([whole, { id: 'b', content: 'x'.repeat(401) }]);
  expect(first).toBe(whole);
  expect(second).toEqual({ id: 'b', content: `${whole.content}…`, contentTruncated: true });
});

test('memories are named by their beginning', () => {
  const memories = [18, 19].map((id) => ({ id, content: 'x'.repeat(id) }));
  const label = `记忆：${'x'.repeat(18)}`;
  expect(getContextSources({ memories }).map((source) => source.label)).toEqual([label, `${label}…`]);
});

// An incomplete task outranks a cut reply, and a limit without a cut gives no hint.
test.each([
  [{ taskStatus: 'incomplete', truncated: true }, /^答\n\n本轮已暂停.*继续。$/],
  [{ truncated: true, outputLimitApplied: true }, /^答\n\n⚠️ 回复达到当前最大 token 限制/],
  [{ truncated: true }, /^答\n\n⚠️ 回复达到模型或服务商的输出上限/],
  [{ truncated: true, omitsOldest: true }, /^答\n\n对话已经超出.*最早的内容.*\n\n⚠️ 回复达到模型/],
  [{ outputLimitApplied: true }, /^答$/],
])('the hint for %j', (ending, expected) => {
  const content = formatAssistantCompletion('答', ending);
  expect(content).toMatch(expected);
  expect(spokenText({ role: 'assistant', content })).toBe('答');
});
