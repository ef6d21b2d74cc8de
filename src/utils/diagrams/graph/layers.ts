import { consecutivePairs } from '../lists';

/** A node of the graph, or the lane that a long edge takes up in a layer which it crosses. */
export interface Vertex {
  /** Its extent along its layer. */
  readonly breadth: number;
  /** Its extent in the direction in which the layers follow each other. */
  readonly depth: number;
  readonly isLane: boolean;
  /** Its neighbours in the layer before and after, once for each edge. */
  readonly upper: Vertex[];
  readonly lower: Vertex[];
  layer: number;
  /** Its place in the order of its layer. */
  index: number;
  centre: number;
}

interface Link {
  readonly from: Vertex;
  readonly to: Vertex;
}

export function createVertex(breadth: number, depth: number): Vertex {
  return { breadth, depth, isLane: false, upper: [], lower: [], layer: 0, index: 0, centre: 0 };
}

/** Puts each vertex one layer below the longest path to it. Links that close a circle do not count. */
export function assignLayers(vertices: readonly Vertex[], links: readonly Link[]): void {
  const targets = new Map<Vertex, Vertex[]>(vertices.map((vertex) => [vertex, []]));
  for (const { from, to } of links) targets.get(from)?.push(to);

  const forward = new Map<Vertex, Vertex[]>();
  const path = new Set<Vertex>();
  const finished: Vertex[] = [];
  const visit = (vertex: Vertex) => {
    if (forward.has(vertex)) return;
    path.add(vertex);
    const ahead = (targets.get(vertex) ?? []).filter((target) => !path.has(target));
    forward.set(vertex, ahead);
    ahead.forEach(visit);
    path.delete(vertex);
    finished.push(vertex);
  };
  vertices.forEach(visit);

  // A search finishes a vertex after all that it leads to, so backwards each comes after its sources.
  for (const vertex of finished.toReversed()) {
    for (const target of forward.get(vertex) ?? []) target.layer = Math.max(target.layer, vertex.layer + 1);
  }
}

/** The way of a link from its source to its target, with a lane in each layer between them. */
export function threadLink({ from, to }: Link, laneWidth: number): Vertex[] {
  const step = Math.sign(to.layer - from.layer);
  const lanes = Array.from({ length: Math.abs(to.layer - from.layer) - 1 }, (_, passed) => ({
    ...createVertex(laneWidth, 0),
    isLane: true,
    layer: from.layer + step * (passed + 1),
  }));
  const chain = [from, ...lanes, to];
  for (const [upper, lower] of consecutivePairs(step > 0 ? chain : chain.toReversed())) {
    upper.lower.push(lower);
    lower.upper.push(upper);
  }
  return chain;
}

export function groupByLayer(vertices: readonly Vertex[]): Vertex[][] {
  const layers: Vertex[][] = [];
  for (const vertex of vertices) {
    const layer = layers[vertex.layer] ?? [];
    layers[vertex.layer] = layer;
    vertex.index = layer.push(vertex) - 1;
  }
  return layers;
}
