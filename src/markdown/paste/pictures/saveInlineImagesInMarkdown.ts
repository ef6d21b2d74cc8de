/*
 * Works in two passes, because `replace` can't wait for a promise: the first stores each different
 * address and notes its path, the second puts the paths into the text.
 */
import { INLINE_PICTURE } from '../../../../common/markdown/inlinePictures';
import { imageAPI } from '../../../api/images/imageAPI';
import { pastedImageFileName } from '../../text/imageSources';
import { decodeDataUrl } from './decodeDataUrl';

/** Stores the pictures that a text carries in itself. One that can't be stored stays in the text. */
export async function saveInlineImagesInMarkdown(
  markdown: string,
  store = imageAPI.saveFromBuffer,
): Promise<string> {
  if (typeof markdown !== 'string' || !/data:image\//i.test(markdown)) return markdown;
  const paths = new Map<string, string>();
  for (const [, url = ''] of markdown.matchAll(INLINE_PICTURE)) {
    // A failure is noted as an empty path, so an address that occurs again is not tried again.
    if (!paths.has(url)) paths.set(url, await tryToStore(url, store));
  }
  // An empty path falls back to the match itself. A function is used because `$&` in a replacement
  // string would be expanded.
  return markdown.replace(INLINE_PICTURE, (target, url: string) => paths.get(url) || target);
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
