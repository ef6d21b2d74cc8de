/*
 * Fits stored elements to the style that the user has chosen, and gives the matching defaults for
 * new ones. A first pass copies the elements and notes which copies lost a gradient. A second pass
 * gives texts on those copies a readable colour, so it needs the finished backgrounds of the
 * first.
 */
import type { WhiteboardElement } from '../../../common/types/notes/whiteboard';
import type { WhiteboardStyle } from '../../store/main/settingsCopy';
import {
  normalizeColor,
  normalizeColorOrGradient,
  readableTextColor,
} from '../../utils/diagrams/elements/colors';
import { elementBounds } from '../../utils/diagrams/elements/geometry';
import { holdsMiddleOf, isFilledShape } from '../../utils/diagrams/elements/textGround';

/** How what is drawn next looks. */
export function styleValues(style: WhiteboardStyle) {
  const isSketchy = style === 'sketchy';
  return {
    currentItemFontFamily: isSketchy ? 1 : 2,
    currentItemRoughness: isSketchy ? 1 : 0,
    currentItemStrokeStyle: 'solid',
  } as const;
}

/** Copies in the user's style, with a plain colour for each gradient. No version rises, so this alone is not saved. */
export function normalizeSceneElements(
  elements: readonly WhiteboardElement[],
  style: WhiteboardStyle,
): WhiteboardElement[] {
  const recoloured = new Set<WhiteboardElement>();
  const styled = elements.map((element): WhiteboardElement => {
    const { backgroundColor } = element;
    // A colour that is plain already stays as it is. Only what normalizeColor turns down is tried
    // as a gradient.
    const plain = normalizeColor(backgroundColor) ? undefined : normalizeColorOrGradient(backgroundColor);
    const copy = {
      ...element,
      ...(plain && { backgroundColor: plain }),
      ...(style === 'neat' && neatFields(element)),
    };
    // Holds the copy and not the original, as findGround answers with elements of the styled list.
    if (plain) recoloured.add(copy);
    return copy;
  });
  if (recoloured.size === 0) return styled;

  return styled.map((element, index) => {
    // Later elements lie on top, so a text at index 3 is only compared with those at 0 to 2.
    const ground = element.type === 'text' ? findGround(element, styled.slice(0, index)) : undefined;
    if (!ground || !recoloured.has(ground)) return element;
    return { ...element, strokeColor: readableTextColor(element.strokeColor, ground.backgroundColor) };
  });
}

/**
 * A condition that fails spreads nothing. An arrow of roughness 1 gets roughness 0 and no
 * roundness, but keeps its other fields.
 */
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
