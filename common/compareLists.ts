/** Entries of one list that stand in place of others. */
export interface Difference {
  readonly start: number;
  readonly end: number;
  readonly newStart: number;
  readonly newEnd: number;
}

/** The full comparison is the best one. With more pairs it would be felt, and a stranger's text must not hold up everybody else. */
const MOST_PAIRS = 250_000;

/** Longer lists are divided at what both have once, or else at the first, second or tenth of many equal ones. */
const WAYS_TO_DIVIDE = [pairSingle, pairInTurn] as const;

/** What makes one list of the other. */
export function compareLists(from: readonly string[], to: readonly string[]): Difference[] {
  const matches = [...matchLists(from, to, 0), to.length];
  const differences: Difference[] = [];
  let [start, newStart] = [0, 0];
  for (const [end, newEnd] of matches.entries()) {
    if (newEnd < 0) continue;
    if (end > start || newEnd > newStart) differences.push({ start, end, newStart, newEnd });
    [start, newStart] = [end + 1, newEnd + 1];
  }
  return differences.map((difference, index) =>
    slideDown(difference, from, to, differences[index + 1]?.start ?? from.length),
  );
}

/** Where the same entries stand above and below, what is new or gone can begin with either. It has to be so in each comparison. */
function slideDown(difference: Difference, from: readonly string[], to: readonly string[], last: number) {
  let { start, end, newStart, newEnd } = difference;
  const isOneSided = start === end || newStart === newEnd;
  while (isOneSided && end < last && from[start] === to[newStart]) {
    [start, end, newStart, newEnd] = [start + 1, end + 1, newStart + 1, newEnd + 1];
  }
  return { start, end, newStart, newEnd };
}

/** With how many equal entries both begin, and with how many of the others they end. */
export function countShared(first: readonly string[], second: readonly string[]) {
  const most = Math.min(first.length, second.length);
  let [head, tail] = [0, 0];
  while (head < most && first[head] === second[head]) head++;
  while (tail < most - head && first[first.length - 1 - tail] === second[second.length - 1 - tail]) tail++;
  return { head, tail };
}

/** For each entry its place in the other list, or -1. */
function matchLists(from: readonly string[], to: readonly string[], divided: number): number[] {
  const { head, tail } = countShared(from, to);
  const [old, own] = [from.slice(head, from.length - tail), to.slice(head, to.length - tail)];
  const isShort = old.length * own.length <= MOST_PAIRS;
  const matches = isShort ? matchMost(old, own) : divide(old, own, divided);
  return from.map((_, index) => {
    if (index < head) return index;
    if (index >= from.length - tail) return index - from.length + to.length;
    const match = matches[index - head] ?? -1;
    return match < 0 ? -1 : head + match;
  });
}

function divide(from: readonly string[], to: readonly string[], divided: number): number[] {
  const matches = from.map(() => -1);
  const places = WAYS_TO_DIVIDE[divided]?.(from, to);
  if (!places) return matches;
  let [start, newStart] = [0, 0];
  for (const end of [...findOrder(places), from.length]) {
    const newEnd = places[end] ?? to.length;
    if (end > start && newEnd > newStart) {
      const between = matchLists(from.slice(start, end), to.slice(newStart, newEnd), divided + 1);
      for (const [index, match] of between.entries())
        if (match >= 0) matches[start + index] = newStart + match;
    }
    if (end < from.length) matches[end] = newEnd;
    [start, newStart] = [end + 1, newEnd + 1];
  }
  return matches;
}

/** As many as can be matched at all. */
function matchMost(from: readonly string[], to: readonly string[]): number[] {
  const width = to.length + 1;
  /** How many can be matched from two places on. */
  const counts = new Uint16Array((from.length + 1) * width);
  for (let index = from.length - 1; index >= 0; index--) {
    for (let place = to.length - 1, at = index * width + place; place >= 0; place--, at--) {
      const [below, beside] = [counts[at + width] ?? 0, counts[at + 1] ?? 0];
      counts[at] = from[index] === to[place] ? (counts[at + width + 1] ?? 0) + 1 : Math.max(below, beside);
    }
  }
  const matches = from.map(() => -1);
  let [index, place] = [0, 0];
  while (index < from.length && place < to.length) {
    const at = index * width + place;
    if (from[index] === to[place]) matches[index++] = place++;
    else if ((counts[at + 1] ?? 0) >= (counts[at + width] ?? 0)) place++;
    else index++;
  }
  return matches;
}

/** For each entry its place in the other list, where both have it once, or else -1. */
export function pairSingle<Entry>(from: readonly Entry[], to: readonly Entry[]): number[] {
  const [places, newPlaces] = [findSingle(from), findSingle(to)];
  return from.map((entry, place) => (places.get(entry) === place ? (newPlaces.get(entry) ?? -1) : -1));
}

function findSingle<Entry>(entries: readonly Entry[]): ReadonlyMap<Entry, number> {
  const places = new Map<Entry, number>();
  for (const [place, entry] of entries.entries()) places.set(entry, places.has(entry) ? -1 : place);
  return places;
}

function pairInTurn(from: readonly string[], to: readonly string[]): number[] {
  const next = new Map<string, number>();
  const followers = to.map(() => -1);
  for (let place = to.length - 1; place >= 0; place--) {
    followers[place] = next.get(to[place] ?? '') ?? -1;
    next.set(to[place] ?? '', place);
  }
  return from.map((entry) => {
    const place = next.get(entry) ?? -1;
    if (place >= 0) next.set(entry, followers[place] ?? -1);
    return place;
  });
}

/** Which of the places come one after another, as many as can be. */
export function findOrder(places: readonly number[]): number[] {
  /** For each length, the run that ends earliest: the next place can follow all that end before it. */
  const ends: number[] = [];
  const before: number[] = [];
  for (const [index, place] of places.entries()) {
    if (place < 0) continue;
    let [low, high] = [0, ends.length];
    if (high > 0 && (places[ends[high - 1] ?? 0] ?? 0) < place) low = high;
    while (low < high) {
      const middle = (low + high) >> 1;
      if ((places[ends[middle] ?? 0] ?? 0) < place) low = middle + 1;
      else high = middle;
    }
    before[index] = ends[low - 1] ?? -1;
    ends[low] = index;
  }
  const order: number[] = [];
  for (let index = ends.at(-1) ?? -1; index >= 0; index = before[index] ?? -1) order.push(index);
  return order.reverse();
}
