import type { TextChange } from '../types/ai/conversation';

interface LineComparison {
  /** Those that go and those that come. */
  readonly changedLines: number;
  /** Each run of lines that differ is one change. Empty lines alone are none: there is nothing to see. */
  readonly changes: readonly TextChange[];
}

/** The place of one line in both texts. */
type Match = readonly [before: number, after: number];

/** A longer comparison would be felt. */
const MAX_PAIRS = 4_000_000;

/** What a rewrite does to a text, line by line. */
export function compareLines(before: string, after: string): LineComparison {
  const [old, fresh] = [before.split('\n'), after.split('\n')];
  const changes: TextChange[] = [];
  let changedLines = 0;
  let [oldAt, freshAt] = [0, 0];
  for (const [oldMatch, freshMatch] of [...matchLines(old, fresh), [old.length, fresh.length] as const]) {
    const [removed, added] = [old.slice(oldAt, oldMatch), fresh.slice(freshAt, freshMatch)];
    changedLines += removed.length + added.length;
    if ([...removed, ...added].some((line) => line.trim() !== '')) {
      changes.push({
        before: removed.join('\n'),
        after: added.join('\n'),
        contextBefore: old[oldAt - 1] ?? '',
        contextAfter: old[oldMatch] ?? '',
      });
    }
    [oldAt, freshAt] = [oldMatch + 1, freshMatch + 1];
  }
  return { changedLines, changes };
}

/** The lines that stay, in their order. */
function matchLines(old: readonly string[], fresh: readonly string[]): Match[] {
  const shorter = Math.min(old.length, fresh.length);
  let head = 0;
  while (head < shorter && old[head] === fresh[head]) head++;
  let tail = 0;
  while (head + tail < shorter && old.at(-1 - tail) === fresh.at(-1 - tail)) tail++;

  const middle = matchMiddle(old.slice(head, old.length - tail), fresh.slice(head, fresh.length - tail));
  return [
    ...Array.from({ length: head }, (_, at): Match => [at, at]),
    ...middle.map(([oldAt, freshAt]): Match => [head + oldAt, head + freshAt]),
    ...Array.from({ length: tail }, (_, at): Match => [old.length - tail + at, fresh.length - tail + at]),
  ];
}

function matchMiddle(old: readonly string[], fresh: readonly string[]): Match[] {
  if (old.length * fresh.length <= MAX_PAIRS) return matchMost(old, fresh);
  const anchors = matchUnique(old, fresh);
  // Polished from end to end: each paragraph stands beside its former one at least while none is added.
  if (anchors.length === 0) return old.flatMap((line, at) => (line === fresh[at] ? [[at, at]] : []));

  const matches: Match[] = [];
  let [oldAt, freshAt] = [0, 0];
  for (const [oldAnchor, freshAnchor] of [...anchors, [old.length, fresh.length] as const]) {
    for (const [oldLine, freshLine] of matchLines(
      old.slice(oldAt, oldAnchor),
      fresh.slice(freshAt, freshAnchor),
    ))
      matches.push([oldAt + oldLine, freshAt + freshLine]);
    if (oldAnchor < old.length) matches.push([oldAnchor, freshAnchor]);
    [oldAt, freshAt] = [oldAnchor + 1, freshAnchor + 1];
  }
  return matches;
}

/** Lines that stand only once in each text, as many as come in the same order in both. */
function matchUnique(old: readonly string[], fresh: readonly string[]): Match[] {
  interface Chain {
    readonly match: Match;
    readonly before?: Chain;
  }
  const freshPlaces = findUnique(fresh);
  /** For each length the chain that leaves most of the fresh text. */
  const chains: Chain[] = [];
  for (const [line, oldAt] of findUnique(old)) {
    const freshAt = freshPlaces.get(line);
    if (freshAt === undefined) continue;
    const found = chains.findLastIndex(({ match }) => match[1] < freshAt);
    chains[found + 1] = { match: [oldAt, freshAt], before: chains[found] };
  }
  const matches: Match[] = [];
  for (let chain = chains.at(-1); chain; chain = chain.before) matches.push(chain.match);
  return matches.reverse();
}

function findUnique(lines: readonly string[]): Map<string, number> {
  const places = new Map(lines.map((line, at) => [line, at]));
  lines.forEach((line, at) => {
    if (places.get(line) !== at) places.delete(line);
  });
  return places;
}

/** As many as can be matched at all. */
function matchMost(old: readonly string[], fresh: readonly string[]): Match[] {
  const width = fresh.length + 1;
  // How many of the lines from a place on, in both texts, can be matched.
  const counts = new Uint32Array((old.length + 1) * width);
  const count = (oldAt: number, freshAt: number) => counts[oldAt * width + freshAt] ?? 0;
  for (let oldAt = old.length - 1; oldAt >= 0; oldAt--) {
    for (let freshAt = fresh.length - 1; freshAt >= 0; freshAt--) {
      counts[oldAt * width + freshAt] =
        old[oldAt] === fresh[freshAt]
          ? count(oldAt + 1, freshAt + 1) + 1
          : Math.max(count(oldAt + 1, freshAt), count(oldAt, freshAt + 1));
    }
  }

  const matches: Match[] = [];
  let [oldAt, freshAt] = [0, 0];
  while (oldAt < old.length && freshAt < fresh.length) {
    if (old[oldAt] === fresh[freshAt]) matches.push([oldAt++, freshAt++]);
    // Of equal ways the one that keeps a paragraph beside the one that takes its place.
    else if (count(oldAt, freshAt + 1) >= count(oldAt + 1, freshAt)) freshAt++;
    else oldAt++;
  }
  return matches;
}
