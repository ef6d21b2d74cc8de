/** Web pages have blanks that no keyboard types, and Chinese texts wide ones. Who looks for them types any. */
export function plainBlanks(text: string): string {
  return text.replace(/[\u00a0\u3000]/g, ' ');
}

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
  const wanted = plainBlanks(query).trim().toLowerCase();
  if (wanted === '') return items;
  return findWholeOrWords(wanted, (texts) =>
    items.filter((item) => {
      const text = plainBlanks(textOf(item)).toLowerCase();
      return texts.every((part) => text.includes(part));
    }),
  );
}
