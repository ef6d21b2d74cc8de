import { formulaLine } from '../../../../../common/html/mathMarkup';
import { attr, descendants, type XmlElement, xmlDocument } from '../../../../utils/xml';
import type { ZipView } from '../../containers/zip';
import { entryAtAddress } from '../archiveEntries';

const FORMULA = /^(?:<[?!][^>]*>|\s)*<(?:\w+:)?math[\s>]/;

/** Each is a file of its own, beside a picture of it that no page can show. */
export async function readFormulas(body: XmlElement, zip: ZipView): Promise<void> {
  for (const object of descendants(body, 'object')) {
    const text = await zip.text(entryAtAddress('content.xml', `${attr(object, 'href')}/content.xml`));
    if (!text || !FORMULA.test(text)) continue;
    // One that is damaged stays a picture.
    const formula = (await xmlDocument(text).catch(() => null))?.documentElement;
    if (formula && object.parentNode) object.parentNode.textContent = formulaLine(formula);
  }
}
