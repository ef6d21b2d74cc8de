import { renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { todoRecord } from '../../../common/testRecords';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { startFakeCore } from '../../api/fakeCore';
import { findTodoByRef, refreshTodoCache, subscribeTodoRefCache, useTodoCacheStore } from './todoCache';
import { useTodoCache } from './useTodoCache';

interface Load {
  readonly answer: (todos: readonly TodoRecord[]) => void;
  readonly fail: (message: string) => void;
}

let loads: Load[];
let core: ReturnType<typeof startFakeCore>;

beforeEach(() => {
  useTodoCacheStore.setState(useTodoCacheStore.getInitialState(), true);
  loads = [];
  core = startFakeCore({
    'todo:getAll': () =>
      new Promise((resolve) => {
        loads.push({
          answer: (data) => resolve({ success: true, data }),
          fail: (error) => resolve({ success: false, error }),
        });
      }),
  });
});

afterEach(() => vi.useRealTimers());

const cache = () => useTodoCacheStore.getState();
/**
 * One turn of the timers lets the promises between the answer and the store run out.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve));

it('loads only while somebody shows the todos', async () => {
  await refreshTodoCache();
  expect(loads).toHaveLength(0);

  const stop = subscribeTodoRefCache();
  const stopOther = subscribeTodoRefCache();
  expect(loads).toHaveLength(1);
  stop();
  // A second call of the same ending must not count, or the other subscriber would lose its
  // updates.
  stop();
  window.dispatchEvent(new Event('focus'));
  expect(loads).toHaveLength(2);

  stopOther();
  window.dispatchEvent(new Event('focus'));
  core.push('todo:changed', undefined);
  expect(loads).toHaveLength(2);
  expect(core.listenerCount()).toBe(0);
  // The last ending raised the generation, so this answer no longer matches it and the store stays
  // as it began.
  loads[1]?.answer([todoRecord({ id: 1 })]);
  await settle();
  expect(cache()).toEqual({ todos: [], loading: true, error: '' });
});

it('ends with the newest load, whichever answers first', async () => {
  const stop = subscribeTodoRefCache();
  void refreshTodoCache();
  loads[1]?.answer([todoRecord({ id: 2 })]);
  await settle();
  loads[0]?.answer([todoRecord({ id: 1 })]);
  await settle();
  expect(cache()).toMatchObject({ todos: [{ id: 2 }], loading: false });
  stop();
});

it('keeps the todos when a load fails', async () => {
  const stop = subscribeTodoRefCache();
  loads[0]?.answer([todoRecord({ id: 1 })]);
  await settle();
  void refreshTodoCache();
  loads[1]?.fail('数据库繁忙');
  await settle();
  expect(cache()).toMatchObject({ todos: [{ id: 1 }], error: '数据库繁忙' });
  void refreshTodoCache();
  loads[2]?.answer([]);
  await settle();
  expect(cache()).toEqual({ todos: [], loading: false, error: '' });
  stop();
});

it('answers fifty changes with two loads', () => {
  vi.useFakeTimers();
  const stop = subscribeTodoRefCache();
  for (let change = 0; change < 50; change++) {
    core.push('todo:changed', undefined);
    vi.advanceTimersByTime(5);
  }
  vi.advanceTimersByTime(5000);
  // One load comes from subscribing. The 50 changes within 250 ms add only two.
  expect(loads).toHaveLength(1 + 2);
  stop();
});

it('subscribes a view only while it is enabled', () => {
  const view = renderHook(useTodoCache, { initialProps: { enabled: false } });
  expect(loads).toHaveLength(0);
  view.rerender({ enabled: true });
  expect(loads).toHaveLength(1);
  view.unmount();
  window.dispatchEvent(new Event('focus'));
  expect(loads).toHaveLength(1);
});

it('finds a todo by the name under which notes know it', () => {
  const todos = [todoRecord({ id: 12, sync_id: 'a' }), todoRecord({ id: 13 })];
  expect(findTodoByRef(todos, 'a')?.id).toBe(12);
  expect(findTodoByRef(todos, '13')?.id).toBe(13);
  expect(findTodoByRef(todos, 12)).toBeUndefined();
});
