import path from 'node:path';
import type { Bounds, Point, Size } from '../../../common/types/system/window';

/** A window that opens where something was dropped is held by the middle of its title bar. */
const GRIP_Y = 20;

/** A window that is larger than the area becomes smaller: its buttons would lie outside. */
export function placeNear(point: Point, size: Size, area: Bounds): Bounds {
  const width = Math.min(size.width, area.width);
  const height = Math.min(size.height, area.height);
  return {
    x: clamp(Math.round(point.x - width / 2), area.x, area.x + area.width - width),
    y: clamp(Math.round(point.y - GRIP_Y), area.y, area.y + area.height - height),
    width,
    height,
  };
}

export function clamp(value: number, lowest: number, highest: number): number {
  return Math.max(lowest, Math.min(value, highest));
}

const CASCADE_STEP = 28;
const CASCADE_LENGTH = 8;

/** Beside the window in front, each further file a little lower. */
export function placeInCascade(front: Point, openWindows: number): Point {
  const offset = (openWindows % CASCADE_LENGTH) * CASCADE_STEP;
  return { x: front.x + 48 + offset, y: front.y + 36 + offset };
}

export function externalFileSize(filePath: string): Size {
  const isWhiteboard = path.extname(filePath).toLowerCase() === '.excalidraw';
  return { width: isWhiteboard ? 1120 : 880, height: 760 };
}
