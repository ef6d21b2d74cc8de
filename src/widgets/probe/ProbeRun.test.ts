/*
 * Drives a probe run on fake timers, feeds it frame reports by hand and checks what reaches the
 * request's resolve.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ProbeRun } from './ProbeRun';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

function start() {
  const resolve = vi.fn();
  const run = new ProbeRun({ id: 'p', draftId: 'd', size: 'full', viewport: {}, resolve }, () => {});
  return { run, resolve, stop: run.watch() };
}

it('counts errors that come just after the first picture, and no later ones', () => {
  const { run, resolve } = start();
  run.record({ type: 'health', text: 1, elements: 1, height: 1, overflowX: 0, issues: [] });
  // The two rounds come 500 and 1000 ms after the health report, so the settle time has to end
  // between them.
  for (const text of ['soon', 'late']) {
    vi.advanceTimersByTime(500);
    run.record({ type: 'console', level: 'error', text });
    run.record({ type: 'console', level: 'warn', text });
  }
  expect(resolve.mock.calls).toMatchObject([[{ errors: [{ message: 'console.error: soon' }] }]]);
});

it('is skipped when its host goes, unless it is watched again at once', async () => {
  const [left, resumed] = [start(), start()];
  left.stop();
  resumed.stop();
  resumed.run.watch();
  // The async variant lets microtasks run too, and a stopped run decides in one whether it was
  // skipped.
  await vi.advanceTimersByTimeAsync(8000);
  expect(left.resolve.mock.calls).toEqual([[{ errors: [], health: null, skipped: true }]]);
  expect(resumed.resolve.mock.calls).toEqual([[{ errors: [], health: null }]]);
});
