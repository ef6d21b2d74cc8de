import { isRecord } from '../../../common/isRecord';
import { jsonOrNothing } from '../jsonOrNothing';
import { joinFields, joinLists } from './joinFields';
import { joinTexts } from './joinTexts';
import type { States } from './states';

/**
 * Joins two changes of a value of unknown shape: a record field by field, a list entry by entry, a longer text line by line.
 * Of anything else the later one counts.
 */
export function joinValues({ base, earlier, later }: States<unknown>): unknown {
  if (isRecord(earlier) && isRecord(later)) {
    const join = (states: States<NonNullable<unknown>>) => joinValues(states) ?? states.later;
    const rules = Object.fromEntries(Object.keys({ ...earlier, ...later }).map((name) => [name, join]));
    return joinFields({ base: isRecord(base) ? base : undefined, earlier, later }, rules);
  }
  if (Array.isArray(earlier) && Array.isArray(later)) {
    return joinEntries({ base: Array.isArray(base) ? base : undefined, earlier, later });
  }
  if (typeof earlier === 'string' && typeof later === 'string') {
    return joinStrings({ base: typeof base === 'string' ? base : undefined, earlier, later });
  }
  return later;
}

function joinStrings({ base, earlier, later }: States<string>): string {
  const [older, newer] = [earlier, later].map(jsonOrNothing);
  const isStructure = [older, newer].every((value) => typeof value === 'object' && value !== null);
  if (isStructure) {
    return JSON.stringify(joinValues({ base: jsonOrNothing(base ?? ''), earlier: older, later: newer }));
  }
  return `${earlier}${later}`.includes('\n') ? joinTexts({ base, earlier, later }) : later;
}

type Named = readonly [name: string, entry: unknown];

function joinEntries({ base, earlier, later }: States<readonly unknown[]>): unknown[] {
  const goesByPlace = [base, earlier, later].every(
    (list) => list?.length === later.length && list.every((entry) => typeof entry === 'number'),
  );
  const name = goesByPlace ? (list: readonly unknown[]) => [...list.entries()].map(nameByPlace) : nameEntries;
  const lists = { base: base && name(base), earlier: name(earlier), later: name(later) };
  const join = (states: States<Named>): Named => {
    const [known, older, newer] = [states.base, states.earlier, states.later].map((named) => named?.[1]);
    return [states.later[0], joinValues({ base: known, earlier: older, later: newer })];
  };
  return joinLists(lists, ([id]) => id, join).map(([, entry]) => entry);
}

/** Two numbers can be a point, and three a colour. */
function nameByPlace([place, entry]: readonly [number, unknown]): Named {
  return [String(place), entry];
}

/** Entries that are called the same are counted, so that a list keeps its repeats. */
function nameEntries(list: readonly unknown[]): Named[] {
  const counts = new Map<string, number>();
  return list.map((entry) => {
    const name = nameOf(entry);
    const count = counts.get(name) ?? 0;
    counts.set(name, count + 1);
    return [`${name} ${count}`, entry];
  });
}

/** An entry without an id goes by its texts: a tick or an amount that changes leaves it the same one. */
function nameOf(entry: unknown): string {
  if (!isRecord(entry)) return JSON.stringify(entry);
  const id = entry.id ?? entry._id ?? entry.key;
  if (id !== undefined && id !== null) return JSON.stringify(id);
  const texts = Object.values(entry).filter((value) => typeof value === 'string');
  return JSON.stringify(texts.length > 0 ? texts.sort() : entry);
}
