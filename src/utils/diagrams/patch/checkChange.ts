/*
 * Holds the rules for the values a patch may bring. checkChange finds the check of a field in the
 * map and runs it; a check throws a message for the user or lets the value pass. The exported
 * functions also serve addElements, so new and changed elements share the same limits. Values are
 * not converted: the string '50' is no number here.
 */
import { isFiniteNumber } from '../../../../common/isFiniteNumber';
import type { WhiteboardElement } from '../../../../common/types/notes/whiteboard';
import { isShapeType } from './sceneElements';

const MAX_MAGNITUDE = 100_000;
const MAX_TEXT_LENGTH = 10_000;
const FONT_SIZE_FAULT = '字号必须为 12–160';

type Check = (value: unknown, field: string, element: WhiteboardElement) => void;

/** The fields that a patch may set. */
const PATCH_CHANGE_KEYS: ReadonlyMap<string, Check> = new Map(
  Object.entries<Check>({
    x: checkPosition,
    y: checkPosition,
    angle: checkPosition,
    width: checkSize,
    height: checkSize,
    strokeWidth: requireStrokeWidth,
    strokeColor: requireColor,
    backgroundColor: requireColor,
    // Another type of element gets the same message as a size out of range, but only after the
    // number itself has passed.
    fontSize: (value, field, { type }) => {
      requireFontSize(requireNumber(value, field));
      if (type !== 'text') throw new Error(FONT_SIZE_FAULT);
    },
    opacity: (value, field) => {
      if (!isWithin(requireNumber(value, field), 0, 100)) throw new Error('透明度必须为 0–100');
    },
    text: (value, _field, { type }) => {
      if (type !== 'text' || !isPatchText(value)) throw new Error('只能修改文本元素的文字');
    },
    type: (value, _field, { type }) => {
      if (!isShapeType(type) || !isShapeType(value)) throw new Error('只支持矩形、菱形、椭圆之间转换');
    },
  }),
);

/** Throws unless the field of this element may take the value. */
export function checkChange(element: WhiteboardElement, field: string, value: unknown): void {
  // A field without an entry is refused, so a new field needs a check here before a patch can set
  // it.
  const check = PATCH_CHANGE_KEYS.get(field);
  if (!check) throw new Error(`不支持修改字段：${field}`);
  check(value, field, element);
}

export function isPatchNumber(value: unknown): value is number {
  return isWithin(value, -MAX_MAGNITUDE, MAX_MAGNITUDE);
}

export function isPatchText(value: unknown): value is string {
  return typeof value === 'string' && value.length <= MAX_TEXT_LENGTH;
}

/**
 * Takes 3 or 6 hex digits in either case, and gives the value back as written. Forms with 4 or 8
 * digits and names such as `red` are refused.
 */
export function requireColor(value: unknown): string {
  if (typeof value === 'string' && /^(#[\da-f]{3}|#[\da-f]{6}|transparent)$/i.test(value)) return value;
  throw new Error('颜色须为十六进制或 transparent');
}

export function requireFontSize(value: unknown): number {
  if (!isWithin(value, 12, 160)) throw new Error(FONT_SIZE_FAULT);
  return value;
}

export function requireStrokeWidth(value: unknown): number {
  const width = requireNumber(value, 'strokeWidth');
  if (!isWithin(width, 0, 12)) throw new Error('线宽必须为 0–12');
  return width;
}

function checkPosition(value: unknown, field: string, element: WhiteboardElement): void {
  requireNumber(value, field);
  // One bound end is enough to refuse, as the arrow gets its place from its boxes. An arrow
  // without bindings may be moved.
  if (element.type === 'arrow' && (element.startBinding || element.endBinding)) {
    throw new Error('请移动连线关联的节点，不直接移动绑定连线');
  }
}

function checkSize(value: unknown, field: string, { type }: WhiteboardElement): void {
  if (requireNumber(value, field) <= 0) throw new Error('尺寸必须为正数');
  if (type === 'arrow' || type === 'line')
    throw new Error('连线尺寸不能直接修改，请移动节点或使用画布连线工具');
}

function requireNumber(value: unknown, field: string): number {
  if (!isPatchNumber(value)) throw new Error(`无效数值：${field}`);
  return value;
}

/**
 * Both limits belong to the range: an opacity of 0 or 100 passes, 101 does not.
 */
function isWithin(value: unknown, low: number, high: number): value is number {
  return isFiniteNumber(value) && value >= low && value <= high;
}
