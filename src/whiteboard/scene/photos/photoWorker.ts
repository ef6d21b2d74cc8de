import { readAsDataUrl } from '../../../utils/media/readAsDataUrl';
import { readBytes } from '../../../utils/media/readBytes';

/** What is needed to show a photo. */
export interface PhotoData {
  readonly file: Blob;
  readonly dataURL: string;
  readonly smallCopy: ImageBitmap;
}

/** In pixels, of the longer side. Most photos on a board are shown smaller. */
const SMALL = 1024;

self.onmessage = async ({ data: address }: MessageEvent<string>) => {
  const photo = await read(address).catch(() => undefined);
  self.postMessage(photo, { transfer: photo ? [photo.smallCopy] : [] });
};

async function read(address: string): Promise<PhotoData> {
  const answer = await fetch(address);
  if (!answer.ok) throw new Error(answer.statusText);
  const file = await answer.blob();
  const bytes = await readBytes(file);
  const smallCopy = await shrink(file, bytes);
  return { file, dataURL: encode(file, bytes) ?? (await readAsDataUrl(file)), smallCopy };
}

/** In a fifth of the time that a reader takes, where the browser can. */
function encode({ type }: Blob, bytes: Uint8Array): string | undefined {
  if (!('toBase64' in bytes) || typeof bytes.toBase64 !== 'function') return undefined;
  return `data:${type};base64,${bytes.toBase64()}`;
}

async function shrink(file: Blob, bytes: BufferSource): Promise<ImageBitmap> {
  const whole = (await decodeSmall(file, bytes)) ?? (await createImageBitmap(file));
  const scale = SMALL / Math.max(whole.width, whole.height);
  if (scale >= 1) return whole;
  const resizeWidth = Math.ceil(whole.width * scale);
  const small = await createImageBitmap(whole, { resizeWidth, resizeQuality: 'medium' });
  whole.close();
  return small;
}

/** A JPEG can be decoded at a fraction of its size, in a third of the time. */
async function decodeSmall({ type }: Blob, data: BufferSource): Promise<ImageBitmap | undefined> {
  if (type !== 'image/jpeg') return undefined;
  const desired = { desiredWidth: SMALL, desiredHeight: SMALL };
  const decoder = new ImageDecoder({ data, type, ...desired });
  const { image } = await decoder.decode();
  // Browsers that don't know it leave photos lying on their side.
  const small = 'rotation' in image ? await createImageBitmap(image) : undefined;
  image.close();
  decoder.close();
  return small;
}
