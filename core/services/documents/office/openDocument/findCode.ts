import {
  attr,
  descendants,
  elementChildren,
  localName,
  type XmlDocument,
  type XmlElement,
} from '../../../../utils/xml';
import { areSentences, CHINESE_TEXT, FIXED_WIDTH } from '../word/markCode';
import { odfInline } from './odfInline';

const CODE_STYLE = /^(?:Preformatted_20_Text|Source_20_(?:Text|Code))$/;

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
    if ([name, attr(style, 'parent-style-name')].some((one) => CODE_STYLE.test(one ?? ''))) ofCode.add(name);
    else if (FIXED_WIDTH.test(font)) ofFont.add(name);
  }
  const isIn = (hasStyle: (name: string) => boolean) => (element: XmlElement) => {
    const text = odfInline(element).trim();
    if (localName(element) !== 'p' || !text || CHINESE_TEXT.test(odfInline(element))) return false;
    const isStyled = (part: XmlElement) => hasStyle(attr(part, 'style-name') ?? '');
    const inSpans = elementChildren(element).filter(isStyled).map(odfInline).join('');
    return isStyled(element) || inSpans.trim() === text;
  };
  const isCode = isIn((name) => ofCode.has(name) || CODE_STYLE.test(name));
  const isFixed = isIn((name) => ofFont.has(name));
  const fixed = documents.flatMap((document) => descendants(document, 'p')).filter(isFixed);
  return areSentences(fixed.map(odfInline)) ? isCode : (element) => isCode(element) || isFixed(element);
}
