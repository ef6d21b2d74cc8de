/** Those that texts from the web hold. Others, as in `List<String>`, are words, as they are in a note. */
const NAMES =
  'a|abbr|article|aside|audio|b|big|blockquote|br|button|center|cite|code|col|colgroup|dd|del|details|dfn|div|dl|dt|em|embed|' +
  'figcaption|figure|font|footer|form|h[1-6]|header|hr|i|iframe|img|input|ins|kbd|label|li|link|main|mark|meta|nav|object|ol|p|' +
  'path|pre|q|r[pt]|ruby|s|samp|script|section|small|source|span|strike|strong|style|su[bp]|summary|svg|table|tbody|td|tfoot|th|' +
  'thead|time|tr|tt|u|ul|var|video';
const ATTRIBUTE = String.raw`\s+[a-z_:][\w.:-]*(?:\s*=\s*(?:"[^"]*"|'[^']*'|[^\s"'=<>]+))?`;
const TAG = new RegExp(String.raw`<\/?(?:${NAMES})(?:${ATTRIBUTE})*\s*\/?>`, 'gi');
/** At the end of an excerpt. */
const CUT_TAG = new RegExp(String.raw`<(?:${NAMES})\s+[a-z_:][\w.:-]*=[^<>\n]*$`, 'i');
/** A note shows such an address without the brackets. */
const ADDRESS = /<([a-z][a-z\d+.-]+:[^\s<>]+|[\w.+-]+@[\w-]+(?:\.[\w-]+)+)>/gi;

/** "A<B" stays as it is. */
export function removeTags(text: string): string {
  return text.replace(ADDRESS, '$1').replace(TAG, ' ').trimEnd().replace(CUT_TAG, ' ');
}
