/*
 * Checks the focus clock against a fixed present, so that the results don't depend on when the
 * tests run.
 */
import { expect, test } from 'vitest';
import { countFocusSeconds } from './countFocusSeconds';

const NOW = 1_000_000;
/**
 * 2500 ms have passed since the last count. Only whole seconds are added, so 59 becomes 61.
 */
const running = { elapsedSeconds: 59, syncedAt: NOW - 2500, isFocusing: true, isPaused: false };

test.each([
  ['counts on in whole seconds', running, 61],
  ['stands still while paused', { ...running, isPaused: true }, 59],
  ['stands still once it has ended', { ...running, isFocusing: false }, 59],
  ['never counts back when the clock was set back', { ...running, syncedAt: NOW + 5000 }, 59],
  ['starts at nothing without a count', { ...running, elapsedSeconds: Number.NaN, syncedAt: NOW }, 0],
])('%s', (_rule, session, seconds) => {
  expect(countFocusSeconds(session, NOW)).toBe(seconds);
});
