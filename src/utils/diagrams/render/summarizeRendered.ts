/*
 * Boils a drawing down to a count, an overall size and a tally by type. Whatever liveElements
 * leaves is boxed, and the edges of the boxes go to spread, which gives one length per axis.
 */
import { elementBounds } from '../../../../common/elementBounds';
import type { WhiteboardElement } from '../../../../common/types/notes/whiteboard';
import { liveElements } from '../elements/geometry';
import { largest, smallest } from '../lists';

/** A drawing in numbers, for the assistant. An empty one has only the count. */
export interface CanvasSummary {
  readonly elements: number;
  readonly width?: number;
  readonly height?: number;
  /** How many elements there are of each type. */
  readonly types?: Readonly<Record<string, number>>;
}

export function summarizeRendered(elements?: readonly WhiteboardElement[] | null): CanvasSummary {
  const live = liveElements(elements);
  if (live.length === 0) return { elements: 0 };

  const types = new Map<string, number>();
  for (const { type } of live) types.set(type, (types.get(type) ?? 0) + 1);
  const boxes = live.map(elementBounds);
  return {
    elements: live.length,
    width: spread(boxes.flatMap(({ x, width }) => [x, x + width])),
    height: spread(boxes.flatMap(({ y, height }) => [y, y + height])),
    types: Object.fromEntries(types),
  };
}

function spread(edges: readonly number[]): number {
  // The farthest edge minus the nearest: boxes from 10 to 110 and from 50 to 250 give 240, gaps
  // between boxes included.
  return Math.round(largest(edges, -Infinity) - smallest(edges));
}
