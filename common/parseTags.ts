/**
 * The names in a tag text, or in a list of names. Only "," separates names. Order, repeats and letter case stay; a list's
 * entries are not split.
 */
export function parseTags(tags: unknown): string[] {
  if (typeof tags === 'string') return trimNames(tags.split(','));
  return Array.isArray(tags) ? trimNames(tags) : [];
}

/** For tags that a model wrote: some part them as Chinese does, and write the sign with which they are shown. */
export function partTags(tags: unknown): unknown {
  if (Array.isArray(tags)) return tags.map((tag) => (typeof tag === 'string' ? toTagSearch(tag) : tag));
  return typeof tags === 'string'
    ? tags
        .split(/[,，、]/)
        .map((tag) => tag.replace(/^\s*[#＃](?=\S)/, ''))
        .join(',')
    : tags;
}

/** The text under which a list of names is stored. Anything but a list gives no tags. */
export function formatTags(names: unknown): string {
  return Array.isArray(names) ? trimNames(names).join(',') : '';
}

/** What is looked for in tags: they are shown with the sign, and stored without it. */
export function toTagSearch(text: string): string {
  return text.trim().replace(/^[#＃](?=\S)/, '');
}

function trimNames(names: readonly unknown[]): string[] {
  return names.map((name) => String(name ?? '').trim()).filter((name) => name !== '');
}
