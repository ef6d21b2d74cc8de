import { compareLines, type Difference, nameSingleLines, pairLines } from '../compareLines';

type Matched = readonly (number | undefined)[];

/** For each of the new lines the old one that it was, or that stood in its place. Nothing where it was added. */
export function matchLines(from: readonly string[], to: readonly string[]): Matched {
  const { matches, changes } = compareWhole(from, to);
  for (const change of changes) matchReplaced(change, matches);
  return to.map((_, place) => matches.get(place));
}

/** The same without those that have nothing in common but their place. */
export function matchAlike(from: readonly string[], to: readonly string[]): Matched {
  const { matches } = compareWhole(from, to);
  return to.map((_, place) => matches.get(place));
}

function compareWhole(from: readonly string[], to: readonly string[]) {
  const matches = new Matches();
  const changes: Change[] = [];
  let [line, place] = [0, 0];
  for (const { start, length, content } of findDifferences(from, to)) {
    while (line < start) matches.add(place++, line++);
    changes.push({ lines: range(start, length), places: range(place, content.length) });
    line += length;
    place += content.length;
  }
  while (line < from.length) matches.add(place++, line++);

  const everywhere = {
    lines: changes.flatMap((change) => change.lines),
    places: changes.flatMap((change) => change.places),
  };
  matchMoved(from, to, everywhere, matches);
  let pairs = 0;
  for (const change of [...changes, everywhere]) {
    pairs += change.lines.length * change.places.length;
    const leastLikeness = change === everywhere ? 0.75 : LIKENESS;
    if (pairs <= MOST_PAIRS) matchReworded(from, to, change, leastLikeness, matches);
  }
  return { matches, changes };
}

/** Where the old lines stood, and where the new ones stand. */
interface Change {
  readonly lines: readonly number[];
  readonly places: readonly number[];
}

class Matches {
  private readonly lines: (number | undefined)[] = [];
  private readonly taken: (true | undefined)[] = [];

  get(place: number): number | undefined {
    return this.lines[place];
  }

  isTaken(line: number): boolean {
    return this.taken[line] === true;
  }

  /** Unless one of the two has found its match. */
  add(place: number, line: number): void {
    if (this.lines[place] !== undefined || this.taken[line]) return;
    this.lines[place] = line;
    this.taken[line] = true;
  }
}

/** What both texts begin and end with needs no comparison. */
function findDifferences(from: readonly string[], to: readonly string[]): Difference[] {
  const { head, tail } = countShared(from, to);
  const differences = compareLines(from.slice(head, from.length - tail), to.slice(head, to.length - tail));
  return differences.map((difference) => ({ ...difference, start: head + difference.start }));
}

/** With how many equal lines both begin, and with how many of the others they end. */
export function countShared(first: readonly string[], second: readonly string[]) {
  const most = Math.min(first.length, second.length);
  let [head, tail] = [0, 0];
  while (head < most && first[head] === second[head]) head++;
  while (tail < most - head && first.at(-1 - tail) === second.at(-1 - tail)) tail++;
  return { head, tail };
}

/** A line that is gone from one place and stands at another, each time alone. */
function matchMoved(
  from: readonly string[],
  to: readonly string[],
  { lines, places }: Change,
  matches: Matches,
): void {
  const nameAt = (texts: readonly string[], indices: readonly number[]) =>
    nameSingleLines(indices.map((index) => texts[index] ?? ''));
  for (const pair of pairLines(nameAt(from, lines), nameAt(to, places))) {
    matches.add(places[pair.to] ?? -1, lines[pair.from] ?? -1);
  }
}

/** With more pairs of lines, a stranger's text could hold up everybody else. */
const MOST_PAIRS = 100_000;
const MOST_WORDS = 50;

/** More than this part of the words of two lines has to be the same. */
const LIKENESS = 0.5;

/** Lines that still have most of their words, the likest first. */
function matchReworded(
  from: readonly string[],
  to: readonly string[],
  { lines, places }: Change,
  leastLikeness: number,
  matches: Matches,
): void {
  const old = lines
    .filter((line) => !matches.isTaken(line))
    .map((line) => ({ line, words: findWords(from[line]) }));
  const pairs = places.flatMap((place) => {
    if (matches.get(place) !== undefined) return [];
    const own = findWords(to[place]);
    return old.map(({ line, words }) => ({ place, line, likeness: compareWords(words, own) }));
  });
  const alike = pairs.filter(({ likeness }) => likeness > leastLikeness);
  for (const { place, line } of alike.sort((one, other) => other.likeness - one.likeness)) {
    matches.add(place, line);
  }
}

export function areAlike(first: string, second: string): boolean {
  return compareWords(findWords(first), findWords(second)) > LIKENESS;
}

/** Chinese has no blanks between its words. */
function findWords(line = ''): ReadonlySet<string> {
  const words = line.slice(0, 10 * MOST_WORDS).match(/\p{Script=Han}|[^\p{Script=Han}\P{L}]+|\p{N}+/gu) ?? [];
  return new Set(words.slice(0, MOST_WORDS));
}

function compareWords(first: ReadonlySet<string>, second: ReadonlySet<string>): number {
  let shared = 0;
  for (const word of first) if (second.has(word)) shared++;
  return (2 * shared) / (first.size + second.size || 1);
}

/** What stands in the place of a line has replaced it. */
function matchReplaced({ lines, places }: Change, matches: Matches): void {
  const [first = 0, last = -1] = [lines[0], lines.at(-1)];
  for (const place of places) {
    const line = place === places[0] ? first : (matches.get(place - 1) ?? last) + 1;
    if (line >= first && line <= last) matches.add(place, line);
  }
}

function range(start: number, length: number): number[] {
  return Array.from({ length }, (_, index) => start + index);
}
