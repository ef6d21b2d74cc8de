import { errorMessage } from '../../../../../common/errorMessage';
import { INLINE_PICTURE } from '../../../../../common/markdown/inlinePictures';
import type { ImageService } from '../../../images/ImageService';
import { findExtension, recognisePicture } from '../../../images/imageTypes';
import { changeOutsideCode, findOutsideCode } from '../../outsideCode';

/** Its type, what tells of its encoding, and the data. */
const DATA = /^data:(image\/[\w.+-]+)([^,]*),(.+)$/is;

/** Stores the pictures that a text carries in itself: their data would make it too long to write in. */
export async function storeInlineImages(
  text: string,
  images: Pick<ImageService, 'saveImage'>,
): Promise<string> {
  if (!text.includes('data:image/')) return text;
  const paths = new Map<string, string>();
  for (const [, url = ''] of await findOutsideCode(text, (visible) => [
    ...visible.matchAll(INLINE_PICTURE),
  ])) {
    if (paths.has(url)) continue;
    const [, type = '', encoding = '', data = ''] = DATA.exec(url) ?? [];
    try {
      const isBase64 = /;base64$/i.test(encoding);
      const bytes = isBase64 ? Buffer.from(data, 'base64') : Buffer.from(decodeURIComponent(data));
      const extension = findExtension(type) ?? recognisePicture(bytes);
      if (extension) paths.set(url, await images.saveImage(bytes, `picture${extension}`));
    } catch (error) {
      console.warn('保存内嵌图片失败:', errorMessage(error)); // It stays in the text.
    }
  }
  return changeOutsideCode(text, (visible) =>
    visible.replace(INLINE_PICTURE, (target, url: string) => paths.get(url) ?? target),
  );
}
