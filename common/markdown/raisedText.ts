const SIGNS = new Map([
  ['TM', '™'],
  ['SM', '℠'],
]);

/**
 * Markdown has no raised text, and 10⁵ must not become 105. An ordinal ("1st") and a sign such as "®" read well as they
 * are, and so does the mark of a footnote: one in brackets, or others that the caller knows.
 */
export function raisedText(text: string): string {
  const sign = SIGNS.get(text);
  if (sign) return sign;
  if (/^(?:st|nd|rd|th)$/i.test(text) || !/[\p{L}\p{N}]/u.test(text) || /^\\?\[/.test(text)) return text;
  return /^[-−+]?[\p{L}\p{N}.]+$/u.test(text) ? `^${text}` : `^(${text})`;
}
