import {
  attr,
  descendants,
  elementChildren,
  localName,
  type XmlDocument,
  type XmlElement,
} from '../../../../utils/xml';
import { CHINESE_TEXT, findListings } from '../findListings';
import { FIXED_WIDTH } from '../word/markCode';
import { odfInline } from './odfInline';

/**
 * Tells the paragraphs whose words all stand in a style of code, or in a font of one width. As other text, code would lose the
 * blanks before its lines.
 */
export function findCode(documents: readonly (XmlDocument | null)[]): (element: XmlElement) => boolean {
  const ofCode = new Set<string | null>(['Source_20_Text', 'Source_20_Code']);
  // The style of code that was pasted, but also of a whole text file that was opened and saved.
  const ofText = new Set<string | null>(['Preformatted_20_Text']);
  const ofTitle = new Set<string | null>(['Title', 'Subtitle']);
  const ofFont = new Set<string | null>();
  // Styles of the text build upon those of the document, which come last.
  for (const style of documents.toReversed().flatMap((document) => descendants(document, 'style'))) {
    const [looks] = descendants(style, 'text-properties');
    const font = attr(looks, 'font-name') ?? attr(looks, 'font-family') ?? '';
    const name = attr(style, 'name');
    const kind = [ofCode, ofText, ofTitle].find(
      (one) => one.has(name) || one.has(attr(style, 'parent-style-name')),
    );
    if (kind) kind.add(name);
    else if (FIXED_WIDTH.test(font)) ofFont.add(name);
  }
  const paragraphs = documents.flatMap((document) => descendants(descendants(document, 'body')[0], 'p'));
  const isTypewritten = paragraphs.every((one) => isWithin(one, [ofText, ofTitle, ofFont]));
  const [styles, fonts] = isTypewritten ? [[ofCode], [ofText, ofFont]] : [[ofCode, ofText], [ofFont]];
  const hasStyle = (element: XmlElement) => canBeCode(element) && isWithin(element, styles);
  const isFixed = (element: XmlElement) => canBeCode(element) && isWithin(element, fonts);
  const listings = findListings(paragraphs, { isTypewritten, isFixed, textOf: odfInline });
  return (element) => hasStyle(element) || listings.has(element);
}

function canBeCode(element: XmlElement): boolean {
  const text = odfInline(element);
  return localName(element) === 'p' && text.trim() !== '' && !CHINESE_TEXT.test(text);
}

/** Whether all words of a paragraph stand in one of these styles. */
function isWithin(element: XmlElement, styles: readonly ReadonlySet<string | null>[]): boolean {
  const isStyled = (part: XmlElement) => styles.some((names) => names.has(attr(part, 'style-name')));
  const inSpans = elementChildren(element).filter(isStyled).map(odfInline).join('');
  return isStyled(element) || inSpans.trim() === odfInline(element).trim();
}
