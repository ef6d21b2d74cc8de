import { mapStates, type States } from '../states';
import { countShared, matchLines } from './matchLines';
import type { Line } from './readLines';

export type Name = number | string;

/** A line with a name that it has in all three texts. */
export interface NamedLine extends Omit<Line, 'parent'> {
  readonly id: Name;
  readonly parent: NamedLine | undefined;
}

export type NamedTexts = Required<States<readonly NamedLine[]>>;

/** Old lines are called by their numbers, new ones by the line that they were put behind. */
export function nameLines(texts: Required<States<readonly Line[]>>): NamedTexts {
  const keys = mapStates(texts, (lines) => lines.map(({ key }) => key));
  const [older, newer] = [matchLines(keys.base, keys.earlier), matchLines(keys.base, keys.later)];
  const known = groupAdditions(texts.earlier, older);
  return {
    base: withNames(texts.base, [...texts.base.keys()]),
    earlier: withNames(texts.earlier, nameAll(older, known, known)),
    later: withNames(texts.later, nameAll(newer, groupAdditions(texts.later, newer), known)),
  };
}

type Matches = readonly (number | undefined)[];
type Additions = ReadonlyMap<number, readonly Line[]>;

function groupAdditions(lines: readonly Line[], matches: Matches): Additions {
  const groups = new Map<number, Line[]>();
  let above = -1;
  for (const [index, line] of lines.entries()) {
    const match = matches[index];
    if (match !== undefined) above = match;
    else if (!groups.get(above)?.push(line)) groups.set(above, [line]);
  }
  return groups;
}

/** `known` are those of the earlier text. */
function nameAll(matches: Matches, additions: Additions, known: Additions): Name[] {
  const names = new Map(
    [...additions].map(([above, lines]) => [above, nameAdditions(above, known.get(above) ?? [], lines)]),
  );
  let above = -1;
  let count = 0;
  return matches.map((match) => {
    if (match === undefined) return names.get(above)?.[count++] ?? '';
    [above, count] = [match, 0];
    return match;
  });
}

/** Lines that both have added to one place get the names of the earlier ones. */
function nameAdditions(above: number, earlier: readonly Line[], later: readonly Line[]): string[] {
  const write = (lines: readonly Line[]) =>
    lines.map(({ indent, content }) => [indent, ...Object.values(content)].join(''));
  const known = pairAdditions(write(earlier), write(later));
  return later.map((_, index) => `${above} ${known.get(index) ?? `later ${index}`}`);
}

/** All of one addition where the other holds it, as after a joining that was not published, or else what both begin and end with. */
function pairAdditions(earlier: readonly string[], later: readonly string[]): ReadonlyMap<number, number> {
  const { head, tail } = countShared(earlier, later);
  const [inLater, inEarlier] = [findInOrder(earlier, later), findInOrder(later, earlier)];
  if (inLater) return new Map(inLater.map((place, index) => [place, index]));
  if (inEarlier) return new Map(inEarlier.map((place, index) => [index, place]));
  const shared = later.flatMap((_, index): [number, number][] => {
    if (index < head) return [[index, index]];
    return index >= later.length - tail ? [[index, index - later.length + earlier.length]] : [];
  });
  return new Map(shared);
}

/** Where the lines stand among the others. Nothing where one is missing. */
function findInOrder(lines: readonly string[], others: readonly string[]): number[] | undefined {
  const places: number[] = [];
  for (const line of lines) {
    const place = others.indexOf(line, (places.at(-1) ?? -1) + 1);
    if (place < 0) return undefined;
    places.push(place);
  }
  return places;
}

function withNames(lines: readonly Line[], names: readonly Name[]): NamedLine[] {
  const named: NamedLine[] = [];
  for (const [index, { parent, blanks, indent, number, content, key }] of lines.entries()) {
    // Copies of whole records would take most of the time in a long text.
    named.push({ id: names[index] ?? '', parent: named[parent ?? -1], blanks, indent, number, content, key });
  }
  return named;
}
