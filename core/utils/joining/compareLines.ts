import { diffIndices } from 'node-diff3';

/** Lines that stand in place of `length` others from `start` on. */
export interface Difference {
  readonly start: number;
  readonly length: number;
  readonly content: readonly string[];
}

interface Pair {
  readonly from: number;
  readonly to: number;
}

type Names = readonly (string | null)[];

/** The full comparison is the best one. With more pairs of lines it takes seconds, minutes where many lines are equal. */
const MOST_PAIRS = 250_000;

/** Long texts are divided at lines that both have once, or else at the first, second or tenth of many equal ones. */
const WAYS_TO_DIVIDE = [nameSingleLines, countLines] as const;

/** What makes one text of the other. A stranger's text must not hold up everybody else. */
export function compareLines(from: readonly string[], to: readonly string[]): Difference[] {
  const { head, tail } = countShared(from, to);
  const differences = compareRest(from.slice(head, from.length - tail), to.slice(head, to.length - tail), 0);
  return differences.map((difference, index) => {
    const next = differences[index + 1];
    return slideDown(
      { ...difference, start: head + difference.start },
      from,
      next ? head + next.start : from.length,
    );
  });
}

/** Where the same lines stand above and below, what is new or gone can begin with either. It has to be so in each comparison. */
function slideDown({ start, length, content }: Difference, from: readonly string[], end: number): Difference {
  const moving = length === 0 ? content : content.length === 0 ? from.slice(start, start + length) : [];
  let steps = 0;
  while (start + length + steps < end && from[start + length + steps] === moving[steps % moving.length])
    steps++;
  const turn = steps % (content.length || 1);
  return { start: start + steps, length, content: [...content.slice(turn), ...content.slice(0, turn)] };
}

/** With how many equal lines both begin, and with how many of the others they end. Nobody has to compare these. */
export function countShared(first: readonly string[], second: readonly string[]) {
  const most = Math.min(first.length, second.length);
  let [head, tail] = [0, 0];
  while (head < most && first[head] === second[head]) head++;
  while (tail < most - head && first.at(-1 - tail) === second.at(-1 - tail)) tail++;
  return { head, tail };
}

function compareRest(from: readonly string[], to: readonly string[], divided: number): Difference[] {
  if (from.length === 0 && to.length === 0) return [];
  if (from.length * to.length <= MOST_PAIRS) {
    return diffIndices([...from], [...to]).map(({ buffer1: [start, length], buffer2Content: content }) => ({
      start,
      length,
      content,
    }));
  }
  const nameLines = WAYS_TO_DIVIDE[divided];
  if (!nameLines) return [{ start: 0, length: from.length, content: to }];

  const differences: Difference[] = [];
  let last: Pair = { from: -1, to: -1 };
  const end: Pair = { from: from.length, to: to.length };
  for (const pair of [...findOrder(pairLines(nameLines(from), nameLines(to))), end]) {
    const first = last.from + 1;
    const between = compareRest(from.slice(first, pair.from), to.slice(last.to + 1, pair.to), divided + 1);
    for (const difference of between) differences.push({ ...difference, start: first + difference.start });
    last = pair;
  }
  return differences;
}

export function nameSingleLines(lines: readonly string[]): Names {
  const counts = new Map<string, number>();
  for (const line of lines) counts.set(line, (counts.get(line) ?? 0) + 1);
  return lines.map((line) => (counts.get(line) === 1 ? line : null));
}

export function countLines(lines: readonly string[]): string[] {
  const counts = new Map<string, number>();
  return lines.map((line) => {
    const count = (counts.get(line) ?? 0) + 1;
    counts.set(line, count);
    return `${count} ${line}`;
  });
}

export function pairLines<Name>(from: readonly Name[], to: readonly Name[]): Pair[] {
  const places = new Map(to.map((name, index) => [name, index]));
  return from.flatMap((name, index) => {
    const place = name === null ? undefined : places.get(name);
    return place === undefined ? [] : [{ from: index, to: place }];
  });
}

interface Run extends Pair {
  readonly before?: Run;
}

/** What stands elsewhere among the others than it did. As few as can be. */
export function findMoved<Name>(from: readonly Name[], to: readonly Name[]): Set<Name> {
  const pairs = pairLines(to, from);
  const standing = new Set(findOrder(pairs).map((pair) => pair.from));
  return new Set(
    pairs.flatMap((pair) => (standing.has(pair.from) ? [] : to.slice(pair.from, pair.from + 1))),
  );
}

/** As many of the pairs as stand in the same order on both sides. */
function findOrder(pairs: readonly Pair[]): Pair[] {
  // For each length, the run that ends earliest: the next pair can follow all that end before it.
  const runs: Run[] = [];
  for (const pair of pairs) {
    let [low, high] = [0, runs.length];
    while (low < high) {
      const middle = Math.floor((low + high) / 2);
      if ((runs[middle]?.to ?? 0) < pair.to) low = middle + 1;
      else high = middle;
    }
    runs[low] = { ...pair, before: runs[low - 1] };
  }
  const order: Pair[] = [];
  for (let run = runs.at(-1); run; run = run.before) order.push(run);
  return order.reverse();
}
