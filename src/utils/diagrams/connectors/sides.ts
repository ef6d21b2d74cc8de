import type { Point } from '../elements/types';
import type { Box } from './boxes';

export type Side = 'left' | 'right' | 'top' | 'bottom';

/** How far a port stays from the corners. */
const CORNER_MARGIN = 12;

/** The sides at which two boxes face each other. */
export function chooseConnectorSides(from: Box, to: Box): readonly [from: Side, to: Side] {
  const dx = to.x + to.w / 2 - (from.x + from.w / 2);
  const dy = to.y + to.h / 2 - (from.y + from.h / 2);
  if (Math.abs(dx) >= Math.abs(dy)) return dx >= 0 ? ['right', 'left'] : ['left', 'right'];
  return dy >= 0 ? ['bottom', 'top'] : ['top', 'bottom'];
}

export function isUpright(side: Side): boolean {
  return side === 'left' || side === 'right';
}

/** The point of a side that lies the offset away from its middle. */
export function connectorAnchor({ x, y, w, h }: Box, side: Side, offset: number): Point {
  if (isUpright(side)) return { x: side === 'left' ? x : x + w, y: y + alongSide(h, offset) };
  return { x: x + alongSide(w, offset), y: side === 'top' ? y : y + h };
}

function alongSide(length: number, offset: number): number {
  if (offset === 0) return length / 2;
  return Math.max(CORNER_MARGIN, Math.min(length - CORNER_MARGIN, length / 2 + offset));
}
