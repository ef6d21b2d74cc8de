import { isOfficeMarkup } from '../../../../common/markdown/officeMarkup';
import { imageAPI } from '../../../api/images/imageAPI';
import { notifyWarning } from '../../../ui/notify/notify';
import { isCopiedFromEditor } from '../html/ownMarkup';
import { parseHtml } from '../html/parseHtml';

/** Whether copied HTML has pictures of which it tells only where they lie on this computer. What was copied in a note stays as it is. */
export function namesPictures(html: string): boolean {
  return /<img\b[^>]*\ssrc=["']?file:/i.test(html) && !isCopiedFromEditor(html);
}

/**
 * Stores them while they are there: Office programs delete them soon. Those that can't be had are left out, and the user is told,
 * as no note could show them.
 */
export async function saveNamedPictures(html: string): Promise<string> {
  const template = parseHtml(html);
  const isFromOffice = isOfficeMarkup(html);
  let missing = 0;
  for (const image of template.content.querySelectorAll('img')) {
    const source = image.getAttribute('src') ?? '';
    if (!/^file:/i.test(source)) continue;
    const path = isFromOffice && (await imageAPI.saveFromOffice(source).catch(() => ''));
    if (path) image.setAttribute('src', path);
    else {
      image.remove();
      missing += 1;
    }
  }
  tellMissing(missing);
  return template.innerHTML;
}

/** For a field that takes only the words of such a text, and pictures by themselves. */
export function tellNamedPictures(clipboard: Pick<DataTransfer, 'getData'>): void {
  tellMissing(countNamedPictures(clipboard));
}

export function countNamedPictures(clipboard: Pick<DataTransfer, 'getData'>): number {
  const html = clipboard.getData('text/html');
  return namesPictures(html) ? parseHtml(html).content.querySelectorAll('img[src^="file:" i]').length : 0;
}

function tellMissing(count: number): void {
  if (count > 0) notifyWarning(`有 ${count} 张图片没有粘贴进来，请单独复制它们再粘贴`);
}
