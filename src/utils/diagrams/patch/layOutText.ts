import { elementBounds, finiteOrZero } from '../../../../common/elementBounds';
import type { WhiteboardElement } from '../../../../common/types/notes/whiteboard';
import { holdsMiddleOf } from '../elements/textGround';
import { wrapAndMeasure } from '../layout/texts';
import { asText, Props } from '../tree/Props';
import { type Changes, isShapeType, type ReadonlyScene } from './sceneElements';

const CONTAINER_MARGIN = 4;
const SIDE_MARGIN = 12;

/** The fields of a text after changes to its words, its size or its width. The scene is the one before them. */
export function layOutText(original: WhiteboardElement, changes: Changes, scene: ReadonlyScene): Changes {
  const changed: Changes = { ...original, ...changes };
  const originalText = asText(changes.text ?? original.originalText ?? original.text);
  const fontSize = finiteOrZero(changed.fontSize) || 16;
  const container = findContainer(original, scene);
  const keepsWidth = 'width' in changes || asText(original.text).includes('\n');
  const room = keepsWidth
    ? new Props(changed).number('width')
    : container && measureRoom(original, container);
  const { text, width, height } = wrapAndMeasure(originalText, fontSize, room);

  if (container && container.id === original.containerId) {
    const box = elementBounds(container);
    if (finiteOrZero(changed.y) + height > box.y + box.height - CONTAINER_MARGIN) {
      throw new Error('修改后的文字超出原容器，请缩短文字或先扩大容器');
    }
  }
  const isPlaced = 'x' in changes || 'width' in changes;
  const x = finiteOrZero(original.x) + (finiteOrZero(original.width) - width) * shareBefore(original);
  return { originalText, text, width, height, ...(!isPlaced && { x }) };
}

/** The shape that a text belongs to, or the topmost one beneath it: the texts of a card name no container. */
function findContainer(text: WhiteboardElement, scene: ReadonlyScene): WhiteboardElement | undefined {
  const named = scene.get(text.containerId);
  // The label of an arrow lies on it, not in it: a level arrow has no height at all.
  if (named) return named.type === 'arrow' ? undefined : named;
  const elements = [...scene.values()];
  const box = elementBounds(text);
  return elements
    .slice(0, elements.indexOf(text))
    .findLast((shape) => isShapeType(shape.type) && holdsMiddleOf(elementBounds(shape), box));
}

/** How wide a text can grow from where it is aligned. It is never narrower than it was. */
function measureRoom(text: WhiteboardElement, container: WhiteboardElement): number {
  const inner = elementBounds(text);
  const outer = elementBounds(container);
  const before = inner.x - outer.x - SIDE_MARGIN;
  const after = outer.x + outer.width - inner.x - inner.width - SIDE_MARGIN;
  const growth = { 0: after, 0.5: 2 * Math.min(before, after), 1: before }[shareBefore(text)];
  return inner.width + Math.max(0, growth);
}

/** The share of its growth that a text takes on its left. */
function shareBefore({ textAlign }: WhiteboardElement): 0 | 0.5 | 1 {
  if (textAlign === 'center') return 0.5;
  return textAlign === 'right' ? 1 : 0;
}
