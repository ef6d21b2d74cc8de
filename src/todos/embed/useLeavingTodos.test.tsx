import { act, renderHook } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { todoRecord } from '../../../common/testRecords';
import { useLeavingTodos } from './useLeavingTodos';

it('keeps a ticked todo while others are ticked, also one that repeats and stays', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const [once, daily] = [todoRecord({ id: 1 }), todoRecord({ id: 2 })];
  const { result, rerender } = renderHook(useLeavingTodos, { initialProps: [once, daily] });
  const tick = (open: (typeof once)[]) => {
    rerender(open);
    act(() => void vi.advanceTimersByTime(1000));
    return [...result.current];
  };
  // The steps of 1000 ms are shorter than the calm time of 1500 ms, and a new array restarts the
  // timer even with the same ids.
  expect([tick([daily]), tick([{ ...daily }]), tick([{ ...daily }])]).toEqual([[1], [1], [1]]);
  act(() => void vi.advanceTimersByTime(1000));
  expect(result.current.size).toBe(0);
});
