import { clamp } from '../../clamp';
import { createArrowElement } from '../elements/builders';
import type { Binding, BoundElement, ElementRecord, Point } from '../elements/types';
import { consecutivePairs } from '../lists';
import type { CanvasConnector, CanvasNode } from '../tree/types';
import { arrowheadBox, type Box, boxOf, holds, lineBoxes, type Route, toRoute } from './boxes';
import { drawEdgeLabel } from './drawEdgeLabel';
import { findWay } from './routeConnector';
import { chooseConnectorSides, isUpright, type Side } from './sides';

/** Connectors may run across these. */
const OPEN_CONTAINERS = new Set(['stack.v', 'stack.h', 'grid', 'group', 'screen', 'graph']);
const CHANNELS = 5;
const CHANNEL_GAP = 12;
const BINDING_GAP = 8;

/** Where one connector meets a node. */
interface Port {
  readonly node: CanvasNode;
  readonly box: Box;
  readonly side: Side;
  /** Its place among the ports of that side. */
  readonly index: number;
  /** Shared by them, and complete once all connectors have theirs. */
  readonly group: { size: number };
}

interface Link {
  readonly connector: CanvasConnector;
  readonly from: Port;
  readonly to: Port;
}

/** The elements of a placed tree, followed by the arrows between its nodes and their labels. */
export function drawConnectors(
  root: CanvasNode,
  connectors: readonly CanvasConnector[],
  elements: readonly ElementRecord[],
): ElementRecord[] {
  const nodes = listNodes(root);
  const obstacles = collectObstacleBoxes(nodes);
  const links = findLinks(indexNodesById(nodes), connectors);
  const ways = findWays(links, obstacles);
  const labelObstacles = [...obstacles, ...ways.map(arrowheadBox)];
  const drawn = links.flatMap((link, index): ElementRecord[] => {
    const way = ways[index] ?? [];
    const arrow = drawArrow(link, toRoute(way));
    if (!link.connector.label) return [arrow];
    // A later arrow would strike the label out, an earlier one only runs behind it.
    const lines = ways.flatMap((other, place) =>
      place === index ? [] : lineBoxes(other, place > index ? 3 : 1),
    );
    const inWay = labelObstacles.filter((box) => !holds(box, link.from.box) || !holds(box, link.to.box));
    const [plate, text] = drawEdgeLabel(link.connector.label, toRoute(way), [...inWay, ...lines]);
    // Routes often share a stretch, and there a later plate would hide this label.
    labelObstacles.push(boxOf(plate));
    return [arrow, plate, text];
  });
  return [...bindAnchors(elements, drawn), ...drawn];
}

function findLinks(byId: ReadonlyMap<string, CanvasNode>, connectors: readonly CanvasConnector[]): Link[] {
  const groups = new Map<string, Port['group']>();
  const openPort = (node: CanvasNode, box: Box, side: Side): Port => {
    const key = `${node.id}|${side}`;
    const group = groups.get(key) ?? { size: 0 };
    groups.set(key, group);
    return { node, box, side, index: group.size++, group };
  };

  return connectors.flatMap((connector) => {
    const [from, to] = [byId.get(connector.from), byId.get(connector.to)];
    const [fromBox, toBox] = [from && nodeBox(from), to && nodeBox(to)];
    if (!from || !to || from === to || !fromBox || !toBox) return [];
    const [fromSide, toSide] = chooseConnectorSides(fromBox, toBox);
    return { connector, from: openPort(from, fromBox, fromSide), to: openPort(to, toBox, toSide) };
  });
}

/** Those that have to look for their way do so last, beside all others. */
function findWays(links: readonly Link[], obstacles: readonly Box[]): (readonly Point[])[] {
  const ways = links.map(({ connector, from, to }, index) => {
    if (connector.route && connector.route.length >= 2) return { points: connector.route };
    const offsets = { fromOffset: portOffset(from), toOffset: portOffset(to) };
    const channelOffset = ((index % CHANNELS) - 2) * CHANNEL_GAP;
    return findWay(from.box, to.box, { ...offsets, channelOffset, obstacles });
  });
  const taken = ways.flatMap(({ points, findOther }) => (findOther ? [] : consecutivePairs(points)));
  return ways.map(({ points, findOther }) => {
    if (!findOther) return points;
    const way = findOther(taken) ?? points;
    taken.push(...consecutivePairs(way));
    return way;
  });
}

function drawArrow({ connector, from, to }: Link, route: Route): ElementRecord {
  return createArrowElement({
    ...route.start,
    points: route.points,
    stroke: connector.tone?.stroke,
    strokeWidth: 1.6,
    dashed: connector.dashed,
    rounded: connector.curve,
    startBinding: bindingTo(from.node),
    endBinding: bindingTo(to.node),
  });
}

function portOffset({ box, side, index, group: { size } }: Port): number {
  const spacing = clamp((isUpright(side) ? box.h : box.w) / (size + 1), 8, 18);
  return (index - (size - 1) / 2) * spacing;
}

function bindingTo({ _el }: CanvasNode): Binding | null {
  return _el ? { elementId: _el.id, focus: 0, gap: BINDING_GAP } : null;
}

/** A shape takes an arrow along only when it names the arrow in turn. */
function bindAnchors(elements: readonly ElementRecord[], drawn: readonly ElementRecord[]): ElementRecord[] {
  const arrowsAt = new Map<string, BoundElement[]>();
  for (const arrow of drawn) {
    if (arrow.type !== 'arrow') continue;
    for (const { elementId } of [arrow.startBinding, arrow.endBinding].filter((end) => end !== null)) {
      arrowsAt.set(elementId, [...(arrowsAt.get(elementId) ?? []), { id: arrow.id, type: 'arrow' }]);
    }
  }
  return elements.map((element) => {
    const arrows = arrowsAt.get(element.id);
    return arrows ? { ...element, boundElements: [...(element.boundElements ?? []), ...arrows] } : element;
  });
}

function listNodes(node: CanvasNode): CanvasNode[] {
  return [node, ...node.children.flatMap(listNodes)];
}

function indexNodesById(nodes: readonly CanvasNode[]): Map<string, CanvasNode> {
  return new Map(nodes.flatMap((node) => (node.id ? [[node.id, node] as const] : [])));
}

function collectObstacleBoxes(nodes: readonly CanvasNode[]): Box[] {
  return nodes.flatMap((node) => (OPEN_CONTAINERS.has(node.type) ? [] : (nodeBox(node) ?? [])));
}

/** Nothing for a node that was not placed, such as the child of a leaf. */
function nodeBox({ _x, _y, _w, _wp, _h }: CanvasNode): Box | undefined {
  return _x === undefined || _y === undefined ? undefined : { x: _x, y: _y, w: _wp ?? _w, h: _h };
}
