/*
 * Checks how `invokeChannel` unwraps what the bridge answers: the `data` where there is some, the
 * whole answer otherwise, and an error for a refusal. `answer` stubs a bridge whose `invoke` gives
 * a fixed value, and the stub is taken away after each test.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { invokeChannel } from './bridge';

afterEach(() => vi.unstubAllGlobals());

function answer(value: unknown) {
  vi.stubGlobal('appBridge', { invoke: async () => value });
  return invokeChannel('note:get-by-id', 7);
}

it.each([
  ['data', { success: true, data: { id: 7 } }, { id: 7 }],
  ['data that is null', { success: true, data: null }, null],
  ['a message alone', { success: true, message: '笔记已删除' }, { success: true, message: '笔记已删除' }],
  ['an envelope with nothing in it', { success: true, data: undefined }, { success: true }],
  ['a list', [1, 2], [1, 2]],
  ['a plain value', 'x', 'x'],
  ['null', null, null],
])('answers %s', async (_what, value, content) => {
  expect(await answer(value)).toEqual(content);
});

it.each([
  ['the reason of the core', { success: false, error: '笔记不存在' }, '笔记不存在'],
  ['the channel when there is no reason', { success: false, error: '' }, '调用 note:get-by-id 失败'],
])('fails with %s', async (_what, value, message) => {
  await expect(answer(value)).rejects.toThrow(message);
});

// Needs a start without any stub: the first call finds no bridge at all, the second finds one
// without `invoke`.
it('says what is missing of the bridge', async () => {
  await expect(invokeChannel('note:get-by-id', 7)).rejects.toThrow('appBridge 未初始化');
  vi.stubGlobal('appBridge', {});
  await expect(invokeChannel('note:get-by-id', 7)).rejects.toThrow('appBridge.invoke 未实现');
});
