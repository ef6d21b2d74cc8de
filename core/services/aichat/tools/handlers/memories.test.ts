/*
 * Runs the memory tools through the shared call helper against a fake engine whose methods each
 * test supplies. Answers are compared whole, so a field that leaks through to the model fails a
 * test just as a missing one does.
 */
import { expect, test, vi } from 'vitest';
import type { Mem0Service } from '../../../memory/Mem0Service';
import type { Behaviour } from '../../../testStandIn';
import { fakeMemory, foundMemory } from '../../testMemory';
import { useToolServices } from '../testTools';

const { call } = useToolServices();
const withMemory = (methods: Behaviour<Mem0Service>) => ({ mem0Service: fakeMemory(methods) });

test.each(['search_memory', 'add_memory', 'update_memory', 'list_memories'])(
  '%s needs the engine',
  async (name) => {
    // A missing engine and one that reports itself unavailable must give the same answer.
    for (const services of [{}, withMemory({ isAvailable: () => false })]) {
      expect(await call(name, { id: 1, content: '早起' }, services)).toEqual({
        error: expect.stringContaining('记忆引擎未启用'),
      });
    }
  },
);

test('memories are found and listed in the form that the model needs', async () => {
  // The extra columns memory_type and access_count are here to show that neither tool passes them
  // on.
  const memory = {
    ...foundMemory(7, '早起', { created_at: new Date(2026, 2, 5).getTime() }),
    memory_type: '',
    access_count: 0,
  };
  const services = withMemory({ searchMemories: () => [memory], getMemories: () => [memory] });
  expect(await call('search_memory', { query: '作息' }, services)).toEqual([
    { id: 7, content: '早起', category: 'preference', memory_layer: 'profile', score: 0.5, vecScore: 0.5 },
  ]);
  expect(await call('list_memories', {}, services)).toEqual({
    total: 1,
    memories: [{ id: 7, content: '早起', category: 'preference', created_at: '2026/3/5' }],
  });
  expect(await call('search_memory', { query: '作息' }, withMemory({}))).toEqual({
    message: '记忆库中没有找到相关内容',
    results: [],
  });
});

test('what the store refuses is not reported as saved', async () => {
  // The first save succeeds and the second is blocked, so the order of the two calls below
  // matters.
  const addMemory = vi
    .fn<Mem0Service['addMemory']>()
    .mockResolvedValueOnce({ success: true, id: 7, embedding_dim: 384 })
    .mockResolvedValueOnce({ success: false, blocked: true, reason: 'too_short' });
  const services = withMemory({ addMemory, updateMemory: () => ({ success: false, updated: false }) });
  // 'attic' is no known layer. It is dropped, not refused, and memoryLayer goes on as undefined,
  // which toHaveBeenCalledWith treats like a missing key.
  expect(await call('add_memory', { content: ' 早起 ', layer: 'attic' }, services)).toEqual({
    success: true,
    id: 7,
    content: '早起',
  });
  expect(addMemory).toHaveBeenCalledWith('current_user', '早起', {
    category: 'general',
    source: 'ai_extract',
  });
  expect(await call('add_memory', { content: '嗯' }, services)).toEqual({
    success: false,
    error: '添加记忆失败',
  });
  // The engine gives no error text here, so the tool falls back to its own message.
  expect(await call('update_memory', { id: 8, content: '晚睡' }, services)).toEqual({
    error: '未找到ID为 8 的记忆，或无更新',
  });
});
