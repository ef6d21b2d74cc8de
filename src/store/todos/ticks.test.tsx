/*
 * Plays one long sequence of ticks, reloads and pointer moves on fake time and reads the rows
 * after each step. The steps build on each other, because the ticks and their timer are shared by
 * the module.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { todoRecord } from '../../../common/testRecords';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { startFakeCore } from '../../api/fakeCore';
import { settleRows, tickTodo, useStillRows } from './ticks';

it('keeps the rows in their places until nobody has ticked for a while', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  startFakeCore({
    'todo:toggleComplete': (id) => ({ success: true, data: todoRecord({ id, is_completed: 1 }) }),
  });
  const [once, daily] = [todoRecord({ id: 1 }), todoRecord({ id: 2 })];
  const [other, added] = [todoRecord({ id: 3 }), todoRecord({ id: 4 })];
  const { result, rerender } = renderHook((rows: TodoRecord[]) => useStillRows(rows), {
    initialProps: [once, daily, other],
  });
  const pass = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds));
  const shown = () => result.current.map(({ id, is_completed }) => (is_completed ? `${id} done` : id));

  await act(() => tickTodo(1));
  rerender([daily, other]);
  await pass(1000);
  await act(() => tickTodo(2));
  rerender([other, added, daily]);
  await pass(1000);
  expect(shown()).toEqual(['1 done', 2, 3, 4]);
  // What was deleted meanwhile goes at once.
  rerender([added, daily]);
  expect(shown()).toEqual(['1 done', 2, 4]);
  await pass(400);
  // The move is at 2400 ms. The timer due at 2500 finds 600 ms of the 700 ms rest left and runs
  // again until 3100.
  window.dispatchEvent(new Event('pointermove')); // to the next row
  await pass(600);
  expect(shown()).toEqual(['1 done', 2, 4]);
  await pass(100);
  expect(shown()).toEqual([4, 2]);

  await act(() => tickTodo(4));
  rerender([daily]);
  expect(shown()).toEqual(['4 done', 2]);
  act(settleRows);
  expect(shown()).toEqual([2]);
});
