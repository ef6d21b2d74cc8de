import type { Line, Name } from './line';
import { beginsSection } from './parts';

/**
 * Between two old lines stands first what goes on with the part of the upper one, then other text, then what begins a section of
 * its own, and at last what the part of the lower one now begins with.
 */
export const SLOTS = ['inside', 'behind', 'section', 'above'] as const;

interface Written {
  readonly line: Line;
  /** The old line below which its writer has put it, or -1. */
  readonly below: number;
  /** Whether the next old one is a text that its writer has deleted. */
  readonly isInstead: boolean;
}

/** A line that one side has written. */
export interface Addition extends Written {
  readonly slot: (typeof SLOTS)[number];
}

export type Additions = ReadonlyMap<Name | undefined, readonly Addition[]>;

/** By the line of `order` above them, or nothing for the beginning. These are the old lines that stay. */
export function placeAdditions(
  lines: readonly Line[],
  base: readonly Line[],
  order: readonly Name[],
  places: ReadonlyMap<Name, number>,
  own: ReadonlyMap<Name, Line> = new Map(),
): Additions {
  const placed = new Map<Name | undefined, Addition[]>();
  const add = (above: Name | undefined, slot: Addition['slot'], written: readonly Written[]) => {
    const additions = placed.get(above) ?? [];
    for (const one of written) additions.push({ ...one, slot });
    if (additions.length > 0) placed.set(above, additions);
  };
  /** The parts of which a line that stays has been seen. */
  const begun = new Set<number>();
  /** New items that go on with a part. What stands below them belongs to them. */
  const inside = new Set<Line | undefined>();
  let above: Name | undefined;
  let below = -1;
  let run: Written[] = [];
  const write = (line: Line): Written => {
    const next = base[below + 1];
    return { line, below, isInstead: next?.key !== '' && next?.content.marker === '' && !own.has(next.id) };
  };
  for (const line of lines) {
    const { id, part } = line;
    const place = places.get(id);
    if (typeof id === 'string') {
      if (begun.has(part) || inside.has(line.parent)) {
        add(above, 'inside', [write(line)]);
        inside.add(line);
      } else run.push(write(line));
    } else if (place !== undefined) {
      if (run.at(-1)?.line.part === part) add(order[place - 1], 'above', run);
      else if (run.length > 0) {
        const end = above === undefined ? undefined : findEnd(places.get(above) ?? 0, order, own, base);
        const section = findSection(run);
        add(end, 'behind', run.slice(0, section));
        add(end, 'section', run.slice(section));
      }
      run = [];
      begun.add(part);
      above = id;
    }
    if (typeof id === 'number') below = id;
  }
  return placed;
}

/** The end of a part, with what only the other side still has of it. */
function findEnd(place: number, order: readonly Name[], own: ReadonlyMap<Name, Line>, base: readonly Line[]) {
  const lineAt = (index: number) => base[Number(order[index])];
  let end = place;
  for (let next = lineAt(end + 1); next && !own.has(next.id); next = lineAt(end + 1)) {
    if (next.part !== lineAt(place)?.part && !next.parent) break;
    end += 1;
  }
  return order[end];
}

/** A number below text also begins one. */
function findSection(run: readonly Written[]): number {
  if (run[0]?.line.number) return 0;
  const section = run.findIndex(({ line }) => beginsSection(line));
  return section < 0 ? run.length : section;
}
