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
  restoreFiles(content);
  for (const tag of content.querySelectorAll('.markdown-tag')) tag.replaceWith(...tag.childNodes);
  // Its colour is that of the page.
  for (const mark of content.querySelectorAll('mark[class="markdown-highlight"]'))
    mark.removeAttribute('style');
  for (const image of content.querySelectorAll('img')) {
    const source = image.getAttribute('src') ?? '';
    if (!isOwnAddress(source)) continue;
    image.setAttribute('src', toStoredPath(image.dataset.originalSrc || restoreAppAddress(source)));
  }
  for (const link of content.querySelectorAll('a[href]')) {
    const address = restoreAppAddress(link.getAttribute('href') ?? '');
    if (isOwnAddress(address)) link.replaceWith(...link.childNodes);
    else link.setAttribute('href', address);
  }
}

/** Attached files stand in a note like pictures do. */
export function restoreFiles(content: DocumentFragment): void {
  for (const card of content.querySelectorAll<HTMLElement>('[data-stored-file]')) {
    const address = card.dataset.storedFile ?? '';
    if (!isDocument(address)) continue;
    const file = document.createElement('img');
    file.setAttribute('src', toStoredPath(address));
    file.alt = card.dataset.storedName ?? '';
    card.replaceWith(file);
  }
}

function toStoredPath(address: string): string {
  return address.replace(/^app:\/\/(?=(?:images|attachments)\/)/, '');
}
