import { withoutRepeats } from '../connectors/boxes';
import type { Point } from '../elements/types';
import { consecutivePairs } from '../lists';
import type { Vertex } from './layers';

/** The share of a side over which its ports spread. */
const PORT_SPREAD = 0.7;

type Chain = readonly Vertex[];

/** Where the layer of a vertex lies in the direction in which the layers follow each other. Nodes stand at its start. */
export type BandOf = (vertex: Vertex) => { readonly start: number; readonly end: number };

/** The orthogonal way of each chain, with x along the layers and y across them. It bends only between layers. */
export function routeChains(chains: readonly Chain[], bandOf: BandOf): Map<Chain, Point[]> {
  const exits = spreadPorts(chains, 0, 1);
  const entries = spreadPorts(chains, -1, -2);
  const route = (chain: Chain) =>
    consecutivePairs(chain).flatMap(([from, to]) => {
      const fromX = from.centre + (from.isLane ? 0 : (exits.get(chain) ?? 0));
      const toX = to.centre + (to.isLane ? 0 : (entries.get(chain) ?? 0));
      const isForward = from.layer < to.layer;
      const [upper, lower] = isForward ? [from, to] : [to, from];
      const upperY = upper.isLane ? bandOf(upper).end : bandOf(upper).start + upper.depth;
      const lowerY = bandOf(lower).start;
      const [fromY, toY] = isForward ? [upperY, lowerY] : [lowerY, upperY];
      const middle = (bandOf(upper).end + lowerY) / 2;
      return [
        { x: fromX, y: fromY },
        { x: fromX, y: middle },
        { x: toX, y: middle },
        { x: toX, y: toY },
      ];
    });
  return new Map(chains.map((chain) => [chain, withoutRepeats(route(chain))]));
}

/** How far from the middle of its side each chain meets the vertex at one of its ends. */
function spreadPorts(chains: readonly Chain[], endAt: number, neighbourAt: number): Map<Chain, number> {
  const byEnd = new Map<Vertex | undefined, Chain[]>();
  for (const chain of chains) {
    const sharing = byEnd.get(chain.at(endAt)) ?? [];
    byEnd.set(chain.at(endAt), sharing);
    sharing.push(chain);
  }

  const heading = (chain: Chain) => chain.at(neighbourAt)?.centre ?? 0;
  const offsets = new Map<Chain, number>();
  for (const [end, sharing] of byEnd) {
    if (!end || sharing.length === 1) continue;
    for (const [place, chain] of sharing.sort((one, other) => heading(one) - heading(other)).entries()) {
      offsets.set(chain, (place / (sharing.length - 1) - 0.5) * PORT_SPREAD * end.breadth);
    }
  }
  return offsets;
}
