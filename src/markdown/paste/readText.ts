import { type ClassifiedText, classifyClipboard } from './classifyClipboard';
import { readHtml } from './html/readHtml';
import { namesPictures, saveNamedPictures } from './pictures/saveNamedPictures';

/** The text of a paste or a drop as Markdown, or as it came when it can't be converted. */
export function readText(transfer: Pick<DataTransfer, 'getData'>, failure: string): ClassifiedText {
  const html = readHtml(transfer);
  // A text area counts each line break as one character.
  const plain = transfer.getData('text/plain').replace(/\r\n?/g, '\n');
  try {
    return classifyClipboard({ html, plain });
  } catch (error) {
    console.warn(failure, error);
    return { text: plain, kind: 'plain' };
  }
}

/** The same, once the pictures are stored of which it only tells where they lie. */
export async function readTextWithPictures(
  ...[transfer, failure]: Parameters<typeof readText>
): Promise<string> {
  const html = readHtml(transfer);
  if (!namesPictures(html)) return readText(transfer, failure).text;
  const plain = transfer.getData('text/plain');
  const stored = await saveNamedPictures(html);
  return readText({ getData: (type) => (type === 'text/html' ? stored : plain) }, failure).text;
}
