/*
 * Plays a second window over a BroadcastChannel and checks which of its requests is answered.
 */
import { expect, it, onTestFinished } from 'vitest';
import { addStep, beginSteps } from './textHistories';

it('tells a window of the steps that lead to its text, not to the one before the words of others', async () => {
  for (const noteId of [1, 2]) {
    beginSteps(noteId, 'a');
    addStep(noteId, 'ab');
  }
  const other = new BroadcastChannel('zezar:text-histories');
  onTestFinished(() => other.close());
  const told: number[] = [];
  other.onmessage = ({ data }) => told.push(data.noteId);
  // Asked before note 2, so an answer for note 1 would already stand ahead of the 2.
  other.postMessage({ noteId: 1, text: 'ab\nremote' });
  other.postMessage({ noteId: 2, text: 'ab' });
  await expect.poll(() => told).toEqual([2]);
});
