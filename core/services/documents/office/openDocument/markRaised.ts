import { raisedText } from '../../../../../common/markdown/raisedText';
import { attr, descendants, isXmlElement, type XmlDocument } from '../../../../utils/xml';
import { odfInline } from './odfInline';

/** Only a style tells that a text is raised, so it is marked before the text is read. */
export function markRaised(document: XmlDocument): void {
  const styles = new Set<string | null>();
  for (const looks of descendants(document, 'text-properties')) {
    const style = looks.parentNode;
    if (!style || !isXmlElement(style)) continue;
    if (/^(?:super|[1-9])/.test(attr(looks, 'text-position') ?? '')) styles.add(attr(style, 'name'));
  }
  if (styles.size === 0) return;
  for (const span of descendants(document, 'span')) {
    const text = odfInline(span).trim();
    // Without a text before it, it is the mark of a footnote.
    if (text && span.previousSibling && styles.has(attr(span, 'style-name')))
      span.textContent = raisedText(text);
  }
}
