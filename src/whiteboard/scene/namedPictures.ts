import { decodePercent } from '../../../common/markdown/decodePercent';
import { imageAPI } from '../../api/images/imageAPI';
import { decodeDataUrl } from '../../markdown/paste/pictures/decodeDataUrl';

/** Reads a picture that a note or a page names. The core fetches those of the web, which seldom let another page read them. */
export async function readNamedPicture(address: string): Promise<File> {
  const data = decodeDataUrl(await findData(address));
  if (!data?.mime.startsWith('image/')) throw new Error('图片数据无法解析');
  return new File([new Uint8Array(data.buffer)], 'picture', { type: data.mime });
}

function findData(address: string): Promise<string> | string {
  if (/^data:/i.test(address)) return address;
  if (/^https?:/i.test(address)) return imageAPI.download(address);
  return imageAPI.getBase64(decodePercent(address.replace(/^app:\/\//, '')));
}
