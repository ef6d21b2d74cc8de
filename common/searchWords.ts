/**
 * The words of a query, each of which has to be found where nothing holds the whole text of it. None where there is only
 * one.
 */
export function searchWords(query: string): readonly string[] {
  const words = [...new Set(query.split(/\s+/).filter((word) => word !== ''))];
  // Whoever pastes a long text looks for that text.
  return words.length > 1 && words.length <= 8 ? words : [];
}

/** What holds the whole query, or else all of its words. */
export function findByWords<Item>(
  items: readonly Item[],
  query: string,
  textOf: (item: Item) => string,
): readonly Item[] {
  const wanted = query.trim().toLowerCase();
  if (wanted === '') return items;
  const holding = (words: readonly string[]) =>
    items.filter((item) => {
      const text = textOf(item).toLowerCase();
      return words.every((word) => text.includes(word));
    });
  const found = holding([wanted]);
  const words = searchWords(wanted);
  return found.length > 0 || words.length === 0 ? found : holding(words);
}
