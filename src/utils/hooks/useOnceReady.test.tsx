/*
 * Drives the hook with promises that the tests settle by hand, so that choices and arrivals can
 * come in any order.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useOnceReady } from './useOnceReady';

/** Each value but "ready" waits until its answered function is called. */
function follow() {
  const ready = new Map<string, () => void>();
  const prepare = (wanted: string) =>
    wanted === 'ready' ? undefined : new Promise<void>((resolve) => ready.set(wanted, resolve));
  const { result, rerender } = renderHook(({ wanted }) => useOnceReady(wanted, prepare), {
    initialProps: { wanted: 'first' },
  });
  return {
    shown: () => result.current,
    want: (wanted: string) => rerender({ wanted }),
    // The async `act` lets the promise callbacks run and React draw before the next check.
    finish: (wanted: string) => act(async () => ready.get(wanted)?.()),
  };
}

it('shows the last choice, and each only once it is ready', async () => {
  const { shown, want, finish } = follow();
  expect(shown()).toBe('first');
  want('second');
  want('third');
  // Wanting "third" has run the cleanup for "second", so this late arrival changes nothing.
  await finish('second');
  expect(shown()).toBe('first');
  await finish('third');
  expect(shown()).toBe('third');
  want('ready');
  expect(shown()).toBe('ready');
});

it('goes back at once to what still stands, and keeps nobody waiting for long', async () => {
  vi.useFakeTimers();
  const { shown, want, finish } = follow();
  want('second');
  want('first');
  await finish('second');
  expect(shown()).toBe('first');
  want('endless');
  // Nobody finishes "endless", so only the hook's pause of 1000 ms can end the race.
  await act(() => vi.advanceTimersByTimeAsync(1000));
  expect(shown()).toBe('endless');
  vi.useRealTimers();
});
