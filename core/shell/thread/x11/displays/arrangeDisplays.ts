import type { Area } from 'x11';
import type { Display } from '../../../types/windows';
import type { Scale } from './Scale';

export interface Monitor {
  readonly name: string;
  readonly area: Area;
  readonly isPrimary: boolean;
}

/** The primary display first. X knows one work area for all displays together; each gets its part of it. */
export function arrangeDisplays(
  monitors: readonly Monitor[],
  workArea: Area | undefined,
  scale: Scale,
): readonly Display[] {
  // Displays that mirror each other are one place for windows.
  const places = monitors.filter(
    ({ area }, index) => index === monitors.findIndex((monitor) => isSame(monitor.area, area)),
  );
  return places
    .toSorted((one, other) => Number(other.isPrimary) - Number(one.isPrimary))
    .map(({ name, area }) => ({
      id: name,
      bounds: scale.toBounds(area),
      workArea: scale.toBounds((workArea && overlap(area, workArea)) ?? area),
      scaleFactor: scale.factor,
    }));
}

function isSame(one: Area, other: Area): boolean {
  return one.x === other.x && one.y === other.y && one.width === other.width && one.height === other.height;
}

function overlap(one: Area, other: Area): Area | undefined {
  const x = Math.max(one.x, other.x);
  const y = Math.max(one.y, other.y);
  const width = Math.min(one.x + one.width, other.x + other.width) - x;
  const height = Math.min(one.y + one.height, other.y + other.height) - y;
  return width > 0 && height > 0 ? { x, y, width, height } : undefined;
}
