import { isOwnAddress } from '../../../../common/addresses';
import { isDocument } from '../../../../common/markdown/storedFiles';
import { findOwnMarkdown, restoreAppAddress } from './ownMarkup';

/**
 * What was copied from a drawn note, such as an older version or one in the trash: pictures, files and links as notes have them. The
 * addresses of the pages themselves lead nowhere after a restart.
 */
export function restoreOwnParts(content: DocumentFragment): void {
  for (const link of content.querySelectorAll('[data-wiki-text], [data-wiki-target]')) {
    link.replaceWith(findOwnMarkdown(link) ?? '');
  }
  for (const card of content.querySelectorAll<HTMLElement>('[data-stored-file]')) {
    const address = card.dataset.storedFile ?? '';
    if (!isDocument(address)) continue;
    const file = document.createElement('img');
    file.setAttribute('src', address);
    file.alt = card.dataset.storedName ?? '';
    card.replaceWith(file);
  }
  for (const image of content.querySelectorAll('img')) {
    const source = image.getAttribute('src') ?? '';
    if (!isOwnAddress(source)) continue;
    const address = restoreAppAddress(source).replace(/^app:\/\/(?=images\/)/, '');
    image.setAttribute('src', image.dataset.originalSrc || address);
  }
  for (const link of content.querySelectorAll('a[href]')) {
    const address = restoreAppAddress(link.getAttribute('href') ?? '');
    if (isOwnAddress(address)) link.replaceWith(...link.childNodes);
    else link.setAttribute('href', address);
  }
}
