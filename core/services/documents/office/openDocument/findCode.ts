import {
  attr,
  descendants,
  elementChildren,
  localName,
  type XmlDocument,
  type XmlElement,
} from '../../../../utils/xml';
import { findListings } from '../findListings';
import { CHINESE_TEXT, FIXED_WIDTH } from '../word/markCode';
import { odfInline } from './odfInline';

const CODE_STYLE = /^Source_20_(?:Text|Code)$/;
/** The style of code that was pasted, but also of a whole text file that was opened and saved. */
const FIXED_STYLE = /^Preformatted_20_Text$/;

/**
 * Tells the paragraphs whose words all stand in a style of code, or in a font of one width. As other text, code would lose the
 * blanks before its lines.
 */
export function findCode(documents: readonly (XmlDocument | null)[]): (element: XmlElement) => boolean {
  const [ofCode, ofFont] = [new Set<string | null>(), new Set<string | null>()];
  for (const style of documents.flatMap((document) => descendants(document, 'style'))) {
    const [looks] = descendants(style, 'text-properties');
    const font = attr(looks, 'font-name') ?? attr(looks, 'font-family') ?? '';
    const name = attr(style, 'name');
    const isA = (kind: RegExp) =>
      [name, attr(style, 'parent-style-name')].some((one) => kind.test(one ?? ''));
    if (isA(CODE_STYLE)) ofCode.add(name);
    else if (isA(FIXED_STYLE) || FIXED_WIDTH.test(font)) ofFont.add(name);
  }
  const isIn = (hasStyle: (name: string) => boolean) => (element: XmlElement) => {
    const text = odfInline(element).trim();
    if (localName(element) !== 'p' || !text || CHINESE_TEXT.test(odfInline(element))) return false;
    const isStyled = (part: XmlElement) => hasStyle(attr(part, 'style-name') ?? '');
    const inSpans = elementChildren(element).filter(isStyled).map(odfInline).join('');
    return isStyled(element) || inSpans.trim() === text;
  };
  const isCode = isIn((name) => ofCode.has(name) || CODE_STYLE.test(name));
  const isFixed = isIn((name) => ofFont.has(name) || FIXED_STYLE.test(name));
  const paragraphs = documents.flatMap((document) => descendants(document, 'p'));
  const listings = findListings(paragraphs, isFixed, odfInline);
  return (element) => isCode(element) || listings.has(element);
}
