import type { ExcalidrawElement } from '@excalidraw/excalidraw/element/types';
import { measureText } from '../text/measureText';
import { wrapTextToWidth } from '../text/wrapText';

/** At which the renderer breaks the words of a node. */
const LABEL_WIDTH = 200;

/**
 * The renderer makes a diamond or a circle just large enough for its words. The component would put them into the middle of it:
 * "Decision" would be broken in two, and the shape grow over the arrows around it.
 */
export function fillShapes(elements: readonly ExcalidrawElement[]): readonly ExcalidrawElement[] {
  const isPointedOrRound = ({ type }: ExcalidrawElement) => type === 'diamond' || type === 'ellipse';
  const shapes = new Map(elements.filter(isPointedOrRound).map((shape) => [shape.id, shape]));
  return elements.map((element) => {
    if (isPointedOrRound(element)) return { ...element, height: element.width };
    const shape = element.type === 'text' && shapes.get(element.containerId ?? '');
    if (!shape) return element;
    const text = wrapTextToWidth(element.originalText, LABEL_WIDTH, element.fontSize);
    const { width, lines } = measureText(text, element.fontSize);
    const height = lines * element.fontSize * element.lineHeight;
    const x = shape.x + (shape.width - width) / 2;
    const y = shape.y + (shape.width - height) / 2;
    return { ...element, text, x, y, width, height };
  });
}
