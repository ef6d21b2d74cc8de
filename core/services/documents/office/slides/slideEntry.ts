import { descendants, elementChildren, type XmlDocument, type XmlElement } from '../../../../utils/xml';
import type { ZipView } from '../../containers/zip';
import { xmlEntry } from '../archiveEntries';

/** A slide, or its page of notes. What stands there in several forms, for older programs, is left with one. */
export async function slideEntry(zip: ZipView, path: string): Promise<XmlDocument | null> {
  const page = await xmlEntry(zip, path);
  for (const content of descendants(page, 'AlternateContent')) {
    for (const child of elementChildren(findForm(content))) content.parentNode?.insertBefore(child, content);
    content.parentNode?.removeChild(content);
  }
  return page;
}

/** A text with a formula comes first as text, and then as a picture of it; what was drawn by hand only as a picture. */
function findForm(content: XmlElement): XmlElement | undefined {
  const forms = elementChildren(content);
  const hasText = (form: XmlElement) => descendants(form, 't').some(({ textContent }) => textContent?.trim());
  return forms.find(hasText) ?? forms.at(-1);
}
