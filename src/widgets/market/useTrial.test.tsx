/*
 * Runs the trial hook against a fake core that holds back its preview answers, so the test itself
 * decides in which order they arrive.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { startFakeCore } from '../../api/fakeCore';
import { success } from '../testWidgets';
import { useTrial } from './useTrial';

it('discards every draft, also one that arrives after its trial has ended', async () => {
  onTestFinished(() => void vi.unstubAllGlobals());
  const arrivals = new Map<string, () => void>();
  const core = startFakeCore({
    'widget:store-preview': (id) =>
      new Promise((resolve) => arrivals.set(id, () => resolve(success(`draft of ${id}`)))),
    'widget:draft-discard': () => success(true),
  });
  const { result, rerender, unmount } = renderHook(useTrial, { initialProps: 'habits' });
  // Ends the trial of `habits` while its preview is still pending.
  rerender('ledger');
  await act(async () => arrivals.get('ledger')?.());
  // The late draft must not replace the one on show.
  await act(async () => arrivals.get('habits')?.());
  expect(result.current).toEqual({ draftId: 'draft of ledger' });

  unmount();
  // The draft of `habits` comes first because it is discarded on arrival, while that of `ledger`
  // lasts until the unmount.
  expect(core.asked('widget:draft-discard').flat()).toEqual(['draft of habits', 'draft of ledger']);
});
