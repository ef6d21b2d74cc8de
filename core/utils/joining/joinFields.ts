import { isDeepStrictEqual } from 'node:util';
import { findOrder, pairSingle } from '../../../common/compareLists';
import type { Join, States } from './states';

type Rules<Fields> = { readonly [Name in keyof Fields]?: Join<NonNullable<Fields[Name]>> };

/**
 * Takes each field from the side that changed it. Where both did, its rule joins them, or else the later one counts. A field
 * that one side removes stays if the other has changed it.
 */
export function joinFields<Fields extends object>(
  { base, earlier, later }: States<Fields>,
  rules: Rules<Fields> = {},
): Fields {
  const names = new Set([...Object.keys(later), ...Object.keys(earlier)]) as Set<keyof Fields>;
  const joined: Partial<Fields> = {};
  for (const name of names) {
    const states = { base: own(base, name), earlier: own(earlier, name), later: own(later, name) };
    // Names come from outside: "constructor" has no rule, and an assignment to "__proto__" would set no field.
    const value = joinChanges(states, own(rules, name) as Join<Fields[keyof Fields]> | undefined);
    if (value !== undefined) Object.defineProperty(joined, name, { ...PLAIN, value });
  }
  return joined as Fields;
}

/**
 * Does the same for the entries of a list, which go by their ids. The order is that of the side that changed it, and new ones
 * stay behind those that they were put after.
 */
export function joinLists<Entry>(
  { base = [], earlier, later }: States<readonly Entry[]>,
  idOf: (entry: Entry) => unknown,
  join?: Join<Entry>,
): Entry[] {
  const [known, older, newer] = [base, earlier, later].map(
    (list) => new Map(list.map((entry) => [idOf(entry), entry])),
  ) as [Map<unknown, Entry>, Map<unknown, Entry>, Map<unknown, Entry>];
  const ids = { base: [...known.keys()], earlier: [...older.keys()], later: [...newer.keys()] };
  return joinOrders(ids).flatMap((id) => {
    const states = { base: known.get(id), earlier: older.get(id), later: newer.get(id) };
    const entry = joinChanges(states, join);
    return entry === undefined ? [] : [entry];
  });
}

function joinChanges<Value>(
  { base, earlier, later }: States<Value | undefined>,
  join: Join<Value> = (states) => states.later,
): Value | undefined {
  if (isDeepStrictEqual(earlier, base)) return later;
  if (isDeepStrictEqual(later, base) || isDeepStrictEqual(earlier, later)) return earlier;
  if (earlier === undefined || later === undefined) return later ?? earlier;
  return join({ base, earlier, later });
}

/** All that stands on either side, each where it was moved to. Of two places for one, the later counts. */
export function joinOrders<Id>({ base, earlier, later }: Required<States<readonly Id[]>>): Id[] {
  const [older, newer] = [findMoved(base, earlier), findMoved(base, later)];
  if (newer.size === 0 && older.size > 0) return mergeOrders(later, earlier);
  return mergeOrders(
    earlier,
    later.filter((id) => !older.has(id) || newer.has(id)),
  );
}

/** What stands elsewhere among the others than it did. As few as can be. */
function findMoved<Id>(from: readonly Id[], to: readonly Id[]): ReadonlySet<Id> {
  const places = pairSingle(to, from);
  const standing = new Set(findOrder(places));
  return new Set(to.filter((_, index) => (places[index] ?? -1) >= 0 && !standing.has(index)));
}

/** The order of `leading`, with what only the other one has. */
function mergeOrders<Id>(other: readonly Id[], leading: readonly Id[]): Id[] {
  const kept = new Set(leading);
  const followers = new Map<Id | undefined, Id[]>();
  let leader: Id | undefined;
  for (const id of other) {
    if (kept.has(id)) leader = id;
    else if (!followers.get(leader)?.push(id)) followers.set(leader, [id]);
  }
  const first = followers.get(undefined) ?? [];
  return [...first, ...leading.flatMap((id) => [id, ...(followers.get(id) ?? [])])];
}

const PLAIN = { enumerable: true, configurable: true, writable: true } as const;

function own<Fields extends object, Name extends keyof Fields>(fields: Fields | undefined, name: Name) {
  return fields && Object.hasOwn(fields, name) ? fields[name] : undefined;
}
