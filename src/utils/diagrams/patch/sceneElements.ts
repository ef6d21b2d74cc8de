import { finiteOrZero } from '../../../../common/elementBounds';
import type { WhiteboardElement } from '../../../../common/types/notes/whiteboard';
import { randomElementSeed } from '../elements/builders';
import type { ShapeType } from '../elements/types';
import { Props } from '../tree/Props';

/** The elements by id, from the bottom up. Setting one that is there keeps its place. */
export type Scene = Map<unknown, WhiteboardElement>;
export type ReadonlyScene = ReadonlyMap<unknown, WhiteboardElement>;

export type Changes = Readonly<Record<string, unknown>>;

/** What arrows can join. */
const PATCH_SHAPE_TYPES = new Set<unknown>(['rectangle', 'diamond', 'ellipse']);

export function isShapeType(type: unknown): type is ShapeType {
  return PATCH_SHAPE_TYPES.has(type);
}

export function findShape(scene: ReadonlyScene, id: unknown): WhiteboardElement | undefined {
  const element = scene.get(id);
  return isShapeType(element?.type) ? element : undefined;
}

/** The next version of an element. Without a new one, the editor would not notice the change. */
export function revise(element: WhiteboardElement, changes: Changes = {}): WhiteboardElement {
  const version = finiteOrZero(element.version) + 1;
  return { ...element, ...changes, version, versionNonce: randomElementSeed(), updated: Date.now() };
}

/** The id of the element that one end of an arrow is bound to. */
export function boundId(binding: unknown): unknown {
  return new Props(binding).get('elementId');
}

export function boundElementsOf(element: WhiteboardElement): readonly unknown[] {
  return new Props(element).list('boundElements');
}
