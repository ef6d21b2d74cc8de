import { isRecord } from './isRecord';
import { writtenText } from './writtenText';

/** What is written on a whiteboard: its texts and the names of its frames. */
export function shapeTexts(elements: readonly unknown[]): string {
  const shapes = elements.filter(isRecord).filter(({ isDeleted }) => !isDeleted);
  return shapes.map((shape) => writtenText(shape) || shape.name).join('\n');
}
