import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { todoRecord } from '../../../common/testRecords';
import { startFakeCore } from '../../api/fakeCore';
import { tickTodo, useStillRows } from '../../store/todos/ticks';
import { subscribeNotify } from '../../ui/notify/notify';
import { removeTodos } from './removeTodos';
import { moveTodo } from './todoMoves';

const DONE = { success: true, data: undefined } as const;

it('brings back the last of several removals, and then the one before', async () => {
  const core = startFakeCore({ 'todo:batchDelete': () => DONE, 'todo:restore': () => DONE });
  const offers: { readonly message: string; readonly undo: (() => void) | undefined }[] = [];
  const stop = subscribeNotify((event) => {
    if (event.type === 'toast') offers.push({ message: event.message, undo: event.action?.onClick });
  });
  await removeTodos([{ id: 1, content: '买菜' }]);
  await removeTodos([{ id: 2 }, { id: 3 }]);
  // A finished restore offers the removal before it, so one more notice is the sign that this undo
  // is through.
  const undoLast = async () => {
    const shown = offers.length;
    offers.at(-1)?.undo?.();
    await vi.waitFor(() => expect(offers).toHaveLength(shown + 1));
  };
  await undoLast();
  expect(core.asked('todo:restore')).toEqual([[2], [3]]);
  expect(offers.at(-1)?.message).toBe('已删除「买菜」');
  offers.at(-1)?.undo?.();
  // Nothing is left to offer after this undo, so the test waits for the request and not for a
  // further notice.
  await vi.waitFor(() => expect(core.asked('todo:restore')).toEqual([[2], [3], [1]]));
  stop();
});

it.each([
  ['deleted', () => removeTodos([{ id: 1 }])],
  ['dropped elsewhere', () => moveTodo(todoRecord({ id: 1 }), { due_date: '2026-05-01' })],
])('keeps no place for a ticked todo that was %s', async (_, leave) => {
  const answer = () => ({ success: true, data: todoRecord({ id: 1 }) }) as const;
  startFakeCore({ 'todo:toggleComplete': answer, 'todo:update': answer, 'todo:batchDelete': () => DONE });
  const { result, rerender } = renderHook(useStillRows, { initialProps: [todoRecord({ id: 1 })] });
  await act(() => tickTodo(1));
  await act(leave);
  rerender([]);
  expect(result.current).toEqual([]);
});
