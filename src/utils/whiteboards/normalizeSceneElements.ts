import { elementBounds } from '../../../common/elementBounds';
import type { WhiteboardElement, WhiteboardStyle } from '../../../common/types/notes/whiteboard';
import { normalizeColor, normalizeColorOrGradient, readableTextColor } from '../diagrams/elements/colors';
import { holdsMiddleOf, isFilledShape } from '../diagrams/elements/textGround';

/** How what is drawn next looks. */
export function styleValues(style: WhiteboardStyle) {
  const isSketchy = style === 'sketchy';
  return {
    currentItemFontFamily: isSketchy ? 1 : 2,
    currentItemRoughness: isSketchy ? 1 : 0,
    currentItemStrokeStyle: 'solid',
  } as const;
}

/** For what the program puts on a board by itself: copies in the user's style. What users have drawn stays as they drew it. */
export function normalizeSceneElements(
  elements: readonly WhiteboardElement[],
  style: WhiteboardStyle,
): readonly WhiteboardElement[] {
  const plain = withPlainColors(elements);
  return style === 'neat' ? plain.map((element) => ({ ...element, ...neatFields(element) })) : plain;
}

/** The drawing component knows no gradients. No version rises, so this alone is not saved. */
export function withPlainColors(elements: readonly WhiteboardElement[]): readonly WhiteboardElement[] {
  const recoloured = new Set<WhiteboardElement>();
  const coloured = elements.map((element): WhiteboardElement => {
    const { backgroundColor } = element;
    const plain = normalizeColor(backgroundColor) ? undefined : normalizeColorOrGradient(backgroundColor);
    if (!plain) return element;
    const copy = { ...element, backgroundColor: plain };
    recoloured.add(copy);
    return copy;
  });
  if (recoloured.size === 0) return coloured;

  return coloured.map((element, index) => {
    const ground = element.type === 'text' ? findGround(element, coloured.slice(0, index)) : undefined;
    if (!ground || !recoloured.has(ground)) return element;
    return { ...element, strokeColor: readableTextColor(element.strokeColor, ground.backgroundColor) };
  });
}

function neatFields({ type, roughness }: WhiteboardElement) {
  return {
    ...(typeof roughness === 'number' && { roughness: 0 }),
    ...((type === 'arrow' || type === 'line') && { roundness: null }),
    ...(type === 'text' && { fontFamily: 2 }),
  };
}

/** The topmost filled shape beneath the middle of a text. */
function findGround(text: WhiteboardElement, beneath: readonly WhiteboardElement[]) {
  const box = elementBounds(text);
  return beneath.findLast((shape) => isFilledShape(shape) && holdsMiddleOf(elementBounds(shape), box));
}
