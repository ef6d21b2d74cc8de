import { createLineElement, createRectangleElement, type LineOptions } from '../elements/builders';
import { CANVAS_DESIGN_TOKENS } from '../elements/designTokens';
import type { LinearElement, Offset, Point, ShapeElement } from '../elements/types';
import type { Props } from '../tree/Props';
import type { Frame } from '../tree/types';

const MAX_RADIUS = 64;

export function cornerRadius(props: Props, fallback: number): number {
  return Math.min(props.amount('radius') ?? fallback, MAX_RADIUS);
}

/** A filled rectangle without a stroke. */
export function drawPlate(frame: Frame, bg: string, radius: number): ShapeElement {
  return createRectangleElement({ ...frame, bg, stroke: 'transparent', strokeWidth: 0, radius });
}

/** The box of a card and its like: a hairline in the node's `stroke`, else in the border colour. */
export function drawPanel(frame: Frame, props: Props, bg: string, radius: number): ShapeElement {
  const stroke = props.text('stroke') || CANVAS_DESIGN_TOKENS.border;
  return createRectangleElement({ ...frame, bg, stroke, radius: cornerRadius(props, radius) });
}

/** One straight stretch. */
export function drawRule(
  { x, y }: Point,
  to: Offset,
  style: Pick<LineOptions, 'stroke' | 'strokeWidth' | 'dashed'>,
): LinearElement {
  return createLineElement({ x, y, points: [[0, 0], to], ...style });
}

export function squareAround(x: number, y: number, side: number): Frame {
  return { x: x - side / 2, y: y - side / 2, width: side, height: side };
}

/** The frame with a margin at its left and right. */
export function inset(frame: Frame, margin: number): Frame {
  return { ...frame, x: frame.x + margin, width: frame.width - 2 * margin };
}

/** A width that the parent's offer can only reduce. */
export function atMost(width: number, offered: number | null): number {
  return Math.min(width, offered ?? width);
}
