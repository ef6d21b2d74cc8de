import { mapStates } from '../states';
import { takeChange } from '../takeChange';
import type { JoinedLine } from './joinContents';
import type { Line, Name, Texts } from './line';

export interface PlacedLine extends Pick<JoinedLine, 'id' | 'contents'>, Pick<Line, 'indent'> {
  /** The item that it belongs to. */
  readonly parent: Name | undefined;
}

/** Puts the lines of a joined text below the items that they belong to, or the next outer one that is left. */
export function placeLines(joined: readonly JoinedLine[], texts: Texts): PlacedLine[] {
  const known = mapStates(texts, (lines) => new Map(lines.map((line) => [line.id, line])));
  const parents = new Map<Name, Name | undefined>(joined.map(({ id }) => [id, undefined]));
  const isBelow = (id: Name | undefined, other: Name): boolean => {
    for (let next = id; next !== undefined; next = parents.get(next)) if (next === other) return true;
    return false;
  };
  const families = new Map<Name | undefined, PlacedLine[]>();
  for (const { id, contents } of joined) {
    const own = takeChange(
      mapStates(known, (lines) => lines.get(id)),
      describePlace,
    );
    let parent = own?.parent;
    // Each side can have put one of two items below the other.
    while (parent && (!parents.has(parent.id) || isBelow(parent.id, id))) parent = parent.parent;
    parents.set(id, parent?.id);
    const placed = { id, contents, parent: parent?.id, indent: own ? own.indent : '' };
    if (!families.get(parent?.id)?.push(placed)) families.set(parent?.id, [placed]);
  }
  const lines: PlacedLine[] = [];
  const addFamily = (parent: Name | undefined) => {
    for (const line of families.get(parent) ?? []) {
      lines.push(line);
      addFamily(line.id);
    }
  };
  addFamily(undefined);
  return lines;
}

function describePlace({ parent, indent }: Line): string {
  return `${parent?.id} ${indent}`;
}
