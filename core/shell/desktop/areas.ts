import type { Bounds } from '../../../common/types/system/window';

export function sharedArea(one: Bounds, other: Bounds): number {
  const width = Math.min(one.x + one.width, other.x + other.width) - Math.max(one.x, other.x);
  const height = Math.min(one.y + one.height, other.y + other.height) - Math.max(one.y, other.y);
  return Math.max(0, width) * Math.max(0, height);
}

/** Whether the others, side by side, leave nothing of it open. */
export function isCovered(area: Bounds, others: readonly Bounds[]): boolean {
  const covered = others.reduce((sum, other) => sum + sharedArea(area, other), 0);
  return covered >= area.width * area.height;
}
