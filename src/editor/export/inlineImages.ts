import { toPageAddress } from '../../../common/addresses';
import { getImageResolver } from '../../api/images/ImageResolver';
import { imageAPI } from '../../api/images/imageAPI';
import { PAGE_WIDTH } from '../../markdown/paste/pictures/embedPictures';
import { isAttachment } from '../../markdown/preview/storedFiles/storedFileKind';
import { measurePicture } from '../../utils/media/measurePicture';
import { readAsDataUrl } from '../../utils/media/readAsDataUrl';

/** Puts the stored pictures into the page itself. Those that can't be read are left out. */
export async function inlineImages(page: ParentNode): Promise<void> {
  await Promise.all([...page.querySelectorAll('img')].map(inlineImage));
}

async function inlineImage(image: HTMLImageElement): Promise<void> {
  const source = image.getAttribute('src') || image.dataset.originalSrc || '';
  if (!source || /^(?:data:|https?:\/\/|file:\/\/)/i.test(source)) return;
  try {
    const picture = await readPicture(source.replace(/^app:\/\//i, '').replace(/\?.*$/s, ''));
    image.setAttribute('src', picture);
    // For word processors, which don't read the styles: they would cut a photo at the edge of the page, or the columns beside it.
    const { width = 0 } = (await measurePicture(picture)) ?? {};
    const room = Math.floor(PAGE_WIDTH / (image.closest('tr')?.cells.length ?? 1));
    if (width > room) image.width = room;
  } catch (error) {
    console.warn('[exportNoteDocument] 图片无法导出:', source, error);
    image.removeAttribute('src');
  }
}

async function readPicture(path: string): Promise<string> {
  // Attached pictures lie outside the folder of the others.
  if (isAttachment(path)) return fetchPicture(toPageAddress(`app://${path}`));
  // It may have to come from the sync folder first.
  await getImageResolver().resolveLocalPath(path);
  return imageAPI.getBase64(path);
}

async function fetchPicture(address: string): Promise<string> {
  const answer = await fetch(address);
  if (!answer.ok) throw new Error(`HTTP ${answer.status}`);
  return readAsDataUrl(await answer.blob());
}
