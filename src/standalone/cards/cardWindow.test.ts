import { expect, it, vi } from 'vitest';
import { MouseCapture } from './MouseCapture';
import { wantedHeight } from './useAutoFitHeight';
import { WindowDrag } from './WindowDrag';

it('asks for the mouse once over a control, and keeps it while a button is held', () => {
  const sent: boolean[] = [];
  const capture = new MouseCapture((wish) => sent.push(wish));
  capture.leave();
  capture.overFrame(() => capture.frameAnswered(false));
  capture.overFrame(() => capture.frameAnswered(true));
  capture.overPage(true);
  capture.press();
  capture.overPage(false);
  capture.frameAnswered(false);
  expect(sent).toEqual([true]);
  capture.release();
  capture.overPage(false);
  expect(sent).toEqual([true, false]);
});

it('drags a window to the latest place only, also after a failure', async () => {
  const move = vi.fn().mockRejectedValueOnce(new Error('busy')).mockResolvedValue(true);
  const drag = new WindowDrag({ pointer: { x: 10, y: 10 }, window: { x: 100, y: 200 } }, move);
  for (const x of [11, 12, 13.4]) drag.follow({ x, y: 10 });
  await expect.poll(() => move.mock.calls.map(([x]) => x)).toEqual([101, 103]);
});

it.each([
  [150, 175],
  [10, 72],
  [2000, 900],
])('gives a content of %d px a window of %d', (content, height) => {
  expect(wantedHeight(content, 26, 0.9)).toBe(height);
});
