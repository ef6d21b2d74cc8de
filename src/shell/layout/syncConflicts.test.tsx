/*
 * Follows conflicts through the queue of questions, with a fake core that answers. They are added
 * by askAboutConflict and removed by answerConflict, and the store in between shows which
 * questions are still open.
 */
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import type { SyncConflict } from '../../../common/types/sync/sync';
import { startFakeCore } from '../../api/fakeCore';
import { answerConflict, askAboutConflict, useConflictStore } from './syncConflicts';

beforeEach(() => useConflictStore.setState({ conflicts: [] }));

/**
 * The fileId decides which earlier question a new one replaces, the conflictId which one an answer
 * removes.
 */
const conflict = (number: number, fileId: string) =>
  ({ conflictId: `conflict_${number}`, fileId }) as SyncConflict; // as far as this is about it

const asked = () => useConflictStore.getState().conflicts.map(({ conflictId }) => conflictId);

it('asks about one conflict after the other, also about those that come during an answer', async () => {
  // Replaced once the core is asked, so the test decides when the answer arrives.
  let hearAnswer = () => {};
  const core = startFakeCore({
    'sync:resolve-conflict': () =>
      new Promise((resolve) => {
        hearAnswer = () => resolve({ success: true });
      }),
  });
  const first = conflict(1, 'a');
  await askAboutConflict(first);
  const answered = answerConflict(first, 'local');
  await askAboutConflict(conflict(2, 'b'));
  // The first question stays until its answer has been dealt with.
  expect(asked()).toEqual(['conflict_1', 'conflict_2']);
  hearAnswer();
  await answered;
  expect(asked()).toEqual(['conflict_2']);
  expect(core.asked('sync:resolve-conflict')).toEqual([['conflict_1', 'local']]);
});

it('drops a question that the core has asked anew, and keeps one whose answer did not arrive', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  startFakeCore();
  const again = conflict(3, 'a');
  // The third conflict is about file a again, so it pushes out the first and leaves 2 and 3.
  for (const each of [conflict(1, 'a'), conflict(2, 'b'), again]) await askAboutConflict(each);
  await answerConflict(again, 'cancel');
  expect(asked()).toEqual(['conflict_2', 'conflict_3']);
});

it('waits for a pause of who is typing', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const field = document.body.appendChild(document.createElement('textarea'));
  const type = () => field.dispatchEvent(new KeyboardEvent('keydown', { key: 'a', bubbles: true }));
  type();
  // Not awaited, since it can only finish once the fake clock moves.
  void askAboutConflict(conflict(4, 'a'));
  await vi.advanceTimersByTimeAsync(1500);
  type();
  await vi.advanceTimersByTimeAsync(1500);
  // Keys came at 0 and 1500 ms. At 3000 ms only 1500 have passed since the last one, at 3600 ms it
  // is 2100, and that is enough.
  expect(asked()).toEqual([]);
  await vi.advanceTimersByTimeAsync(600);
  expect(asked()).toEqual(['conflict_4']);
});
