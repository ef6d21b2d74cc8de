import { clamp } from '../../utils/clamp';
import type { Point, Size } from '../../utils/diagrams/elements/types';

type Box = Point & Size;

const GAP = 16;
/** Of the view. */
const MOST = { width: 0.8, height: 0.5, heightOfSeveral: 0.8 };

/**
 * Where pictures go that come together: around a place or below it, and small enough to be seen whole, but none larger than it
 * is. Each has its place whatever the size of the others.
 */
export function layOutPictures(
  sizes: readonly Size[],
  place: Point,
  view: Box,
  isBelow = false,
): readonly Box[] {
  const columns = Math.ceil(Math.sqrt(sizes.length));
  const rows = Math.ceil(sizes.length / columns);
  const cell = {
    width: (view.width * MOST.width) / columns,
    height: (view.height * (rows > 1 ? MOST.heightOfSeveral : MOST.height)) / rows,
  };
  // Who drops one picture has chosen its place. Several would easily reach out of the view.
  const keepInView = (middle: number, start: number, room: number, length: number) =>
    sizes.length === 1 ? middle : clamp(middle, start + length / 2, start + room - length / 2);
  const middle = {
    x: keepInView(place.x, view.x, view.width, cell.width * columns),
    y: isBelow
      ? place.y + GAP + (cell.height * rows) / 2
      : keepInView(place.y, view.y, view.height, cell.height * rows),
  };

  return sizes.map(({ width, height }, index) => {
    const scale = Math.min(1, (cell.width - GAP) / width, (cell.height - GAP) / height);
    const column = (index % columns) - (columns - 1) / 2;
    const row = Math.floor(index / columns) - (rows - 1) / 2;
    return {
      x: middle.x + column * cell.width - (width * scale) / 2,
      y: middle.y + row * cell.height - (isBelow ? cell.height : height * scale) / 2,
      width: width * scale,
      height: height * scale,
    };
  });
}
