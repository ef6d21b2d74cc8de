import { imageAPI } from '../../api/images/imageAPI';
import { imageFileFromBlob, isShownPicture } from '../../api/images/imageFileFromBlob';
import { readBytes } from '../../utils/media/readBytes';
import type { ClassifiedText } from './classifyClipboard';
import { type Clipboard, holdsOnlyFiles } from './copiedFiles';
import { imageMarkdown } from './imageMarkdown';
import { saveInlineImagesInMarkdown } from './pictures/saveInlineImagesInMarkdown';
import { readText, readTextWithPictures } from './readText';
import { isImageFile, storeEach } from './storeEach';
import { storeFile } from './storeFile';

const FAILURE = '剪贴板转换失败，回退纯文本:';

interface Paste {
  readonly text: string | Promise<string>;
  readonly files: readonly File[];
}

/**
 * What a paste adds to a note, as soon as its files are stored. Nothing when the text area's own way of pasting will do.
 * The clipboard can be read only while its event lasts, so that happens before this returns.
 */
export function pasteToMarkdown(
  clipboard: Clipboard,
  store = imageAPI.saveFromBuffer,
): Promise<string> | undefined {
  if (holdsOnlyFiles(clipboard)) return storePaste({ text: '', files: [...clipboard.files] }, store);
  const images = [...clipboard.files].filter(isImageFile);
  const content = readText(clipboard, FAILURE);
  if (images.length === 0 && content.kind === 'plain') return undefined;
  const { text, files } = withoutRepeats(content, images);
  return storePaste({ text: text && readTextWithPictures(clipboard, FAILURE), files }, store);
}

/** Browsers add the picture that their HTML points to, and spreadsheets one of the cells. */
function withoutRepeats({ text, kind }: ClassifiedText, images: readonly File[]) {
  if (images.length === 0 || kind === 'table-html') return { text, files: [] };
  const isOnePicture = /^!\[[^\]]*\]\([^)\s]*\)$/.test(text);
  return { text: isOnePicture ? '' : text, files: images };
}

async function storePaste({ text, files }: Paste, store: typeof imageAPI.saveFromBuffer): Promise<string> {
  const storePicture = async (image: File) => {
    const name = imageFileFromBlob(image, 'clipboard');
    return imageMarkdown(name, await store(await readBytes(image), name));
  };
  const stored = await storeEach(files, (file) =>
    isShownPicture(file) ? storePicture(file) : storeFile(file),
  );
  const markdown = await saveInlineImagesInMarkdown((await text).trimEnd(), store);
  return [markdown, stored.join('\n')].filter((part) => part !== '').join('\n\n');
}
