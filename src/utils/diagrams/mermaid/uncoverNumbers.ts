import type { ExcalidrawElement } from '@excalidraw/excalidraw/element/types';
import { boxOf, boxOverlap } from '../connectors/boxes';

/**
 * The renderer writes the numbers at the ends of a relation smaller than the component does. Beside a short one they would lie
 * over the label in its middle, so they step towards their ends.
 */
export function uncoverNumbers(elements: readonly ExcalidrawElement[]): readonly ExcalidrawElement[] {
  const arrows = new Set(elements.filter(({ type }) => type === 'arrow').map(({ id }) => id));
  const labels = elements.flatMap((element) =>
    element.type === 'text' && arrows.has(element.containerId ?? '') ? [boxOf(element)] : [],
  );
  return elements.map((element) => {
    if (element.type !== 'text' || element.containerId) return element;
    const covered = labels.find((label) => {
      const { x, y } = boxOverlap(label, boxOf(element));
      return x > 0 && y > 0;
    });
    if (!covered) return element;
    const isAbove = element.y + element.height / 2 < covered.y + covered.h / 2;
    return { ...element, y: isAbove ? covered.y - element.height : covered.y + covered.h };
  });
}
