import type { Bounds } from '../../../../common/types/system/window';
import type { Display } from '../../types';
import { isCovered } from '../areas';

/** Where the whole window is in view, as near as can be. Nothing when it is. */
export function backIntoView(
  window: Bounds,
  displays: readonly Display[],
  nearest: Display,
): Bounds | undefined {
  const areas = displays.map(({ workArea }) => workArea);
  if (isCovered(window, areas)) return undefined;
  const { x, y, width, height } = nearest.workArea;
  const size = { width: Math.min(window.width, width), height: Math.min(window.height, height) };
  return {
    x: Math.max(x, Math.min(window.x, x + width - size.width)),
    y: Math.max(y, Math.min(window.y, y + height - size.height)),
    ...size,
  };
}
