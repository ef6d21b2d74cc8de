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

/** Lines with which both additions to one place begin or end are the same ones. */
function nameAdditions(above: number, earlier: readonly Line[], later: readonly Line[]): string[] {
  const write = (lines: readonly Line[]) =>
    lines.map(({ indent, content }) => [indent, ...Object.values(content)].join(''));
  const { head, tail } = countShared(write(earlier), write(later));
  return later.map((_, index) => {
    if (index < head) return `${above} ${index}`;
    const isShared = index >= later.length - tail;
    return isShared ? `${above} ${index - later.length + earlier.length}` : `${above} later ${index}`;
  });
}

function withNames(lines: readonly Line[], names: readonly Name[]): NamedLine[] {
  const named: NamedLine[] = [];
  for (const [index, { parent, blanks, indent, number, content, key }] of lines.entries()) {
    // Copies of whole records would take most of the time in a long text.
    named.push({ id: names[index] ?? '', parent: named[parent ?? -1], blanks, indent, number, content, key });
  }
  return named;
}
