import type { Size } from '../../../../common/types/system/window';
import type { PixelPicture } from '../../thread/protocol';

/** A row or column of the old picture, and how much of a new one it makes up. */
interface Part {
  readonly index: number;
  readonly share: number;
}

/** Each new pixel is the average of the area that it covers, so thin lines of a large logo stay in a small icon. */
export function scalePixels(picture: PixelPicture, size: Size): PixelPicture {
  const { width, height } = size;
  const { pixels: source } = picture;
  const pixels = new Uint8ClampedArray(width * height * 4);
  const columns = divide(picture.width, width);

  let target = 0;
  for (const rows of divide(picture.height, height)) {
    for (const parts of columns) {
      // Colours count by their alpha: whatever stands in transparent pixels must not shine through at the edges.
      let [red, green, blue, alpha] = [0, 0, 0, 0];
      for (const row of rows) {
        for (const column of parts) {
          const place = (row.index * picture.width + column.index) * 4;
          const weight = row.share * column.share * (source[place + 3] ?? 0);
          red += weight * (source[place] ?? 0);
          green += weight * (source[place + 1] ?? 0);
          blue += weight * (source[place + 2] ?? 0);
          alpha += weight;
        }
      }
      if (alpha > 0) pixels.set([red / alpha, green / alpha, blue / alpha, alpha], target);
      target += 4;
    }
  }
  return { width, height, pixels: new Uint8Array(pixels.buffer) };
}

/** Divides `length` old pixels among `count` new ones. */
function divide(length: number, count: number): readonly (readonly Part[])[] {
  const step = length / count;
  return Array.from({ length: count }, (_, position) => {
    const start = position * step;
    const end = Math.min(start + step, length);
    const parts: Part[] = [];
    for (let index = Math.floor(start); index < end; index++) {
      const overlap = Math.min(index + 1, end) - Math.max(index, start);
      parts.push({ index, share: overlap / step });
    }
    return parts;
  });
}
