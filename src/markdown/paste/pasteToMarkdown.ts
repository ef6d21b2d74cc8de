import { imageAPI } from '../../api/images/imageAPI';
import { imageFileFromBlob } from '../../api/images/imageFileFromBlob';
import { readBytes } from '../../utils/media/readBytes';
import type { ClassifiedText } from './classifyClipboard';
import { imageMarkdown } from './imageMarkdown';
import { saveInlineImagesInMarkdown } from './pictures/saveInlineImagesInMarkdown';
import { readText } from './readText';

interface Paste {
  readonly text: string;
  readonly images: readonly File[];
}

/** As the browser hands it over. */
interface Clipboard extends Pick<DataTransfer, 'getData'> {
  readonly items: Iterable<Pick<DataTransferItem, 'type' | 'getAsFile'>>;
}

/**
 * What a paste adds to a note, as soon as its pictures are stored. Nothing when the text area's own way of pasting will do.
 * The clipboard can be read only while its event lasts, so that happens before this returns.
 */
export function pasteToMarkdown(
  clipboard: Clipboard,
  store = imageAPI.saveFromBuffer,
): Promise<string> | undefined {
  const images = readImages(clipboard);
  const content = readText(clipboard, '剪贴板转换失败，回退纯文本:');
  if (images.length === 0 && content.kind === 'plain') return undefined;
  return storePaste(withoutRepeats(content, images), store);
}

function readImages(clipboard: Clipboard): readonly File[] {
  return [...clipboard.items]
    .filter(({ type }) => type.startsWith('image/'))
    .map((item) => item.getAsFile())
    .filter((file) => file !== null);
}

/** Browsers add the picture that their HTML points to, and spreadsheets one of the cells. */
function withoutRepeats({ text, kind }: ClassifiedText, images: readonly File[]): Paste {
  if (images.length === 0 || kind === 'table-html') return { text, images: [] };
  const isOnePicture = /^!\[[^\]]*\]\([^)\s]*\)$/.test(text);
  return { text: isOnePicture ? '' : text, images };
}

async function storePaste({ text, images }: Paste, store: typeof imageAPI.saveFromBuffer): Promise<string> {
  const pictures: string[] = [];
  for (const image of images) {
    const name = imageFileFromBlob(image, 'clipboard');
    const path = await store(await readBytes(image), name);
    pictures.push(imageMarkdown(name, path));
  }
  const markdown = await saveInlineImagesInMarkdown(text.trimEnd(), store);
  return [markdown, pictures.join('\n')].filter((part) => part !== '').join('\n\n');
}
