export function sum(values: readonly number[]): number {
  return values.reduce((total, value) => total + value, 0);
}

/** The largest value, but no less than the floor. For lists of any length, unlike a spread call. */
export function largest(values: readonly number[], floor = 0): number {
  return values.reduce((most, value) => Math.max(most, value), floor);
}

export function smallest(values: readonly number[], ceiling = Infinity): number {
  return values.reduce((least, value) => Math.min(least, value), ceiling);
}

/** How long things are in a row, with a gap between each two. */
export function spanWithGaps(sizes: readonly number[], gap: number): number {
  return sum(sizes) + gap * Math.max(0, sizes.length - 1);
}

/** Each item with the position at which it begins in such a row. */
export function lineUp<Item>(
  items: readonly Item[],
  sizeOf: (item: Item) => number,
  start: number,
  gap = 0,
): (readonly [item: Item, start: number])[] {
  let next = start;
  return items.map((item) => {
    const at = next;
    next += sizeOf(item) + gap;
    return [item, at];
  });
}

export function consecutivePairs<Item>(items: readonly Item[]): (readonly [Item, Item])[] {
  return items.flatMap((item, index) => {
    const next = items[index + 1];
    return next === undefined ? [] : [[item, next] as const];
  });
}

export function groupBy<Item>(items: readonly Item[], keyOf: (item: Item) => unknown): Item[][] {
  const groups = new Map<unknown, Item[]>();
  for (const item of items) {
    const group = groups.get(keyOf(item)) ?? [];
    groups.set(keyOf(item), group);
    group.push(item);
  }
  return [...groups.values()];
}
