/*
 * Draws a connector's label as a plate with text on top, at the place that placeEdgeLabel finds
 * beside the given obstacles. The size is estimated from the letters alone, so edgeLabelSize can
 * tell the room a label needs before there is a route.
 */
import { createRectangleElement, createTextElement } from '../elements/builders';
import { CANVAS_DESIGN_TOKENS } from '../elements/designTokens';
import type { ShapeElement, Size, TextElement } from '../elements/types';
import { largest, sum } from '../lists';
import { LINE_HEIGHT } from '../text/measureText';
import type { Box, Route } from './boxes';
import { placeEdgeLabel } from './placeEdgeLabel';

const FONT_SIZE = 12;
const NARROW_EM = 0.58;

/** The label of a connector, on a plate that hides the line behind it. */
export function drawEdgeLabel(
  text: string,
  route: Route,
  obstacles: readonly Box[],
): [ShapeElement, TextElement] {
  const { labelBg, textSecondary } = CANVAS_DESIGN_TOKENS;
  const metrics = estimateSize(text);
  const plate = edgeLabelSize(text);
  const { x, y } = placeEdgeLabel(route, plate, obstacles);
  return [
    createRectangleElement({ x, y, ...plate, bg: labelBg, stroke: 'transparent', strokeWidth: 0, radius: 6 }),
    createTextElement({ x: x + 4, y: y + 2, text, metrics, fontSize: FONT_SIZE, color: textSecondary }),
  ];
}

/** With its plate. */
export function edgeLabelSize(text: string): Size {
  const { width, height } = estimateSize(text);
  // The text stands 4 px in and 2 px down from the corner of the plate, so these margins have to
  // stay twice as large to keep it centred.
  return { width: width + 8, height: height + 4 };
}

function estimateSize(text: string): Size {
  // Letters beyond code 255 count as a full em, others as 0.58: "agree" takes 5 * 12 * 0.58 =
  // 34.8, so 35 + 6 = 41 px. The widest line sets the width.
  const widths = text
    .split('\n')
    .map((line) => sum([...line].map((letter) => FONT_SIZE * (letter.charCodeAt(0) > 255 ? 1 : NARROW_EM))));
  return {
    width: Math.ceil(largest(widths)) + 6,
    height: Math.ceil(widths.length * FONT_SIZE * LINE_HEIGHT) + 4,
  };
}
