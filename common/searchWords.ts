/** What holds the whole query, or else all of its words. `findHolding` finds what holds each of some texts. */
export function findWholeOrWords<Item>(
  query: string,
  findHolding: (texts: readonly string[]) => Item[],
): Item[] {
  const found = findHolding([query]);
  const words = searchWords(query);
  return found.length > 0 || words.length === 0 ? found : findHolding(words);
}

/** None where there is only one. */
export function searchWords(query: string): readonly string[] {
  const words = [...new Set(query.split(/\s+/).filter((word) => word !== ''))];
  // Whoever pastes a long text looks for that text.
  return words.length > 1 && words.length <= 8 ? words : [];
}

/** Does the same in a list, whatever the case of the letters. */
export function findByWords<Item>(
  items: readonly Item[],
  query: string,
  textOf: (item: Item) => string,
): readonly Item[] {
  const wanted = query.trim().toLowerCase();
  if (wanted === '') return items;
  return findWholeOrWords(wanted, (texts) =>
    items.filter((item) => {
      const text = textOf(item).toLowerCase();
      return texts.every((part) => text.includes(part));
    }),
  );
}
