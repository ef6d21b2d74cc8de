/*
 * Drives the hook with fake timers through four edits and an unmount, and checks which texts reach
 * `save`.
 */
import { renderHook } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { useDelayedSave } from './useDelayedSave';

it('saves the last edit once: after the pause, or on leaving', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const saved: string[] = [];
  const save = async (text: string) => {
    saved.push(text);
    return undefined;
  };
  const { result, unmount } = renderHook(() => useDelayedSave(save, 500));
  const edit = async (text: string, pause: number) => {
    result.current.schedule(text);
    await vi.advanceTimersByTimeAsync(pause);
  };
  // 499 ms is one short of the delay, so 'ab' takes the place of 'a' before its timer fires.
  await edit('a', 499);
  await edit('ab', 500);
  await edit('taken back', 100);
  result.current.cancel();
  vi.advanceTimersByTime(500);
  await edit('last', 0);
  // No time has passed since 'last', so the unmount is what sends it.
  unmount();
  expect(saved).toEqual(['ab', 'last']);
  expect(vi.getTimerCount()).toBe(0);
});
