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

/** Tells the paragraphs whose words all stand in a font of one width. As other text, code would lose the blanks before its lines. */
export function findCode(documents: readonly (XmlDocument | null)[]): (element: XmlElement) => boolean {
  const names = new Set<string | null>();
  for (const style of documents.flatMap((document) => descendants(document, 'style'))) {
    const [looks] = descendants(style, 'text-properties');
    const font = attr(looks, 'font-name') ?? attr(looks, 'font-family') ?? '';
    const isCode = [attr(style, 'name'), attr(style, 'parent-style-name')].some((name) =>
      CODE_STYLE.test(name ?? ''),
    );
    if (isCode || FIXED_WIDTH.test(font)) names.add(attr(style, 'name'));
  }
  const hasStyle = (element: XmlElement) => {
    const name = attr(element, 'style-name') ?? '';
    return names.has(name) || CODE_STYLE.test(name);
  };
  const isCode = (element: XmlElement) => {
    if (localName(element) !== 'p' || !odfInline(element).trim()) return false;
    if (CHINESE_TEXT.test(odfInline(element))) return false;
    const inSpans = elementChildren(element).filter(hasStyle).map(odfInline).join('');
    return hasStyle(element) || inSpans.trim() === odfInline(element).trim();
  };
  const found = documents.flatMap((document) => descendants(document, 'p')).filter(isCode);
  return areSentences(found.map(odfInline)) ? () => false : isCode;
}
