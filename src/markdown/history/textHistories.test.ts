import { expect, it, onTestFinished } from 'vitest';
import { addText, beginHistory } from './TextHistory';
import { beginSteps, goStep } from './textHistories';

it('takes over the steps of another window only as long as they have led to the present text', async () => {
  const window = new BroadcastChannel('zezar:text-histories');
  onTestFinished(() => window.close());
  window.onmessage = ({ data: { noteId, history } }) => {
    if (history) return;
    window.postMessage({ noteId, history: addText(beginHistory('a'), 'ab', 1000), isAnswer: true });
  };
  beginSteps(1, 'ab\nremote');
  beginSteps(2, 'ab');
  await expect.poll(() => goStep(2, 'undo')).toBe('a');
  expect(goStep(1, 'undo')).toBeUndefined();
});
