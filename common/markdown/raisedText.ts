import { holdsElement, type Markup } from './markup';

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

const INLINE = ['B', 'CODE', 'EM', 'FONT', 'I', 'SPAN', 'STRONG', 'U'];

/** Whether a raised element is the mark of a note: a link, or the first thing in its paragraph. */
export function isNoteMark(raised: Markup): boolean {
  return beginsText(raised) || holdsElement(raised, 'A');
}

function beginsText({ previousSibling, parentNode }: Markup): boolean {
  const isInside = parentNode !== null && INLINE.includes(parentNode.nodeName.toUpperCase());
  return !previousSibling && !(isInside && !beginsText(parentNode));
}
