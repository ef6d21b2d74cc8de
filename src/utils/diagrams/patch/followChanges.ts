/*
 * Builds the scene that results from a patch's updates and removals. It first collects how the
 * updated elements moved and which rectangle frames each group, then walks the old scene once, in
 * its order. Each element that stays is shifted with its container, has its bound ends carried
 * along and loses its references to removed elements. The input maps stay as they are, and the
 * result is a new map that later steps write into.
 */
import { finiteOrZero } from '../../../../common/elementBounds';
import type { WhiteboardElement } from '../../../../common/types/notes/whiteboard';
import { type Box, boxOf, type Route, toRoute } from '../connectors/boxes';
import { pointsExtent } from '../elements/geometry';
import type { Point } from '../elements/types';
import { Props } from '../tree/Props';
import {
  boundElementsOf,
  boundId,
  type Changes,
  type ReadonlyScene,
  revise,
  type Scene,
} from './sceneElements';

interface Move {
  readonly from: Box;
  readonly to: Box;
}

/**
 * The scene after updates and removals: labels and bound ends go along, and no reference dangles. What is `placed` was given a
 * place of its own.
 */
export function followChanges(
  before: ReadonlyScene,
  updated: ReadonlyScene,
  removed: ReadonlySet<unknown>,
  placed: ReadonlySet<unknown> = new Set(),
): Scene {
  const moves = findMoves(before, updated);
  const boxes = findGroupBoxes(before);
  const scene: Scene = new Map();
  for (const [id, original] of before) {
    // Whoever wants a frame gone may want to keep the words in it, so only what is named goes.
    if (removed.has(id)) continue;
    // A named container comes before the group. Both are judged by the old positions, since the
    // box may already have left its words behind in `updated`.
    const container = original.containerId ?? findBoxAround(original, boxes);
    const isUpdated = updated.has(id);
    const element = updated.get(id) ?? original;
    const moved = {
      ...(!placed.has(id) && followContainer(element, moves.get(container))),
      ...followBindings(element, moves),
    };
    const released = releaseRemoved(element, removed);
    const changes = { ...moved, ...released };
    // An update has brought its new version along.
    const needsVersion = Object.keys(isUpdated ? released : changes).length > 0;
    // An updated element that also follows a move gets no second version, but one that loses a
    // reference does.
    scene.set(id, needsVersion ? revise(element, changes) : { ...element, ...changes });
  }
  return scene;
}

/** The fields of an arrow that takes this route. */
export function alongRoute({ start, points }: Route): Changes {
  return { x: start.x, y: start.y, points, ...pointsExtent(points) };
}

/**
 * A new size counts as a move too, because it shifts the ends of bound arrows. A removed element
 * is never among the updated ones, so what lay on it stays in place.
 */
function findMoves(before: ReadonlyScene, updated: ReadonlyScene): Map<unknown, Move> {
  const moves = new Map<unknown, Move>();
  for (const [id, element] of updated) {
    const [from, to] = [boxOf(before.get(id) ?? element), boxOf(element)];
    if (from.x !== to.x || from.y !== to.y || from.w !== to.w || from.h !== to.h) moves.set(id, { from, to });
  }
  return moves;
}

/** The largest of each group: the words of a card are grouped with its box. */
function findGroupBoxes(scene: ReadonlyScene): Map<unknown, WhiteboardElement> {
  const boxes = new Map<unknown, WhiteboardElement>();
  const area = (element?: WhiteboardElement) => (element ? boxOf(element).w * boxOf(element).h : 0);
  for (const element of scene.values()) {
    const group = groupOf(element);
    // Only a larger area replaces the box found so far, so of two equal ones the first stays, and
    // a rectangle without area is never chosen.
    if (group && element.type === 'rectangle' && area(element) > area(boxes.get(group)))
      boxes.set(group, element);
  }
  return boxes;
}

function groupOf({ groupIds }: WhiteboardElement): unknown {
  return Array.isArray(groupIds) ? groupIds[0] : undefined;
}

