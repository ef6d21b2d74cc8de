import { sum } from '../lists';
import type { Vertex } from './layers';

const ORDER_PASSES = 4;
const ALIGN_PASSES = 3;

type Side = 'upper' | 'lower';

/** Sorts each layer after its neighbours, down the graph and up again, so that fewer edges cross. */
export function reduceCrossings(layers: readonly Vertex[][]): void {
  for (let pass = 0; pass < ORDER_PASSES; pass++) {
    for (const layer of layers.slice(1)) sortLayer(layer, 'upper');
    for (const layer of layers.slice(0, -1).reverse()) sortLayer(layer, 'lower');
  }
}

/** Gives each vertex its centre: over its neighbours, as far as the one before it leaves room. */
export function positionLayers(layers: readonly Vertex[][], nodeGap: number): void {
  for (const layer of layers) spreadLayer(layer, nodeGap, ({ breadth }) => breadth / 2);
  for (let pass = 0; pass < ALIGN_PASSES; pass++) {
    for (const side of ['upper', 'lower'] as const) {
      for (const layer of layers) spreadLayer(layer, nodeGap, (vertex) => meanOf(vertex, side, 'centre'));
    }
  }
}

function sortLayer(layer: Vertex[], side: Side): void {
  const keyed = layer.map((vertex) => ({ vertex, key: meanOf(vertex, side, 'index') }));
  for (const [index, { vertex }] of keyed.sort((one, other) => one.key - other.key).entries()) {
    vertex.index = index;
    layer[index] = vertex;
  }
}

function spreadLayer(layer: readonly Vertex[], nodeGap: number, wanted: (vertex: Vertex) => number): void {
  let free = -Infinity;
  for (const vertex of layer) {
    vertex.centre = Math.max(wanted(vertex), free + vertex.breadth / 2);
    free = vertex.centre + vertex.breadth / 2 + nodeGap;
  }
}

/** The mean among the neighbours on one side; without any, the vertex's own value. */
function meanOf(vertex: Vertex, side: Side, field: 'index' | 'centre'): number {
  const neighbours = vertex[side];
  if (neighbours.length === 0) return vertex[field];
  return sum(neighbours.map((neighbour) => neighbour[field])) / neighbours.length;
}
