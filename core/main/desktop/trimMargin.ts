import type { Picture } from '../../shell';

/** Less than this is as good as transparent. */
const FAINT = 16;

/** Cuts off the transparent margin of a picture, but for a little air. An empty one stays whole. */
export function trimMargin(picture: Picture): Picture {
  const { width, height } = picture.getSize();
  const pixels = picture.toBitmap();
  if (pixels.length < width * height * 4) return picture;

  let [left, top, right, bottom] = [width, height, -1, -1];
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      if ((pixels[(y * width + x) * 4 + 3] ?? 0) <= FAINT) continue;
      left = Math.min(left, x);
      right = Math.max(right, x);
      top = Math.min(top, y);
      bottom = Math.max(bottom, y);
    }
  }
  if (right < 0) return picture;

  const air = Math.max(1, Math.round(Math.min(width, height) * 0.01));
  const x = Math.max(0, left - air);
  const y = Math.max(0, top - air);
  return picture.crop({
    x,
    y,
    width: Math.min(width - 1, right + air) - x + 1,
    height: Math.min(height - 1, bottom + air) - y + 1,
  });
}
