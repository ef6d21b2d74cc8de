/*
 * Gives pictures that live inside pasted HTML a stored file, and points their `src` to it. A quick
 * search decides whether the HTML is parsed at all; then `storeSource` gets the bytes of each
 * inline source, by decoding a data URL or fetching a `blob:` address, and hands them to the
 * store. Pictures are handled one after another, so the first failure ends the work and the caller
 * gets an error instead of half-changed HTML.
 */
import { imageAPI } from '../../../api/images/imageAPI';
import { readBytes } from '../../../utils/media/readBytes';
import { pastedImageFileName } from '../../text/imageSources';
import { parseHtml } from '../html/parseHtml';
import { decodeDataUrl } from './decodeDataUrl';

/**
 * Looks anywhere in the HTML, so a mere mention in the words also passes. `INLINE_SOURCE` then
 * decides for each picture.
 */
const INLINE = /data:image\/|blob:/i;
const INLINE_SOURCE = /^(data:image\/|blob:)/i;

/** Stores the pictures that exist only inside pasted HTML, or only as long as their page is open. Fails with the first that can't be stored. */
export async function saveInlineImagesInHtml(html: string, store = imageAPI.saveFromBuffer): Promise<string> {
  if (typeof html !== 'string') return html ?? '';
  // Returned exactly as it came, without the changes that parsing and writing it again can bring.
  if (!INLINE.test(html)) return html;
  const template = parseHtml(html);
  try {
    for (const image of template.content.querySelectorAll('img')) {
      const source = image.getAttribute('src') ?? '';
      if (INLINE_SOURCE.test(source)) image.setAttribute('src', await storeSource(source, store));
    }
  } catch (error) {
    console.warn('[dataUrlImage] 保存粘贴的内联图片失败:', error);
    throw error;
  }
  return template.innerHTML;
}

async function storeSource(source: string, store: typeof imageAPI.saveFromBuffer): Promise<string> {
  const data = /^blob:/i.test(source) ? await readBlob(source) : decodeDataUrl(source);
  if (!data) throw new Error('图片数据无法解析');
  const path = await store(data.buffer, pastedImageFileName(data.mime));
  // An empty path counts as a failure, or the picture would end up with an empty `src`.
  if (!path) throw new Error('图片未保存到本地');
  return path;
}

async function readBlob(url: string) {
  // A rejected request and an answer with an error status end in the same message.
  const answer = await fetch(url).catch(() => undefined);
  if (!answer?.ok) throw new Error('临时图片无法读取');
  const blob = await answer.blob();
  if (!blob.type.startsWith('image/')) throw new Error('临时资源不是图片');
  return { buffer: await readBytes(blob), mime: blob.type };
}
