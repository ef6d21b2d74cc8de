import path from 'node:path';
import type { Bounds, Point, Size } from '../../../common/types/system/window';

/** A window that opens where something was dropped is held by the middle of its title bar. */
const GRIP_Y = 20;

export function placeNear(point: Point, size: Size, workArea: Bounds): Point {
  return clampInto(
    workArea,
    { x: Math.round(point.x - size.width / 2), y: Math.round(point.y - GRIP_Y) },
    size,
  );
}

/** A window larger than the area keeps its top left corner inside. */
function clampInto(area: Bounds, { x, y }: Point, { width, height }: Size): Point {
  return {
    x: clamp(x, area.x, area.x + area.width - width),
    y: clamp(y, area.y, area.y + area.height - height),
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
