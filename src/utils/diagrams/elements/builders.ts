/*
 * Turns short option objects into complete whiteboard elements. Builders spread the defaults of
 * `createBaseElement` first and write position, size and style after them, so the later key wins
 * and the order inside each literal matters. Rectangles and ellipses go through `createShape`,
 * while an arrow is built as a line and then given its own type, ends and bindings. Text gets its
 * size from the caller or by measuring, and its colour is checked against the fill below it. No
 * state is kept between calls.
 */
import { finiteOrZero } from '../../../../common/elementBounds';
import { isFiniteNumber } from '../../../../common/isFiniteNumber';
import { generateElementId } from '../../whiteboards/canvasText';
import { LINE_HEIGHT, measureText } from '../text/measureText';
import { readableTextColor } from './colors';
import { CANVAS_DESIGN_TOKENS } from './designTokens';
import { pointsExtent } from './geometry';
import type {
  BaseElement,
  Binding,
  ImageElement,
  LinearElement,
  Offset,
  Point,
  Roundness,
  ShapeElement,
  Size,
  TextAlign,
  TextElement,
} from './types';

interface StrokeOptions {
  readonly stroke?: string;
  readonly strokeWidth?: number;
}

interface EllipseOptions extends Point, Size, StrokeOptions {
  readonly bg?: string;
}

interface RectangleOptions extends EllipseOptions {
  readonly rounded?: boolean;
  readonly dashed?: boolean;
  readonly radius?: number;
}

interface TextOptions extends Point {
  readonly text?: string | null;
  readonly fontSize?: number;
  readonly color?: string;
  readonly align?: TextAlign;
  readonly verticalAlign?: TextElement['verticalAlign'];
  /** The size of the text, where the caller has measured it. */
  readonly metrics?: Size;
  readonly containerId?: string | null;
  readonly fontFamily?: number;
  /** The fill that the text stands on, which decides whether its colour can be read. */
  readonly bg?: string | null;
}

export interface LineOptions extends Point, StrokeOptions {
  readonly points: readonly Offset[];
  readonly dashed?: boolean;
}

interface ArrowOptions extends Omit<LineOptions, 'points'> {
  readonly points?: readonly Offset[];
  readonly endArrow?: string | null;
  readonly startBinding?: Binding | null;
  readonly endBinding?: Binding | null;
  readonly rounded?: boolean;
}

/**
 * Whole numbers from 0 to 1,999,999,999, which stay below the signed 32-bit limit of
 * 2,147,483,647.
 */
export function randomElementSeed(): number {
  return Math.floor(Math.random() * 2_000_000_000);
}

/** What every element has, but for its position and size. */
export function createBaseElement<Type extends string>(
  type: Type,
): Omit<BaseElement<Type>, keyof Point | keyof Size> {
  // `groupIds` is a new array for each element, so elements do not share one. Position and size
  // are left out of the return type, which makes the compiler demand them from the builder that
  // spreads this.
  return {
    id: generateElementId(),
    type,
    angle: 0,
    strokeColor: '#1e1e1e',
    backgroundColor: 'transparent',
    fillStyle: 'solid',
    strokeWidth: 1,
    strokeStyle: 'solid',
    roughness: 1,
    opacity: 100,
    groupIds: [],
    frameId: null,
    roundness: type === 'arrow' || type === 'line' ? { type: 2 } : { type: 3 },
    seed: randomElementSeed(),
    version: 1,
    versionNonce: randomElementSeed(),
    isDeleted: false,
    boundElements: null,
    updated: Date.now(),
    link: null,
    locked: false,
  };
}

export function createRectangleElement(options: RectangleOptions): ShapeElement {
  // Both keys must follow the spread: the base already sets a solid stroke and `{ type: 3 }`,
  // which would otherwise undo `dashed` and `radius`.
  return {
    ...createShape('rectangle', options),
    strokeStyle: options.dashed ? 'dashed' : 'solid',
    roundness: cornerRoundness(options),
  };
}

export function createEllipseElement(options: EllipseOptions): ShapeElement {
  return createShape('ellipse', options);
}

