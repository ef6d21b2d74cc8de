/** What `[[title#section|alias]]` says. A section behind the alias counts too. */
export interface WikiLink {
  /** The title of a note. Empty for a section of the same one. */
  readonly target: string;
  readonly section: string;
  readonly alias: string;
}

export type IsTitle = (title: string) => boolean;

/** A link in a text. Titles such as "周会 [重要]" have brackets of their own: pairs of single ones belong to the link. */
export const WIKI_LINK = String.raw`\[\[(?:(?:[^[\]\n]|\[[^[\]\n]*\])+(?=\]\])|[^\]\n]+)\]\]`;

/** First match wins, so a fence is code as a whole, whatever stands in it. */
const CODE = '```.*?```|~~~.*?~~~|`[^`\\n]+`';
/** What begins first wins: a title may hold code. An open link still takes its text, so that none is read twice. */
const CODE_OR_LINK = new RegExp(String.raw`${CODE}|(${WIKI_LINK})|\[\[[^\]\n]+`, 'gs');

const IS_LINK = new RegExp(`^${WIKI_LINK}$`);

/** Between the parts of a link. In a table the bar is escaped. */
const SIGN = /#|\\?\|/g;
const BAR = /\\?\|/;
/** No title has more of them. With thousands, trying each would take minutes. */
const MOST_SIGNS = 50;

/** What would end a title or its link is written in full width. */
const FULL_WIDTH: Readonly<Record<string, string>> = {
  '[': '［',
  ']': '］',
  '#': '＃',
  '|': '｜',
  '\\': '＼',
};
const HALF_WIDTH = new Map(Object.entries(FULL_WIDTH).map(([half, full]) => [full, half]));

/** Reads what stands between the brackets. */
export function parseWikiLinkTarget(inner: string, isTitle?: IsTitle): WikiLink {
  const { target, details } = splitWikiLink(inner, isTitle);
  const [place = '', name = ''] = details.split(BAR);
  const ownSection = place.slice(1).trim();
  const [alias = '', ...aliasSection] = ownSection ? [name] : name.split('#');
  return { target, section: ownSection || aliasSection.join('#').trim(), alias: alias.trim() };
}

/**
 * Tells the title from what follows it, sign and all. A title may hold "#" and "|" itself, as "C# 入门" does: the longest
 * beginning that is one counts.
 */
export function splitWikiLink(
  inner: string,
  isTitle?: IsTitle,
): { readonly target: string; readonly details: string } {
  const signs = [...inner.matchAll(SIGN)].map(({ index }) => index);
  const toTitle = (end: number) => inner.slice(0, end).replaceAll('\\|', '|').trim();
  const known = signs.length > 0 && isTitle ? [inner.length, ...signs.slice(0, MOST_SIGNS).toReversed()] : [];
  const end = known.find((at) => isTitle?.(toTitle(at))) ?? signs[0] ?? inner.length;
  return { target: toTitle(end), details: inner.slice(end) };
}

/** What stands between the brackets of a link to a title, so that it is read as that title. */
export function writeWikiTarget(title: string): string {
  const text = title.trim().replace(/^[#|]|\\(?=[[\]|]|$)/g, widen);
  return IS_LINK.test(`[[${text}]]`) ? text : text.replace(/[[\]]/g, widen);
}

/** A bar would end the cell of a table. */
export function writeWikiTargetInTable(title: string): string {
  return writeWikiTarget(title).replaceAll('|', widen);
}

/**
 * The same for all ways of writing a title. Links are read without the blanks around their signs, and rich text keeps the odd blanks
 * that titles of web pages have as plain ones.
 */
export function toTitleKey(title: string): string {
  const key = title.replaceAll('\u200b', '').replace(/\s+/g, ' ').trim().toLowerCase();
  return key.replace(/[［］＃｜＼]/g, (sign) => HALF_WIDTH.get(sign) ?? sign).replace(/\s*([#|])\s*/g, '$1');
}

export function createTitleLookup(titles: Iterable<string>): IsTitle {
  const known = new Set([...titles].map(toTitleKey));
  known.delete('');
  return (title) => known.has(toTitleKey(title));
}

/** Links in code are none. `render` is given the text between the brackets, and where the link begins. */
export function replaceWikiLinks(text: string, render: (inner: string, index: number) => string): string {
  return text.replace(CODE_OR_LINK, (found, link: string | undefined, index: number) =>
    link ? render(link.slice('[['.length, -']]'.length), index) : found,
  );
}

/** What stands between the brackets of each link of a note, in order and with repeats. */
export function listWikiLinks(content: unknown): string[] {
  if (typeof content !== 'string' || !content.includes('[')) return [];
  const links: string[] = [];
  // Editors escape brackets in text that they don't know to be a link.
  replaceWikiLinks(content.replace(/\\([[\]])/g, '$1'), (inner) => {
    links.push(inner);
    return '';
  });
  return links;
}

/** The titles that a note links to, in order and with repeats. Links to a section of the note itself have none. */
export function extractWikiLinkTargets(content: unknown): string[] {
  return listWikiLinks(content).flatMap((inner) => parseWikiLinkTarget(inner).target || []);
}

/** Puts spaces in the place of code, so that nothing in it is taken for a link. Every other character keeps its place. */
export function blankOutCode(text: string): string {
  return text.replace(new RegExp(CODE, 'gs'), (code) => ' '.repeat(code.length));
}

function widen(sign: string): string {
  return FULL_WIDTH[sign] ?? sign;
}
