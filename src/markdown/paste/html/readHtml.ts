import { isCopiedFromEditor, restoreCopied } from './ownMarkup';
import { parsePastedHtml } from './parsePastedHtml';

/** The HTML of a paste or a drop, with all its pictures: some wait for a reader, and others are drawn. */
export function readHtml(transfer: Pick<DataTransfer, 'getData'>): string {
  const html = restoreCopied(transfer.getData('text/html'));
  const hasPictures = /<(?:svg|canvas|img|video)/i.test(html) && !isCopiedFromEditor(html);
  return hasPictures ? parsePastedHtml(html).innerHTML : html;
}
