/*
 * Runs `repeatByClock` on the fake clock of vitest: `advanceTimersByTime` moves the time and fires
 * timers, `setSystemTime` moves the time alone, as a sleep does.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { repeatByClock } from './repeatByClock';

const MINUTE = 60_000;
const callback = vi.fn();

beforeEach(() => {
  vi.useFakeTimers();
  callback.mockClear();
});
afterEach(() => void vi.useRealTimers());

it('calls after each period until it is ended', () => {
  const end = repeatByClock(callback, 30 * MINUTE);
  vi.advanceTimersByTime(30 * MINUTE - 1);
  expect(callback).not.toHaveBeenCalled();
  // This ends at 90 minutes exactly, on the third beat.
  vi.advanceTimersByTime(60 * MINUTE + 1);
  expect(callback).toHaveBeenCalledTimes(3);
  end();
  vi.advanceTimersByTime(60 * MINUTE);
  expect(callback).toHaveBeenCalledTimes(3);
});

it.each([8, -8])(
  'calls once, and soon, after the clock went %i hours while the timers stood still',
  (hours) => {
    repeatByClock(callback, 30 * MINUTE);
    // Forward, the first look only notes the sleep and the second one calls, after 40 seconds.
    // Backward, the first look calls, as more than a period is left.
    vi.setSystemTime(Date.now() + hours * 60 * MINUTE);
    vi.advanceTimersByTime(MINUTE);
    expect(callback).toHaveBeenCalledTimes(1);
  },
);

it('leaves the network time to come back after a sleep', () => {
  repeatByClock(callback, 30 * MINUTE);
  vi.setSystemTime(Date.now() + 60 * MINUTE);
  vi.advanceTimersByTime(20_000);
  expect(callback).not.toHaveBeenCalled();
  vi.advanceTimersByTime(20_000);
  expect(callback).toHaveBeenCalledTimes(1);
});
