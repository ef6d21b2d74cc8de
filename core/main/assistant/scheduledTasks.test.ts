import { expect, it } from 'vitest';
import { describeOutcome } from './scheduledTasks';

it.each([
  [
    { success: true, content: '---\n## 今天有三件事\n- 开会', pendingCards: 2 },
    '有 2 项等你确认 · 今天有三件事',
  ],
  [{ success: true, content: '长'.repeat(100) }, '长'.repeat(80)],
  [{ success: true, content: '' }, '已完成'],
  [{ success: false }, '没有完成：未知原因'],
])('tells of a task in one line (%#)', (outcome, body) => {
  expect(describeOutcome(outcome)).toBe(body);
});
