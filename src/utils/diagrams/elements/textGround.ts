import type { WhiteboardElement } from '../../../../common/types/notes/whiteboard';
import type { Point, Size } from './types';

const SHAPE_TYPES: ReadonlySet<string> = new Set(['rectangle', 'ellipse', 'diamond']);

/** Whether a text that lies on it has to be readable against its fill. */
export function isFilledShape({ type, backgroundColor }: WhiteboardElement): boolean {
  return SHAPE_TYPES.has(type) && !!backgroundColor && backgroundColor !== 'transparent';
}

/** The edges count. */
export function holdsMiddleOf({ x, y, width, height }: Point & Size, text: Point & Size): boolean {
  const middleX = text.x + text.width / 2;
  const middleY = text.y + text.height / 2;
  return middleX >= x && middleX <= x + width && middleY >= y && middleY <= y + height;
}
