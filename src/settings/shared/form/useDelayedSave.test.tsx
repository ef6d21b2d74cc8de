import { renderHook } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { useDelayedSave } from './useDelayedSave';

it('saves the last edit once: after the pause, or on leaving', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const saved: string[] = [];
  const { result, unmount } = renderHook(() => useDelayedSave((text: string) => saved.push(text), 500));
  const edit = (text: string, pause: number) => {
    result.current.schedule(text);
    vi.advanceTimersByTime(pause);
  };
  edit('a', 499);
  edit('ab', 500);
  edit('taken back', 100);
  result.current.cancel();
  vi.advanceTimersByTime(500);
  edit('last', 0);
  unmount();
  expect(saved).toEqual(['ab', 'last']);
  expect(vi.getTimerCount()).toBe(0);
});
