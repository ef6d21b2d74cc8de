/*
 * Checks that step chunks wait for the next animation frame and reach the store in one change,
 * without those of a card cleared before it.
 */
import { expect, it, vi } from 'vitest';
import { startFakeCore } from '../../api/fakeCore';
import { clearActionProgress, ensureActionProgressListener } from './actionProgress';
import { useActionStepsStore } from './progressStores';

it('stores the steps of a frame at once, and none of a card that has ended', () => {
  vi.useFakeTimers();
  const core = startFakeCore();
  ensureActionProgressListener();
  // A second call must not subscribe again, or each token would be stored twice.
  ensureActionProgressListener();
  const onChange = vi.fn();
  useActionStepsStore.subscribe(onChange);
  for (const actionId of ['running', 'ended']) {
    core.push('ai:action-progress', { actionId, chunk: { type: 'step_start', stepId: 's' } });
    for (const token of '一二') {
      core.push('ai:action-progress', { actionId, chunk: { type: 'step_token', stepId: 's', token } });
    }
  }
  clearActionProgress('ended');
  // Clearing a card changes the store too, so that call is dropped before the frame is counted.
  onChange.mockClear();
  vi.advanceTimersToNextFrame();
  expect(onChange).toHaveBeenCalledOnce();
  expect(useActionStepsStore.getState().byAction).toEqual({
    running: [expect.objectContaining({ content: '一二' })],
  });
  vi.useRealTimers();
});
