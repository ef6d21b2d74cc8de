/*
 * Checks the parts of a card window that work without React: who gets the mouse, how a drag
 * catches up, how high the window becomes and where the page lies within a frame.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { MouseCapture } from './MouseCapture';
import { frameHeight, toPagePoint } from './systemFrame';
import { wantedHeight } from './useAutoFitHeight';
import { WindowDrag } from './WindowDrag';

afterEach(() => vi.unstubAllGlobals());

it('asks for the mouse once over a control, and keeps it while a button is held', () => {
  const sent: boolean[] = [];
  const capture = new MouseCapture((wish) => sent.push(wish));
  // Sets the last sent wish to false. Otherwise the first answer of false would count as a change
  // and be sent.
  capture.leave();
  capture.overFrame(() => capture.frameAnswered(false));
  capture.overFrame(() => capture.frameAnswered(true));
  capture.overPage(true);
  capture.press();
  // Ignored while held, whereas the frame's answer below is stored but not sent.
  capture.overPage(false);
  capture.frameAnswered(false);
  expect(sent).toEqual([true]);
  // Sends nothing, since the control noted before the press still counts. The next
  // `overPage(false)` gives the mouse up.
  capture.release();
  capture.overPage(false);
  expect(sent).toEqual([true, false]);
});

it('drags a window to the latest place only, also after a failure', async () => {
  const move = vi.fn().mockRejectedValueOnce(new Error('busy')).mockResolvedValue(true);
  const drag = new WindowDrag({ pointer: { x: 10, y: 10 }, window: { x: 100, y: 200 } }, move);
  // 11 goes out at once as 101. 12 waits and is replaced by 13.4, which gives 103.4, rounded to
  // 103.
  for (const x of [11, 12, 13.4]) drag.follow({ x, y: 10 });
  await expect.poll(() => move.mock.calls.map(([x]) => x)).toEqual([101, 103]);
});

// At a scale of 0.9 the strip takes 23.4, so 150 gives 174.4, rounded up to 175. The lower limit
// is 80 * 0.9 = 72, the upper one 900.
it.each([
  [150, 175],
  [10, 72],
  [2000, 900],
])('gives a content of %d px a window of %d', (content, height) => {
  expect(wantedHeight(content, 26, 0.9)).toBe(height);
});

// The frame takes 259 - 220 = 39 in height and (296 - 280) / 2 = 8 at each side. So x is 10 - 8 =
// 2, and y is 12 - (39 - 8) = -19, above the page.
it.each([
  [undefined, 0, { x: 10, y: 12 }],
  ['system', 39, { x: 2, y: -19 }],
])('knows the page within a frame of %s', (frame, height, place) => {
  vi.stubGlobal('document', { documentElement: { dataset: { frame } } });
  const sizes = { outerWidth: 296, innerWidth: 280, outerHeight: 259, innerHeight: 220 };
  for (const [name, size] of Object.entries(sizes)) vi.stubGlobal(name, size);
  expect([frameHeight(), toPagePoint({ x: 10, y: 12 })]).toEqual([height, place]);
});
