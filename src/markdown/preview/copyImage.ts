/*
 * Copies an image to the clipboard in up to two tries: first its data as they are, then a PNG
 * drawn from it on a canvas. An error in the first try is logged and leads to the second, and only
 * when that fails too does the user see a failure.
 */
import { notifyError, notifySuccess } from '../../ui/notify/notify';
import { canvasToPngBlob } from '../../utils/media/canvasToPngBlob';
import { decodeDataUrl } from '../paste/pictures/decodeDataUrl';

/** Puts an image on the clipboard, and tells the user how that went. */
export async function copyImage(address: string): Promise<void> {
  try {
    await copyInAnyForm(address);
    notifySuccess('图片已复制到剪贴板');
  } catch (error) {
    console.error('备用复制方法也失败:', error);
    notifyError('复制图片失败');
  }
}

/** As it is, or drawn anew where the clipboard doesn't take its type. */
async function copyInAnyForm(address: string): Promise<void> {
  try {
    await writeToClipboard(await readImage(address));
  } catch (error) {
    console.error('复制图片失败:', error);
    await writeToClipboard(await drawAsPng(address));
  }
}

async function readImage(address: string): Promise<Blob> {
  // Data addresses are decoded here without a request. If that fails, the error leads to the drawn
  // copy like any other.
  if (!address.startsWith('data:')) return (await fetch(address)).blob();
  const image = decodeDataUrl(address);
  if (!image) throw new Error('图片数据无法读取');
  return new Blob([image.buffer.slice()], { type: 'image/png' });
}

async function drawAsPng(address: string): Promise<Blob> {
  const image = new Image();
  // Must be set before src, which starts the loading. A canvas that holds an image from elsewhere,
  // loaded without it, can't be exported.
  image.crossOrigin = 'anonymous';
  image.src = address;
  // The natural size is known only once the image has loaded.
  await image.decode();
  const canvas = document.createElement('canvas');
  canvas.width = image.naturalWidth;
  canvas.height = image.naturalHeight;
  canvas.getContext('2d')?.drawImage(image, 0, 0);
  return canvasToPngBlob(canvas);
}

async function writeToClipboard(image: Blob): Promise<void> {
  await navigator.clipboard.write([new ClipboardItem({ [image.type]: image })]);
}
