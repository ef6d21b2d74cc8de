import { compareLists, pairSingle } from '../../../../common/compareLists';

/** For each of the new pieces the old one that it was. */
export class Matches {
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

/** Where the old pieces stood, and where the new ones stand. */
export interface Change {
  readonly lines: readonly number[];
  readonly places: readonly number[];
}

/** How much a new piece has of an old one. */
export type Compare = (line: number, place: number) => number;

/** With more pairs, a stranger's text could hold up everybody else. */
const MOST_PAIRS = 100_000;

/** More than this part has to be the same, and more of what has gone elsewhere. */
export const LIKENESS: { readonly near: number; readonly far: number } = { near: 0.5, far: 0.75 };

export function matchAll(
  from: readonly string[],
  to: readonly string[],
  compare: Compare,
  { near, far }: typeof LIKENESS = LIKENESS,
): Matches {
  const matches = new Matches();
  const changes: Change[] = [];
  let [line, place] = [0, 0];
  for (const { start, end, newStart, newEnd } of compareLists(from, to)) {
    while (line < start) matches.add(place++, line++);
    changes.push({ lines: range(start, end), places: range(newStart, newEnd) });
    [line, place] = [end, newEnd];
  }
  while (line < from.length) matches.add(place++, line++);

  const everywhere = {
    lines: changes.flatMap((change) => change.lines),
    places: changes.flatMap((change) => change.places),
  };
  matchSame(from, to, everywhere, matches);
  let pairs = 0;
  for (const change of changes) {
    pairs += change.lines.length * change.places.length;
    if (pairs <= MOST_PAIRS) matchAlike(change, compare, near, matches);
  }
  matchAlike(everywhere, compare, far, matches);
  return matches;
}

/** Those that have gone from one part of a text to another. */
export function matchElsewhere(
  from: readonly string[],
  to: readonly string[],
  free: Change,
  compare: Compare,
  matches: Matches,
): void {
  matchSame(from, to, free, matches);
  matchAlike(free, compare, LIKENESS.far, matches);
}

/** What is gone from one place and stands at another, each time alone. */
function matchSame(
  from: readonly string[],
  to: readonly string[],
  { lines, places }: Change,
  matches: Matches,
): void {
  const pairs = pairSingle(
    lines.map((line) => from[line]),
    places.map((place) => to[place]),
  );
  for (const [index, line] of lines.entries()) {
    const place = places[pairs[index] ?? -1];
    if (place !== undefined) matches.add(place, line);
  }
}

/** The likest first. */
function matchAlike({ lines, places }: Change, compare: Compare, least: number, matches: Matches): void {
  const free = lines.filter((line) => !matches.isTaken(line));
  const open = places.filter((place) => matches.get(place) === undefined);
  if (free.length * open.length > MOST_PAIRS) return;
  const pairs: { place: number; line: number; likeness: number }[] = [];
  for (const place of open) {
    for (const line of free) {
      const likeness = compare(line, place);
      if (likeness > least) pairs.push({ place, line, likeness });
    }
  }
  for (const { place, line } of pairs.sort((one, other) => other.likeness - one.likeness)) {
    matches.add(place, line);
  }
}

function range(start: number, end: number): number[] {
  return Array.from({ length: end - start }, (_, index) => start + index);
}
