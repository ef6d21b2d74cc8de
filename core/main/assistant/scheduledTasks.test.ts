/*
 * Checks the one-line text that tells of a task's outcome, and the repeated tries of a task while
 * the network is missing.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { NO_NETWORK } from '../../services/llm/errors';
import { describeOutcome, runScheduledTask } from './scheduledTasks';

afterEach(() => void vi.useRealTimers());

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

it('waits for the network, which comes back some seconds after a start', async () => {
  vi.useFakeTimers();
  const offline = { success: false, error: NO_NETWORK };
  const sessions = {
    send: vi.fn().mockResolvedValue(offline),
    retry: vi.fn().mockResolvedValueOnce(offline).mockResolvedValue({ success: true, content: '好' }),
  };
  const aiService = { getConfig: async () => ({ success: true, data: { enabled: true } }) };
  const task = { id: 'a', title: '简报', prompt: '汇报' };
  const run = runScheduledTask(task as never, aiService as never, sessions as never);
  // Sixty seconds cover two pauses of 30: `send` fails at once, the first retry fails at 30
  // seconds, the second succeeds at 60. That gives one send and two retries, without any real
  // waiting.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(await run).toMatchObject({ success: true, content: '好' });
  expect([sessions.send, sessions.retry].map(({ mock }) => mock.calls.length)).toEqual([1, 2]);
});
