import type { Bounds, Point } from '../../../../../common/types/system/window';

/** Where a window lies: in the system's pixels, and in the units of the browser. */
export interface WindowPlace {
  readonly area: Bounds;
  readonly bounds: Bounds;
}

/**
 * Each display has a scale of its own, and only the browser knows how it puts them side by side. The window nearest to
 * the pixel tells.
 */
export function toPoint(pixel: Point, places: readonly WindowPlace[]): Point | undefined {
  const [nearest] = [...places].sort((one, other) => distance(pixel, one.area) - distance(pixel, other.area));
  if (!nearest) return undefined;
  const { area, bounds } = nearest;
  return {
    x: Math.floor(bounds.x + ((pixel.x - area.x) * bounds.width) / area.width),
    y: Math.floor(bounds.y + ((pixel.y - area.y) * bounds.height) / area.height),
  };
}

function distance({ x, y }: Point, area: Bounds): number {
  const beyond = (value: number, start: number, length: number) =>
    Math.max(start - value, 0, value - start - length + 1);
  return Math.hypot(beyond(x, area.x, area.width), beyond(y, area.y, area.height));
}
