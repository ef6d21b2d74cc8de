/*
 * Runs the hook on fake timers against a fake core, so that slow answers, bursts of changes and
 * midnight pass without real waiting. A test renders through `load`, moves the clock with `pass`
 * and then reads `result.current`. The clock has to move inside `act`, or the state set by an
 * answer might not be rendered before the check.
 */
import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { startFakeCore } from '../../api/fakeCore';
import { pause } from '../../utils/time/pause';
import { useTodoLoader } from './useTodoLoader';

beforeEach(() => void vi.useFakeTimers());
// Unmounting comes first, so that the effects clean up while the clock they were started on is
// still in place.
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

const pass = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds));

/**
 * `request` is a prop, so that `rerender` can pass another function, which is what starts a new
 * load.
 */
function load(request: () => Promise<string>) {
  const core = startFakeCore();
  const hook = renderHook(
    ({ request, refreshTrigger }) =>
      useTodoLoader(request, { initial: '', refreshTrigger, onFailure: () => 'failed' }),
    { initialProps: { request, refreshTrigger: 0 } },
  );
  return { core, ...hook };
}

it('shows the answer to the newest request, whichever comes last', async () => {
  const { result, rerender } = load(() => pause(500).then(() => 'old'));
  rerender({ request: () => pause(10).then(() => 'new'), refreshTrigger: 0 });
  // The new answer comes at 10 ms and the old one at 500 ms, so by now both are there and the
  // later one must have been dropped.
  await pass(1000);
  expect(result.current).toMatchObject({ data: 'new', isFirstLoad: false, isLoading: false });
});

it('keeps what it shows until the answer to another request is there', async () => {
  const { result, rerender } = load(async () => 'open');
  await pass(0);
  rerender({ request: () => pause(500).then(() => 'all'), refreshTrigger: 0 });
  // The second request still has 400 ms to go here.
  await pass(100);
  expect(result.current).toMatchObject({ data: 'open', isFirstLoad: false });
  await pass(500);
  expect(result.current.data).toBe('all');
});

it('loads a few times for fifty changes, and ends with the last state', async () => {
  let state = 0;
  // The state is read when a request starts, not when it answers 200 ms later. So 'state 50' can
  // only come from a load that began after the last change.
  const request = vi.fn(() => Promise.all([`state ${state}`, pause(200)]).then(([text]) => text));
  const { core, result, rerender } = load(request);
  // Fifty rounds of 5 ms take 250 ms, and each reports its change twice: by the core's event and
  // by the trigger.
  while (state < 50) {
    state += 1;
    core.push('todo:changed', undefined);
    rerender({ request, refreshTrigger: state });
    await pass(5);
  }
  await pass(1000);
  expect(result.current.data).toBe('state 50');
  expect(request.mock.calls.length).toBeLessThanOrEqual(3);
});

it('loads anew after midnight, and when the user comes back', async () => {
  vi.setSystemTime('2026-03-10T23:50');
  const request = vi.fn(async () => 'todos');
  load(request);
  await pass(5 * 60_000);
  expect(request).toHaveBeenCalledOnce();
  // The clock goes from 23:55 to 00:05.
  await pass(10 * 60_000);
  expect(request).toHaveBeenCalledTimes(2);
  window.dispatchEvent(new Event('focus'));
  expect(request).toHaveBeenCalledTimes(3);
});

it('goes on after a failure', async () => {
  const { result } = load(vi.fn().mockRejectedValueOnce(new Error('busy')).mockResolvedValue('fine'));
  await pass(0);
  expect(result.current).toMatchObject({ data: 'failed', isFirstLoad: false });
  await act(result.current.reload);
  expect(result.current.data).toBe('fine');
});
