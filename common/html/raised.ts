import { raisedText } from '../markdown/raisedText';
import { findAll, type HtmlElement, type HtmlNode, type Root, styleOf } from './dom';

const INLINE = ['B', 'CODE', 'EM', 'FONT', 'I', 'SPAN', 'STRONG', 'U'];
/** Browsers write the address of the page before it when they copy. */
const PLACE = 'a[href*="#"]';
const NUMBER = /^\d{1,3}$/;
/** What no line of text can stand for. */
const DRAWN = 'math, img, [data-latex]';

/**
 * Notes have no raised text. A power is written as one, such as "10^5". The mark of a note gets brackets: a bare 2 behind a word
 * would be a part of it.
 */
export function writeRaised(root: Root, keepsLinks: boolean): void {
  for (const raised of findAll(root, 'sup, [style*="super"]')) {
    const isRaised = raised.nodeName === 'SUP' || /vertical-align:\s*super/i.test(styleOf(raised));
    if (!isRaised || raised.querySelector(DRAWN)) continue;
    const text = raised.textContent?.trim() ?? '';
    if (!isNoteMark(raised)) {
      raised.replaceWith(raisedText(text));
      continue;
    }
    const link = raised.querySelector(PLACE) ?? raised.closest(PLACE);
    // In a link of more words, it belongs to these, as in "¹⁴C".
    if (!link || (link.textContent?.trim().length ?? 0) > text.length) continue;
    const mark = NUMBER.test(text) ? `[${text}]` : text;
    const leadsNowhere = !keepsLinks && link.matches('[href^="#"]');
    if (leadsNowhere) (raised.closest(PLACE) ?? raised).replaceWith(mark);
    else if (mark !== text) link.textContent = mark;
  }
}

/** Whether it is a link, or the first thing in its paragraph. */
function isNoteMark(raised: HtmlElement): boolean {
  return beginsText(raised) || Boolean(raised.querySelector('a'));
}

function beginsText({ previousSibling, parentNode }: HtmlNode): boolean {
  const isInside = parentNode !== null && INLINE.includes(parentNode.nodeName);
  return !previousSibling && !(isInside && !beginsText(parentNode));
}
