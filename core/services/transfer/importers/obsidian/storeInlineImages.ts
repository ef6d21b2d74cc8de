import { errorMessage } from '../../../../../common/errorMessage';
import type { ImageService } from '../../../images/ImageService';
import { findExtension, recognisePicture } from '../../../images/imageTypes';
import { changeOutsideCode, findOutsideCode } from '../../outsideCode';

/** The target of a picture: its type, what tells of its encoding, and the data. */
const DATA_IMAGE =
  /(?<=!\[[^[\]\n]{0,1000}\]\()<?data:(image\/[\w.+-]+)([^,()<>\s]*),([^()<>\s]+)>?(?=[ \t)])/g;

/** Stores the pictures that a text carries in itself: their data would make it too long to write in. */
export async function storeInlineImages(
  text: string,
  images: Pick<ImageService, 'saveImage'>,
): Promise<string> {
  if (!text.includes('data:image/')) return text;
  const paths = new Map<string, string>();
  for (const [url, type = '', encoding = '', data = ''] of await findOutsideCode(text, (visible) => [
    ...visible.matchAll(DATA_IMAGE),
  ])) {
    if (paths.has(url)) continue;
    try {
      const isBase64 = /;base64$/i.test(encoding);
      const bytes = isBase64 ? Buffer.from(data, 'base64') : Buffer.from(decodeURIComponent(data));
      const extension = findExtension(type) ?? recognisePicture(bytes);
      if (extension) paths.set(url, await images.saveImage(bytes, `picture${extension}`));
    } catch (error) {
      console.warn('保存内嵌图片失败:', errorMessage(error)); // It stays in the text.
    }
  }
  return changeOutsideCode(text, (visible) => visible.replace(DATA_IMAGE, (url) => paths.get(url) ?? url));
}
