/** Where the entries stand among the others. Nothing where one is missing. */
export function findInOrder<Entry>(
  entries: readonly Entry[],
  others: readonly Entry[],
): number[] | undefined {
  const places: number[] = [];
  for (const entry of entries) {
    const place = others.indexOf(entry, (places.at(-1) ?? -1) + 1);
    if (place < 0) return undefined;
    places.push(place);
  }
  return places;
}
