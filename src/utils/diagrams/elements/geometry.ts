import { elementBounds } from '../../../../common/elementBounds';
import type { WhiteboardElement } from '../../../../common/types/notes/whiteboard';
import type { ContentOffset, Offset, Point, Size } from './types';

/** Where content begins on an empty whiteboard. */
export const START_OFFSET: ContentOffset = { offsetX: 100, offsetY: 100 };

const GEOMETRY_FIELDS = ['x', 'y', 'width', 'height'] as const;

/** The elements that can be seen. */
export function liveElements<Element extends WhiteboardElement>(
  elements: readonly (Element | null | undefined)[] | null | undefined,
): Element[] {
  return (elements ?? []).filter((element): element is Element => !!element && !element.isDeleted);
}

export function pointsExtent(points: readonly Offset[]): Size {
  const spread = (values: readonly number[]) =>
    values.length === 0 ? 0 : Math.max(...values) - Math.min(...values);
  return { width: spread(points.map(([x]) => x)), height: spread(points.map(([, y]) => y)) };
}

/** Copies without negative sizes. Throws for a position or a size that is no finite number. */
export function validateElementGeometry<Element extends Point & Size & { readonly id: string }>(
  elements: readonly Element[],
): Element[] {
  return elements.map((element) => {
    const invalid = GEOMETRY_FIELDS.find((field) => !Number.isFinite(element[field]));
    if (invalid) throw new Error(`画布元素 ${element.id} 的 ${invalid} 无效`);
    return { ...element, width: Math.max(0, element.width), height: Math.max(0, element.height) };
  });
}

/** Where added content begins: to the right of everything that is there, and as high unless `y` says otherwise. */
export function appendOffset(elements: readonly WhiteboardElement[], gap = 150, y?: number): ContentOffset {
  if (elements.length === 0) return START_OFFSET;
  const boxes = elements.map(elementBounds);
  const right = boxes.reduce((most, { x, width }) => Math.max(most, x + width), -Infinity);
  const top = boxes.reduce((least, box) => Math.min(least, box.y), Infinity);
  return { offsetX: right + gap, offsetY: y ?? top };
}
