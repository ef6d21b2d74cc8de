import { raisedText } from '../../../../../common/markdown/raisedText';
import {
  attr,
  descendants,
  isXmlElement,
  type XmlDocument,
  type XmlElement,
  type XmlNode,
} from '../../../../utils/xml';
import { odfInline } from './odfInline';

/** Blanks with a line below them, where a word is to be filled in. */
const GAP = /^\s{3,}$/;

/** Only a style tells that a text is raised or hidden, or a place to fill in, so it is marked before the text is read. */
export function markLooks(document: XmlDocument): void {
  const stylesWith = (isMeant: (looks: XmlElement) => boolean) => {
    const looks = descendants(document, 'text-properties').filter(isMeant);
    return new Set(looks.map(({ parentNode: style }) => style && isXmlElement(style) && attr(style, 'name')));
  };
  const raised = stylesWith((looks) => /^(?:super|[1-9])/.test(attr(looks, 'text-position') ?? ''));
  const hidden = stylesWith((looks) => attr(looks, 'display') === 'none');
  const underlined = stylesWith((looks) => !/^(?:none)?$/.test(attr(looks, 'text-underline-style') ?? ''));
  if (raised.size + hidden.size + underlined.size === 0) return;
  const isUnderlinedWord = (node: XmlNode | null) =>
    node !== null &&
    isXmlElement(node) &&
    underlined.has(attr(node, 'style-name')) &&
    /[^\s_]/.test(odfInline(node));
  for (const span of descendants(document, 'span')) {
    const style = attr(span, 'style-name');
    const text = odfInline(span);
    if (hidden.has(style)) span.textContent = '';
    else if (
      underlined.has(style) &&
      GAP.test(text) &&
      ![span.previousSibling, span.nextSibling].some(isUnderlinedWord)
    )
      span.textContent = '_'.repeat(Math.max(4, text.length));
    // Without a text before it, it is the mark of a footnote.
    else if (text.trim() && span.previousSibling && raised.has(style))
      span.textContent = raisedText(text.trim());
  }
}
