import { isFiniteNumber } from '../../../../common/isFiniteNumber';
import type { Props } from './Props';

const POSITIONS = ['x', 'y'];
const SIZES = ['w', 'h', 'size'];
const FONT_SIZES = ['fontSize', 'titleSize', 'bodySize'];
/** In the order in which they are checked. */
const BOUNDED_PROPS = [
  ...POSITIONS,
  ...SIZES,
  'gap',
  'padding',
  'cols',
  ...FONT_SIZES,
  'nodeMaxW',
  'nodeGap',
  'layerGap',
];
/** These may be as thin as a hairline. */
const SHAPE_PRIMITIVES = new Set(['rect', 'ellipse', 'divider', 'line']);

/** Throws for the first number of a node that no layout could work with. */
export function checkNumbers(type: string, props: Props): void {
  for (const prop of BOUNDED_PROPS) {
    const fault = props.has(prop) && findFault(type, prop, props.get(prop));
    if (fault) throw new Error(fault);
  }
}

function findFault(type: string, prop: string, value: unknown): string | undefined {
  const name = `${type}.${prop}`;
  if (POSITIONS.includes(prop) && isFiniteNumber(value) && value < 0) {
    return `${name} 不能为负：原生图元无法裁切，超出 canvas 的部分会露在画框外；装饰图形请整体放在 canvas 范围内（可缩小或移到边缘内侧）`;
  }
  if (!isFiniteNumber(value) || value < 0 || value > 10_000) {
    return `${name} 必须是 0–10000 的数字，收到 ${JSON.stringify(value)}`;
  }
  const minimum = SHAPE_PRIMITIVES.has(type) ? 1 : 16;
  if (SIZES.includes(prop) && value < minimum) return `${name} 不能小于 ${minimum}`;
  if (FONT_SIZES.includes(prop) && (value < 12 || value > 120)) return '字号必须在 12–120 之间';
  if (prop === 'cols' && (!Number.isInteger(value) || value < 1 || value > 12)) return '网格列数必须为 1–12';
  return undefined;
}
