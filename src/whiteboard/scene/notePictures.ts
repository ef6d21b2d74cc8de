import { decodePercent } from '../../../common/markdown/decodePercent';
import { imageAPI } from '../../api/images/imageAPI';

const ADDRESS = 'data-stored-src';

/** Pictures that are dragged or copied in a note come as HTML that names their files. Words beside them make it a text. */
export function findNotePictures(html: string): readonly string[] {
  if (!html.includes(ADDRESS)) return [];
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  if (body.textContent?.trim()) return [];
  return [...body.querySelectorAll(`img[${ADDRESS}]`)].map((image) => image.getAttribute(ADDRESS) ?? '');
}

export async function readNotePicture(address: string): Promise<File> {
  const path = decodePercent(address);
  const [, type = '', data = ''] = /^data:([^;,]+);base64,(.*)$/s.exec(await imageAPI.getBase64(path)) ?? [];
  const bytes = Uint8Array.from(atob(data), (character) => character.charCodeAt(0));
  return new File([bytes], path, { type });
}
