import type { Bounds } from '../../../common/types/system/window';
import type { Display } from '../types';

export function sharedArea(one: Bounds, other: Bounds): number {
  const width = Math.min(one.x + one.width, other.x + other.width) - Math.max(one.x, other.x);
  const height = Math.min(one.y + one.height, other.y + other.height) - Math.max(one.y, other.y);
  return Math.max(0, width) * Math.max(0, height);
}

/** How much of a window can be seen, beside panels. */
export function areaInView(window: Bounds, displays: readonly Display[]): number {
  return coveredArea(
    window,
    displays.map(({ workArea }) => workArea),
  );
}

/** Whether the others, side by side, leave nothing of it open. */
export function isCovered(area: Bounds, others: readonly Bounds[]): boolean {
  return coveredArea(area, others) >= area.width * area.height;
}

function coveredArea(area: Bounds, others: readonly Bounds[]): number {
  return others.reduce((sum, other) => sum + sharedArea(area, other), 0);
}
