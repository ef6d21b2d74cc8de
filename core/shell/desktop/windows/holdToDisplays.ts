import type { Bounds } from '../../../../common/types/system/window';
import type { SizeLimits } from '../../thread/protocol';
import type { Display } from '../../types';

/** Where no display is known. */
const LARGEST_DESKTOP: Bounds = { x: 0, y: 0, width: 8192, height: 8192 };

/**
 * A window is no larger than all displays together, and no further from them than it takes to be out of sight: a page
 * hangs over a size that it cannot paint. What is no number is left out.
 */
export function holdToDisplays(wish: Partial<Bounds>, displays: readonly Display[]): Partial<Bounds> {
  const { x, y, width, height } = displays.length > 0 ? spanOf(displays) : LARGEST_DESKTOP;
  const hold = (name: keyof Bounds, least: number, most: number) => {
    const value = wish[name];
    if (typeof value !== 'number' || Number.isNaN(value)) return {};
    return { [name]: Math.min(Math.max(value, least), most) };
  };
  return {
    ...hold('x', x - width, x + width),
    ...hold('y', y - height, y + height),
    ...hold('width', 1, width),
    ...hold('height', 1, height),
  };
}

/** For a window that the system places: it leaves the size as it is, also where panels take some of the display. */
export function fitPrimary(wish: Partial<Bounds>, displays: readonly Display[]): Partial<Bounds> {
  const primary = displays.slice(0, 1);
  return holdToDisplays(
    wish,
    primary.map((display) => ({ ...display, bounds: display.workArea })),
  );
}

const EDGE = 24;

/**
 * Some window managers take a window without a frame that covers a display for full screen, and lay it over those that
 * stay on top.
 */
export function leaveEdge(window: Bounds, displays: readonly Display[]): Bounds {
  const isCovering = displays.some(
    ({ bounds }) => bounds.width === window.width && bounds.height === window.height,
  );
  if (!isCovering) return window;
  const { x, y, width, height } = window;
  return { x: x + EDGE, y: y + EDGE, width: width - 2 * EDGE, height: height - 2 * EDGE };
}

/** On a small or much enlarged display, a least size would push a part of the window out of view for good. */
export function holdLimits(limits: SizeLimits, displays: readonly Display[]): SizeLimits {
  const hold = (least: number | undefined, side: 'width' | 'height') =>
    least && Math.min(least, ...displays.map(({ workArea }) => workArea[side]));
  return {
    ...limits,
    minWidth: hold(limits.minWidth, 'width'),
    minHeight: hold(limits.minHeight, 'height'),
  };
}

function spanOf(displays: readonly Display[]): Bounds {
  const areas = displays.map(({ bounds }) => bounds);
  const x = Math.min(...areas.map((area) => area.x));
  const y = Math.min(...areas.map((area) => area.y));
  const right = Math.max(...areas.map((area) => area.x + area.width));
  const bottom = Math.max(...areas.map((area) => area.y + area.height));
  return { x, y, width: right - x, height: bottom - y };
}
