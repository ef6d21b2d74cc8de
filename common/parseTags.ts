/**
 * The names in a tag text, or in a list of names. Only "," separates names. Order, repeats and letter case stay; a list's
 * entries are not split.
 */
export function parseTags(tags: unknown): string[] {
  if (typeof tags === 'string') return trimNames(tags.split(','));
  return Array.isArray(tags) ? trimNames(tags) : [];
}

/**
 * For tags that a model wrote: some part them as Chinese does, write the sign with which they are shown, or a whole list as
 * text.
 */
export function partTags(tags: unknown): unknown {
  if (Array.isArray(tags)) return tags.map((tag) => (typeof tag === 'string' ? toTagSearch(tag) : tag));
  if (typeof tags !== 'string') return tags;
  const [, listed = tags] = LIST.exec(tags) ?? [];
  return listed
    .split(/[,，、;；\n]/)
    .flatMap((part) => (/^\s*[#＃]/.test(part) ? part.split(/\s+(?=[#＃])/) : part))
    .map((name) => toTagSearch(name.replace(QUOTED, '$2')))
    .filter((name) => name !== '')
    .join(',');
}

/** "[draft]" alone is a name. */
const LIST = /^\s*\[([^[\]]*[,，"'][^[\]]*)\]\s*$/;
const QUOTED = /^\s*(["'])(.*)\1\s*$/;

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
