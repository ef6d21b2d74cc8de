import type { Point } from '../../../common/types/system/window';

/** What a title bar and borders take of the window, where the page doesn't fill it. */
export function frameHeight(): number {
  const hasFrame = document.documentElement.dataset.frame === 'system';
  return hasFrame ? Math.max(0, outerHeight - innerHeight) : 0;
}

/** From a place in the window to one in the page. Above the page it is negative. */
export function toPagePoint({ x, y }: Point): Point {
  const border = frameHeight() && Math.max(0, outerWidth - innerWidth) / 2;
  return { x: x - border, y: y - (frameHeight() - border) };
}
