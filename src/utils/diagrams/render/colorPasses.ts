import { normalizeColor, readableTextColor } from '../elements/colors';
import { holdsMiddleOf, isFilledShape } from '../elements/textGround';
import type { ElementRecord } from '../elements/types';

/** Throws for a colour that an element cannot carry. */
export function normalizeElementColors(element: ElementRecord): ElementRecord {
  return {
    ...element,
    backgroundColor: requireColor(element.backgroundColor),
    strokeColor: requireColor(element.strokeColor),
  };
}

/** Makes each text readable on the topmost filled shape that lies under its middle. */
export function ensureContrast(elements: readonly ElementRecord[]): ElementRecord[] {
  const filled: ElementRecord[] = [];
  return elements.map((element) => {
    if (isFilledShape(element)) filled.push(element);
    if (element.type !== 'text') return element;

    const under = filled.findLast((shape) => holdsMiddleOf(shape, element));
    return { ...element, strokeColor: readableTextColor(element.strokeColor, under?.backgroundColor) };
  });
}

function requireColor(value: string): string {
  const color = normalizeColor(value);
  if (color) return color;
  throw new Error(`不支持的原生画布颜色 ${value}：请使用 #RGB、#RRGGBB、rgb() 或 transparent；渐变请用 SVG`);
}
