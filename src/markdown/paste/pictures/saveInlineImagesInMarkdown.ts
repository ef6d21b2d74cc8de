import { imageAPI } from '../../../api/images/imageAPI';
import { pastedImageFileName } from '../../text/imageSources';
import { decodeDataUrl } from './decodeDataUrl';

/**
 * An image whose target is a data URL, when the last group matches. Everything behind the label is optional, so that what
 * only begins like one is passed over as a whole and not searched again from each of its letters.
 */
const DATA_IMAGE = /(!\[[^\]\r\n]*\]?)(?:\(<?(data:image\/[^)>\r\n]*)(>?\))?)?/gi;

/** Stores the pictures that a text carries in itself. One that can't be stored stays in the text. */
export async function saveInlineImagesInMarkdown(
  markdown: string,
  store = imageAPI.saveFromBuffer,
): Promise<string> {
  if (typeof markdown !== 'string' || !/data:image\//i.test(markdown)) return markdown;
  const paths = new Map<string, string>();
  for (const [, , url, end] of markdown.matchAll(DATA_IMAGE)) {
    if (url && end && !paths.has(url)) paths.set(url, await tryToStore(url, store));
  }
  return markdown.replace(DATA_IMAGE, (image: string, label: string, url?: string, end?: string) => {
    const path = url && end && paths.get(url);
    return path ? `${label}(${path})` : image;
  });
}

async function tryToStore(url: string, store: typeof imageAPI.saveFromBuffer): Promise<string> {
  const data = decodeDataUrl(url);
  if (!data) return '';
  try {
    return await store(data.buffer, pastedImageFileName(data.mime));
  } catch (error) {
    console.error('[dataUrlImage] 保存粘贴的内联图片失败:', error);
    return '';
  }
}
