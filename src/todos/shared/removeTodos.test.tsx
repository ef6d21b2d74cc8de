import { expect, it, vi } from 'vitest';
import { startFakeCore } from '../../api/fakeCore';
import { subscribeNotify } from '../../ui/notify/notify';
import { removeTodos } from './removeTodos';

const DONE = { success: true, data: undefined } as const;

it('brings back the last of several removals, and then the one before', async () => {
  const core = startFakeCore({ 'todo:batchDelete': () => DONE, 'todo:restore': () => DONE });
  const offers: { readonly message: string; readonly undo: (() => void) | undefined }[] = [];
  const stop = subscribeNotify((event) => {
    if (event.type === 'toast') offers.push({ message: event.message, undo: event.action?.onClick });
  });
  await removeTodos([{ id: 1, content: '买菜' }]);
  await removeTodos([{ id: 2 }, { id: 3 }]);
  const undoLast = async () => {
    const shown = offers.length;
    offers.at(-1)?.undo?.();
    await vi.waitFor(() => expect(offers).toHaveLength(shown + 1));
  };
  await undoLast();
  expect(core.asked('todo:restore')).toEqual([[2], [3]]);
  expect(offers.at(-1)?.message).toBe('已删除「买菜」');
  offers.at(-1)?.undo?.();
  await vi.waitFor(() => expect(core.asked('todo:restore')).toEqual([[2], [3], [1]]));
  stop();
});
