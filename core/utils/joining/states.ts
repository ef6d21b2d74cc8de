/** A value as two sides last agreed on it, and as each of them has it now. */
export interface States<Value> {
  /** Missing where both have made it since. */
  readonly base?: Value;
  readonly earlier: Value;
  /** Of the side that changed it last. */
  readonly later: Value;
}

/** Joins what both sides have changed. It has to come to the same on each of them. */
export type Join<Value> = (states: States<Value>) => Value;

export function mapStates<From, To>(
  states: Required<States<From>>,
  map: (value: From) => To,
): Required<States<To>>;
export function mapStates<From, To>(states: States<From>, map: (value: From) => To): States<To>;
export function mapStates<From, To>(
  { base, earlier, later }: States<From>,
  map: (value: From) => To,
): States<To> {
  return { base: base === undefined ? undefined : map(base), earlier: map(earlier), later: map(later) };
}
