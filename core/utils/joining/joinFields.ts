import { isDeepStrictEqual } from 'node:util';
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
    const value = joinChanges(states, rules[name] as Join<Fields[keyof Fields]> | undefined);
    // Names come from outside, and an assignment to "__proto__" would set no field.
    if (value !== undefined) Object.defineProperty(joined, name, { ...PLAIN, value });
  }
  return joined as Fields;
}

/** Does the same for the entries of a list, which go by their ids. New ones stay behind those that they were put after. */
export function joinLists<Entry>(
  { base = [], earlier, later }: States<readonly Entry[]>,
  idOf: (entry: Entry) => unknown,
  join?: Join<Entry>,
): Entry[] {
  const [known, older, newer] = [base, earlier, later].map(
    (list) => new Map(list.map((entry) => [idOf(entry), entry])),
  ) as [Map<unknown, Entry>, Map<unknown, Entry>, Map<unknown, Entry>];
  return mergeOrders([...older.keys()], [...newer.keys()]).flatMap((id) => {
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

function mergeOrders(earlier: readonly unknown[], later: readonly unknown[]): unknown[] {
  const kept = new Set(later);
  const followers = new Map<unknown, unknown[]>();
  let leader: unknown = START;
  for (const id of earlier) {
    if (kept.has(id)) leader = id;
    else followers.set(leader, [...(followers.get(leader) ?? []), id]);
  }
  return [START, ...later].flatMap((id) => [id, ...(followers.get(id) ?? [])]).slice(1);
}

const START = Symbol('start');
const PLAIN = { enumerable: true, configurable: true, writable: true } as const;

function own<Fields extends object, Name extends keyof Fields>(fields: Fields | undefined, name: Name) {
  return fields && Object.hasOwn(fields, name) ? fields[name] : undefined;
}