/** What the user has grouped beside a box stays where it is. */
function findBoxAround(element: WhiteboardElement, boxes: ReadonlyMap<unknown, WhiteboardElement>): unknown {
  const box = boxes.get(groupOf(element));
  // The box of a group would otherwise count as inside itself and add its own move a second time.
  if (!box || box === element) return undefined;
  const [inner, outer] = [boxOf(element), boxOf(box)];
  const isInside =
    inner.x >= outer.x &&
    inner.y >= outer.y &&
    inner.x + inner.w <= outer.x + outer.w &&
    inner.y + inner.h <= outer.y + outer.h;
  return isInside ? box.id : undefined;
}

/**
 * Takes only the shift of the container, not its growth. It adds to the element as updated, so a
 * text that was laid out anew keeps that result.
 */
function followContainer(element: WhiteboardElement, move: Move | undefined): Changes {
  if (!move) return {};
  const [dx, dy] = [move.to.x - move.from.x, move.to.y - move.from.y];
  const { x, y } = boxOf(element);
  return dx === 0 && dy === 0 ? {} : { x: x + dx, y: y + dy };
}

function followBindings(arrow: WhiteboardElement, moves: ReadonlyMap<unknown, Move>): Changes {
  const [start, end] = [moves.get(boundId(arrow.startBinding)), moves.get(boundId(arrow.endBinding))];
  if (arrow.type !== 'arrow' || (!start && !end)) return {};

  // Points are stored relative to the arrow's x and y. They are made absolute so that each end can
  // move by itself, and toRoute then sets them relative to the new start.
  const points = absolutePoints(arrow);
  const [first, last] = [points[0], points.at(-1)];
  if (!first || !last || points.length < 2) return {};
  const [newFirst, newLast] = [carry(first, start), carry(last, end)];
  // A box may change while the bound end stays put; no changes here means no new version.
  if (isSamePoint(first, newFirst) && isSamePoint(last, newLast)) return {};
  // Only the two ends move. The corners between them keep their places on the canvas.
  return alongRoute(toRoute([newFirst, ...points.slice(1, -1), newLast]));
}

function absolutePoints(arrow: WhiteboardElement): Point[] {
  const [x, y] = [finiteOrZero(arrow.x), finiteOrZero(arrow.y)];
  return new Props(arrow)
    .list('points')
    .filter(Array.isArray)
    .map(([dx, dy]) => ({ x: x + finiteOrZero(dx), y: y + finiteOrZero(dy) }));
}

/** The same place in proportion, so an end that met an edge still meets it. */
function carry(point: Point, move: Move | undefined): Point {
  // For a box that goes from (0, 0) at 100 by 40 to (0, 100) at 200 by 40, the point (100, 20)
  // lies at 1 and 0.5 of its sides and becomes (0 + 1 * 200, 100 + 0.5 * 40) = (200, 120). A side
  // of 0 is divided by as 1, so the result stays finite.
  if (!move) return point;
  const { from, to } = move;
  return {
    x: to.x + ((point.x - from.x) / (from.w || 1)) * to.w,
    y: to.y + ((point.y - from.y) / (from.h || 1)) * to.h,
  };
}

function isSamePoint(one: Point, other: Point): boolean {
  return one.x === other.x && one.y === other.y;
}

/**
 * Returns only the fields that really change, because followChanges gives a new version as soon as
 * there is one.
 */
function releaseRemoved(element: WhiteboardElement, removed: ReadonlySet<unknown>): Changes {
  const bound = boundElementsOf(element);
  const kept = bound.filter((entry) => !removed.has(new Props(entry).get('id')));
  return {
    ...(kept.length < bound.length && { boundElements: kept }),
    ...(removed.has(boundId(element.startBinding)) && { startBinding: null }),
    ...(removed.has(boundId(element.endBinding)) && { endBinding: null }),
    ...(removed.has(element.containerId) && { containerId: null }),
    ...(removed.has(element.frameId) && { frameId: null }),
  };
}
