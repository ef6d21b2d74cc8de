import { finiteOrZero } from '../../../../common/elementBounds';
import type { Point } from '../elements/types';
import { largest, lineUp, smallest } from '../lists';
import { positionLayers, reduceCrossings } from './arrangeLayers';
import { assignLayers, createVertex, groupByLayer, threadLink, type Vertex } from './layers';
import { type BandOf, routeChains } from './routeChains';

interface GraphNode {
  readonly id: string;
  readonly w: number;
  readonly h: number;
}

interface GraphEdge {
  readonly from: string;
  readonly to: string;
}

export interface GraphOptions {
  /** "LR" puts the layers from left to right, anything else from top to bottom. */
  readonly direction?: string;
  readonly layerGap?: number;
  readonly nodeGap?: number;
  readonly laneWidth?: number;
}

interface GraphLayout {
  /** The top-left corner of each node. */
  readonly pos: ReadonlyMap<string, Point>;
  readonly width: number;
  readonly height: number;
  /** One for each edge; null for one that joins no two layers. */
  readonly routes: readonly (readonly Point[] | null)[];
}

export const LAYER_GAP = 72;

/** Arranges nodes in layers along their edges, and finds an orthogonal route for each edge. */
export function layoutLayeredGraph(
  nodes: readonly GraphNode[],
  edges: readonly GraphEdge[],
  { direction, layerGap = LAYER_GAP, nodeGap = 40, laneWidth = 18 }: GraphOptions = {},
): GraphLayout {
  if (nodes.length === 0) return { pos: new Map(), width: 0, height: 0, routes: [] };

  // Everything is worked out from top to bottom, and mirrored at the diagonal on the way in and out.
  const turn = ({ x, y }: Point): Point => (direction === 'LR' ? { x: y, y: x } : { x, y });
  const entries = nodes.map(({ id, w, h }) => {
    const size = turn({ x: Math.max(0, finiteOrZero(w)), y: Math.max(0, finiteOrZero(h)) });
    return [id, createVertex(size.x, size.y)] as const;
  });
  const vertices = entries.map(([, vertex]) => vertex);
  const chains = threadEdges(vertices, new Map(entries), edges, laneWidth);
  const threaded = chains.filter((chain) => chain !== null);

  const layers = groupByLayer([...vertices, ...threaded.flat().filter(({ isLane }) => isLane)]);
  reduceCrossings(layers);
  positionLayers(layers, nodeGap);
  // With the lanes: edges can pass outside of all nodes, and need room there.
  const all = layers.flat();
  const shift = smallest(all.map(leftEdge));
  for (const vertex of all) vertex.centre -= shift;

  const bandOf = bandLayers(layers, layerGap);
  const routes = routeChains(threaded, bandOf);
  const extent = turn({
    x: largest(all.map((vertex) => leftEdge(vertex) + vertex.breadth)),
    y: largest(vertices.map((vertex) => bandOf(vertex).end)),
  });
  return {
    pos: new Map(entries.map(([id, vertex]) => [id, turn({ x: leftEdge(vertex), y: bandOf(vertex).start })])),
    width: extent.x,
    height: extent.y,
    routes: chains.map((chain) => (chain && routes.get(chain)?.map(turn)) ?? null),
  };
}

function threadEdges(
  vertices: readonly Vertex[],
  byId: ReadonlyMap<string, Vertex>,
  edges: readonly GraphEdge[],
  laneWidth: number,
): (Vertex[] | null)[] {
  const links = edges.map((edge) => {
    const [from, to] = [byId.get(edge.from), byId.get(edge.to)];
    return from && to && from !== to ? { from, to } : null;
  });
  assignLayers(
    vertices,
    links.filter((link) => link !== null),
  );
  return links.map((link) =>
    link && link.from.layer !== link.to.layer ? threadLink(link, laneWidth) : null,
  );
}

/** Each layer is as deep as its deepest node. */
function bandLayers(layers: readonly Vertex[][], layerGap: number): BandOf {
  const depths = layers.map((layer) => largest(layer.map(({ depth }) => depth)));
  const bands = lineUp(depths, (depth) => depth, 0, layerGap);
  return ({ layer }) => {
    const [depth, start] = bands[layer] ?? [0, 0];
    return { start, end: start + depth };
  };
}

function leftEdge({ centre, breadth }: Vertex): number {
  return centre - breadth / 2;
}
