import { isCopiedFromEditor, isCopiedFromPreview } from '../../markdown/paste/html/ownMarkup';
import { readHtml } from '../../markdown/paste/html/readHtml';
import { saveInlineImagesInMarkdown } from '../../markdown/paste/pictures/saveInlineImagesInMarkdown';

/** What was copied or dragged out of a note, as it stood there. Nothing for what comes from elsewhere. */
export function readCopied(transfer: Pick<DataTransfer, 'getData'>): Promise<string> | undefined {
  const html = readHtml(transfer);
  return isCopiedFromEditor(html) || isCopiedFromPreview(html) ? write(html) : undefined;
}

async function write(html: string): Promise<string> {
  const { copiedToMarkdown } = await import('../../richtext/paste/copiedToMarkdown');
  return saveInlineImagesInMarkdown(copiedToMarkdown(html));
}
