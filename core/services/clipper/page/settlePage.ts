// Stands in until its readers call `settleHtml`.
import type { Root } from '../../../../common/html/dom';
import { loadPictures, settleAddresses as makeAbsolute } from '../../../../common/html/pictures';

export { toAbsolute } from '../../../../common/html/pictures';
export { settleChoices } from '../../../../common/html/switches';

export function settleAddresses(root: Root, base: string): void {
  loadPictures(root, { base });
  // Runs second, so that it sees the tree as loadPictures leaves it.
  makeAbsolute(root, base);
}

/**
 * Unlike settleAddresses it takes no base, passes isSaved instead and has no makeAbsolute step.
 */
export function loadLazyImages(root: Root): void {
  loadPictures(root, { isSaved: true });
}