export function createTextElement(options: TextOptions): TextElement {
  const { x, y, fontSize = 16, align = 'center', verticalAlign = 'middle', fontFamily = 2 } = options;
  const text = options.text ?? '';
  // A null or missing text has become an empty string by now, so `measureText` gets a string.
  // Given metrics are taken as they are, without a check against the text.
  const { width, height } = options.metrics ?? measureText(text, fontSize);
  // The colour that was asked for may not be the one drawn: `readableTextColor` replaces it where
  // the contrast with `bg` is too low. An empty `color` counts as none, because of `||`.
  return {
    ...createBaseElement('text'),
    x,
    y,
    width,
    height,
    strokeColor: readableTextColor(options.color || CANVAS_DESIGN_TOKENS.text, options.bg),
    roughness: 0,
    roundness: null,
    text,
    originalText: text,
    fontSize,
    fontFamily,
    textAlign: align,
    verticalAlign,
    baseline: fontSize,
    containerId: options.containerId ?? null,
    lineHeight: LINE_HEIGHT,
    autoResize: true,
  };
}

export function createImageElement(fileId: string, frame: Point & Size): ImageElement {
  return {
    ...createBaseElement('image'),
    ...frame,
    strokeColor: 'transparent',
    strokeWidth: 0,
    roughness: 0,
    roundness: null,
    status: 'saved',
    fileId,
    scale: [1, 1],
  };
}

export function createLineElement(options: LineOptions): LinearElement {
  const { x, y, points, stroke, strokeWidth = 1, dashed } = options;
  // `x` and `y` stay at the origin of the offsets, even where points lie to the left of it or
  // above. Offsets 0 and -400 from x 500 give width 400, but the line covers 100 to 500, so `x +
  // width` is not its right edge. The points are copied, so the element does not share the
  // caller's arrays.
  return {
    ...createBaseElement('line'),
    x,
    y,
    ...pointsExtent(points),
    strokeColor: stroke || CANVAS_DESIGN_TOKENS.line,
    strokeWidth,
    strokeStyle: dashed ? 'dashed' : 'solid',
    roughness: 0,
    points: points.map(([dx, dy]) => [dx, dy]),
    lastCommittedPoint: null,
    startBinding: null,
    endBinding: null,
    startArrowhead: null,
    endArrowhead: null,
  };
}

export function createArrowElement(options: ArrowOptions): LinearElement {
  const {
    strokeWidth = 2,
    endArrow = 'arrow',
    startBinding = null,
    endBinding = null,
    rounded = true,
  } = options;
  // Without a list of points the arrow has the single point [0, 0], and so width and height 0.
  const points: readonly Offset[] = Array.isArray(options.points) ? options.points : [[0, 0]];
  // Numbers are cleaned before `createLineElement` sees them, because it derives the size from the
  // points and one NaN would make that NaN too. The line's null bindings and arrowheads are then
  // overwritten. `endArrow: null` gives an arrow without a head, as the default applies to
  // undefined only.
  return {
    ...createLineElement({
      ...options,
      x: finiteOrZero(options.x),
      y: finiteOrZero(options.y),
      points: points.map(([dx, dy]) => [finiteOrZero(dx), finiteOrZero(dy)]),
      strokeWidth,
    }),
    type: 'arrow',
    roundness: rounded ? { type: 2 } : null,
    startBinding,
    endBinding,
    endArrowhead: endArrow,
  };
}

function createShape(type: ShapeElement['type'], options: EllipseOptions): ShapeElement {
  const { x, y, width, height, bg, stroke, strokeWidth = 1 } = options;
  // `||` lets an empty `bg` or `stroke`, such as `resolveTone` returns for a missing part, fall
  // back to the default.
  return {
    ...createBaseElement(type),
    x,
    y,
    width,
    height,
    backgroundColor: bg || 'transparent',
    strokeColor: stroke || CANVAS_DESIGN_TOKENS.line,
    strokeWidth,
    roughness: 0,
  };
}

function cornerRoundness({ rounded = true, radius }: RectangleOptions): Roundness {
  // A radius of 0 means square corners, the same as `rounded: false`; it must be caught here,
  // before 0 passes as a finite radius below.
  if (!rounded || radius === 0) return null;
  return isFiniteNumber(radius) ? { type: 3, value: radius } : { type: 3 };
}
