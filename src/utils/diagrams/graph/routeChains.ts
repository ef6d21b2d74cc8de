import { withoutRepeats } from '../connectors/boxes';
import type { Point } from '../elements/types';
import { consecutivePairs, groupBy } from '../lists';
import type { Vertex } from './layers';

/** The share of a side over which its ports spread. */
const PORT_SPREAD = 0.7;

type Chain = readonly Vertex[];

/** Where the layer of a vertex lies in the direction in which the layers follow each other. Nodes stand at its start. */
export type BandOf = (vertex: Vertex) => { readonly start: number; readonly end: number };

/** A part of a chain, from one layer to the next or back. */
interface Step {
  readonly chain: Chain;
  readonly from: Point;
  readonly to: Point;
  readonly upper: Vertex;
  readonly lower: Vertex;
}

/** The orthogonal way of each chain, with x along the layers and y across them. It bends only between layers. */
export function routeChains(chains: readonly Chain[], bandOf: BandOf): Map<Chain, Point[]> {
  const offsetOf = spreadPorts(chains);
  const steps = chains.flatMap((chain) =>
    consecutivePairs(chain).map(([from, to]): Step => {
      const [upper, lower] = from.layer < to.layer ? [from, to] : [to, from];
      const upperY = upper.isLane ? bandOf(upper).end : bandOf(upper).start + upper.depth;
      const toPoint = (vertex: Vertex) => ({
        x: vertex.centre + offsetOf(chain, vertex),
        y: vertex === upper ? upperY : bandOf(lower).start,
      });
      return { chain, from: toPoint(from), to: toPoint(to), upper, lower };
    }),
  );
  const heights = new Map(
    groupBy(steps, ({ upper }) => upper.layer).flatMap((gap) => spreadBends(gap, bandOf)),
  );
  const toPoints = (step: Step) => {
    const y = heights.get(step) ?? 0;
    return [step.from, { x: step.from.x, y }, { x: step.to.x, y }, step.to];
  };
  const ways = groupBy(steps, ({ chain }) => chain);
  return new Map(
    ways.flatMap((way) => (way[0] ? [[way[0].chain, withoutRepeats(way.flatMap(toPoints))]] : [])),
  );
}

/** The height of each bend between two layers. Chains lie on one line there only if they have an end in common. */
function spreadBends(gap: readonly Step[], bandOf: BandOf): (readonly [Step, number])[] {
  const tracks: Step[][] = [];
  const tracked = gap.map((step) => {
    const free = tracks.findIndex((track) => track.every((other) => canShare(step, other)));
    const index = free < 0 ? tracks.push([]) - 1 : free;
    tracks[index]?.push(step);
    return [step, index] as const;
  });
  return tracked.map(([step, index]) => {
    const start = bandOf(step.upper).end;
    return [step, start + ((bandOf(step.lower).start - start) * (index + 1)) / (tracks.length + 1)];
  });
}

function canShare(one: Step, other: Step): boolean {
  if (one.chain[0] === other.chain[0] || one.chain.at(-1) === other.chain.at(-1)) return true;
  return isBefore(one, other) || isBefore(other, one);
}

function isBefore(one: Step, other: Step): boolean {
  return Math.max(one.from.x, one.to.x) < Math.min(other.from.x, other.to.x);
}

/** How far from the middle of its side each chain meets the vertex at one of its ends. Ways back share the sides. */
function spreadPorts(chains: readonly Chain[]): (chain: Chain, vertex: Vertex) => number {
  const ends = chains.flatMap((chain) =>
    [chain, chain.toReversed()].flatMap(([vertex, next]) =>
      vertex && next ? [{ chain, vertex, next }] : [],
    ),
  );
  const offsets = new Map<Chain, Map<Vertex, number>>(chains.map((chain) => [chain, new Map()]));
  for (const around of groupBy(ends, ({ vertex }) => vertex)) {
    for (const side of groupBy(around, ({ vertex, next }) => next.layer > vertex.layer)) {
      if (side.length === 1) continue;
      for (const [place, { chain, vertex }] of side.sort((a, b) => a.next.centre - b.next.centre).entries()) {
        offsets.get(chain)?.set(vertex, (place / (side.length - 1) - 0.5) * PORT_SPREAD * vertex.breadth);
      }
    }
  }
  return (chain, vertex) => offsets.get(chain)?.get(vertex) ?? 0;
}
