/*
 * Turns the entries that a patch adds into whiteboard elements and writes them into the given
 * scene, in place. All ids are claimed first, then shapes and texts are set with their labels, and
 * arrows follow. An arrow gets its bindings here but no real position, so the caller has to route
 * the ids that come back. A bad entry throws when it is reached, with earlier ones already in the
 * scene, so the scene is of no use after an error.
 */
import type { WhiteboardElement } from '../../../../common/types/notes/whiteboard';
import { createArrowElement, createRectangleElement, createTextElement } from '../elements/builders';
import type { TextElement } from '../elements/types';
import { wrapAndMeasure } from '../layout/texts';
import { Props } from '../tree/Props';
import type { Frame } from '../tree/types';
import { isPatchNumber, isPatchText, requireColor, requireFontSize, requireStrokeWidth } from './checkChange';
import { boundElementsOf, findShape, isShapeType, revise, type Scene } from './sceneElements';

const MAX_ID_LENGTH = 128;
const BINDING_GAP = 1;

interface Addition {
  readonly id: string;
  readonly entry: Props;
}

/** Adds the entries of `add` to the scene, and answers the ids of the new arrows, which have no route yet. */
export function addElements(scene: Scene, entries: readonly unknown[], usedIds: Iterable<unknown>): string[] {
  // applyCanvasPatch passes the ids from before the patch, so an id that the same patch removes
  // can't be used again.
  const taken = new Set(usedIds);
  // Every listed id is claimed before a label derives its own. A box `new` with a label therefore
  // clashes with an entry `new-label` wherever that one stands in the list.
  const additions = entries.map((described): Addition => {
    const entry = new Props(described);
    const id = entry.get('id');
    if (typeof id !== 'string' || id === '' || id.length > MAX_ID_LENGTH) throw invalidId(id);
    return { id: claimId(id, taken), entry };
  });

  // Arrows come last, so that they can join boxes which stand later in the list.
  const isArrow = ({ entry }: Addition) => entry.get('type') === 'arrow';
  for (const addition of additions.filter((one) => !isArrow(one))) {
    for (const element of createBoxOrText(addition, taken)) scene.set(element.id, element);
  }
  const arrows = additions.filter(isArrow);
  for (const arrow of arrows) addArrow(scene, arrow);
  return arrows.map(({ id }) => id);
}

function createBoxOrText({ id, entry }: Addition, taken: Set<unknown>): WhiteboardElement[] {
  const type = entry.get('type');
  if (type !== 'text' && !isShapeType(type)) throw new Error('新增仅支持矩形、菱形、椭圆、文字或箭头');
  const frame = readFrame(entry);
  const [stroke, bg] = ['strokeColor', 'backgroundColor'].map((field) =>
    entry.has(field) ? requireColor(entry.get(field)) : undefined,
  );

  if (type === 'text') {
    const text = createCentredText(entry, 'text', frame, { color: stroke, bg });
    if (!text) throw new Error('新增文字需要 text');
    return [{ ...text, id }];
  }

  const strokeWidth = requireStrokeWidth(entry.get('strokeWidth') ?? 1);
  const look = { bg, stroke, strokeWidth, dashed: entry.isSet('dashed'), rounded: false };
  // The builder makes a rectangle; the type written over it turns it into a diamond or an ellipse
  // with the same frame.
  const box = { ...createRectangleElement({ ...frame, ...look }), id, type };
  const label = createCentredText(entry, 'label', frame, { bg });
  if (!label) return [box];
  // Box and label must name each other: boundElements leads to the label, and containerId lets it
  // follow the box later.
  const labelId = claimId(`${id}-label`, taken);
  return [
    { ...box, boundElements: [{ id: labelId, type: 'text' }] },
    { ...label, id: labelId, containerId: id },
  ];
}

function readFrame(entry: Props): Frame {
  // The bound is exclusive: a width or height of 0 is refused, while x and y may be negative.
  const read = (field: keyof Frame, above = -Infinity) => {
    const value = entry.get(field);
    if (!isPatchNumber(value) || value <= above) throw new Error(`新增元素几何无效：${field}`);
    return value;
  };
  return { x: read('x'), y: read('y'), width: read('width', 0), height: read('height', 0) };
}

/**
 * Wraps the words to the frame less 20 in width and centres the block. In a frame of 100 by 40 at
 * (0, 200), a label that measures 18 by 20 lands at x 0 + 82 / 2 = 41 and y 200 + 20 / 2 = 210.
 * Missing or empty words give undefined, and the caller decides whether that is an error.
 */
function createCentredText(
  entry: Props,
  field: 'text' | 'label',
  frame: Frame,
  colors: { readonly color?: string; readonly bg?: string },
): TextElement | undefined {
  const source = entry.get(field) ?? '';
  if (source === '') return undefined;
  if (!isPatchText(source)) throw new Error('新增文字无效');
  const fontSize = requireFontSize(entry.get('fontSize') ?? 16);
  const metrics = wrapAndMeasure(source, fontSize, frame.width - 20);
  if (metrics.height > frame.height - 16) throw new Error('新增文字超出容器，请扩大尺寸');

  const x = frame.x + (frame.width - metrics.width) / 2;
  const y = frame.y + (frame.height - metrics.height) / 2;
  return createTextElement({ x, y, text: metrics.text, fontSize, metrics, ...colors });
}

function addArrow(scene: Scene, { id, entry }: Addition): void {
  const [from, to] = [findShape(scene, entry.get('from')), findShape(scene, entry.get('to'))];
  if (!from || !to || from === to) throw new Error('新增箭头需要两个不同的有效节点');

  const bindingTo = (box: WhiteboardElement) => ({ elementId: box.id, focus: 0, gap: BINDING_GAP });
  // The zeros only hold the place until rerouteArrows writes the route between the two bound
  // boxes.
  const arrow = createArrowElement({ x: 0, y: 0, startBinding: bindingTo(from), endBinding: bindingTo(to) });
  // Its route has right angles, and a curve through those makes loops.
  scene.set(id, { ...arrow, id, roundness: null });
  // Both boxes were read before these writes. As they are two different ones, neither write undoes
  // the other.
  for (const box of [from, to]) {
    scene.set(box.id, revise(box, { boundElements: [...boundElementsOf(box), { id, type: 'arrow' }] }));
  }
}

/**
 * Claiming at once also catches an id that occurs twice within the patch.
 */
function claimId(id: string, taken: Set<unknown>): string {
  if (taken.has(id)) throw invalidId(id);
  taken.add(id);
  return id;
}

function invalidId(id: unknown): Error {
  return new Error(`新增元素 ID 无效或重复：${id}`);
}
