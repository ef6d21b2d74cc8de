/*
 * Puts a chosen toBlob on a real canvas element, so that a picture, a null and a throw can each be
 * forced without drawing.
 */
import { expect, it } from 'vitest';
import { canvasToPngBlob } from './canvasToPngBlob';

function canvasThat(toBlob: HTMLCanvasElement['toBlob']): HTMLCanvasElement {
  return Object.assign(document.createElement('canvas'), { toBlob });
}

it('gives the picture, or one error whatever went wrong', async () => {
  const picture = new Blob(['x'], { type: 'image/png' });
  expect(await canvasToPngBlob(canvasThat((give) => give(picture)))).toBe(picture);

  await expect(canvasToPngBlob(canvasThat((give) => give(null)))).rejects.toThrow('图片转换失败');
  // Throws before the callback is ever called, so the promise can settle only through the catch.
  const tainted = canvasThat(() => {
    throw new Error('SecurityError');
  });
  await expect(canvasToPngBlob(tainted)).rejects.toThrow('图片转换失败');
});
