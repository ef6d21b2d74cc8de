import { type ClassifiedText, classifyClipboard } from './classifyClipboard';

/** The text of a paste or a drop as Markdown, or as it came when it can't be converted. */
export function readText(transfer: Pick<DataTransfer, 'getData'>, failure: string): ClassifiedText {
  const html = transfer.getData('text/html');
  // A text area counts each line break as one character.
  const plain = transfer.getData('text/plain').replace(/\r\n?/g, '\n');
  try {
    return classifyClipboard({ html, plain });
  } catch (error) {
    console.warn(failure, error);
    return { text: plain, kind: 'plain' };
  }
}
