export type Random = ReturnType<typeof createRandom>;

/** The same numbers each time, so that a failure can be looked into. */
export function createRandom(seed: number) {
  let state = seed;
  const below = (end: number) => {
    state = (Math.imul(state, 1_103_515_245) + 12_345) & 0x7fffffff;
    return Math.floor((state / 0x80000000) * end);
  };
  return { below, pick: <Item>(items: readonly Item[]) => items[below(items.length)] as Item };
}
