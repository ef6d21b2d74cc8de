import { HIGHLIGHTED } from '../markdown/officeMarkup';
import { findAll, type HtmlElement, type Maker, moveInto, type Root, styleOf, unwrap } from './dom';

const LOOKS = [
  { tag: 'strong', style: /(?<![\w-])font-weight:\s*(?:bold|[6-9]00)/i, same: 'b, strong' },
  { tag: 'em', style: /(?<![\w-])font-style:\s*italic/i, same: 'i, em' },
  { tag: 'del', style: /(?<![\w-])text-decoration(?:-line)?:[^;]*line-through/i, same: 's, strike, del' },
  { tag: 'u', style: /(?<![\w-])text-decoration(?:-line)?:[^;]*underline/i, same: 'u, ins, a' },
  { tag: 'mark', style: HIGHLIGHTED, same: 'mark' },
] as const;
const PLAIN = /(?<![\w-])font-weight:\s*(?:normal|[1-5]00)/i;
/** They are bold in any note. */
const BOLD = 'h1, h2, h3, h4, h5, h6, th';

/** Many editors say only by a style what is bold or struck out, and some wrap all that they copy in a `b` that isn't bold. */
export function markLooks(root: Root, maker: Maker): void {
  for (const box of findAll(root, 'b[style]')) if (PLAIN.test(styleOf(box))) unwrap(box);
  for (const words of findAll(root, 'span[style], font[style]')) {
    const style = styleOf(words);
    for (const look of LOOKS) if (look.style.test(style)) mark(words, look, maker);
  }
}

function mark(words: HtmlElement, { tag, same }: (typeof LOOKS)[number], maker: Maker): void {
  const around = tag === 'strong' ? `${same}, ${BOLD}` : same;
  const isLink = tag === 'u' && words.querySelector('a');
  if (isLink || words.closest(around) || !words.textContent?.trim()) return;
  const element = maker.createElement(tag);
  moveInto(element, words);
  words.append(element);
}
