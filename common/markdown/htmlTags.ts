/** Those that texts from the web hold. Others, as in `List<String>`, are words, as they are in a note. */
const NAMES =
  'a|abbr|article|aside|audio|b|bd[io]|big|blockquote|br|button|caption|center|cite|code|col|colgroup|dd|del|details|dfn|div|dl|dt|em|embed|' +
  'figcaption|figure|font|footer|form|h[1-6]|header|hr|html-blob|i|iframe|img|input|ins|kbd|label|li|link|main|mark|meta|nav|nobr|object|ol|p|' +
  'path|picture|pre|q|r[bpt]|ruby|s|samp|script|section|small|source|span|strike|strong|style|su[bp]|summary|svg|table|tbody|td|tfoot|th|' +
  'thead|time|tr|tt|u|ul|var|video|wbr';
const ATTRIBUTE = String.raw`\s+[a-z_:][\w.:-]*(?:\s*=\s*(?:"[^"]*"|'[^']*'|[^\s"'=<>]+))?`;
const TAG = new RegExp(String.raw`<\/?(?:${NAMES})(?:${ATTRIBUTE})*\s*\/?>`, 'gi');
const OTHER_TAG = new RegExp(String.raw`<\/?(?!(?:${NAMES})[\s/>])[a-z][\w-]*(?:\s[^<>="']*)?\/?>`, 'gi');
const TAG_OR_SIGN = new RegExp(`${TAG.source}|<`, 'gi');
/** At the end of an excerpt. */
const CUT_TAG = new RegExp(String.raw`<(?:${NAMES})\s+[a-z_:][\w.:-]*=[^<>\n]*$`, 'i');
/** A note shows such an address without the brackets. */
const ADDRESS = /<([a-z][a-z\d+.-]+:[^\s<>]+|[\w.+-]+@[\w-]+(?:\.[\w-]+)+)>/gi;

/** "A<B" stays as it is. */
export function removeTags(text: string): string {
  return text.replace(ADDRESS, '$1').replace(TAG, ' ').trimEnd().replace(CUT_TAG, ' ');
}

/** HTML in which tags that are words show as such. The parts of a drawing have names of their own. */
export function showOtherTags(html: string): string {
  return /<svg/i.test(html) ? html : html.replace(OTHER_TAG, (tag) => `&lt;${tag.slice(1)}`);
}

/** The same for a text in which also "A < B" can stand. */
export function keepTags(text: string): string {
  return text.replace(TAG_OR_SIGN, (found) => (found === '<' ? '&lt;' : found));
}
