import type { PickedImage } from '../../../common/types/notes/attachment';
import type { ResultEnvelope } from '../../../common/types/result';
import { readBytes } from '../../utils/media/readBytes';
import { requireBridge } from '../bridge';
import { imageFileFromBlob } from './imageFileFromBlob';

const PASTE_MS = 5000;
const SUPPORTED = /\.(jpe?g|png|gif|bmp|webp|svg)$/i;

/** The images of notes. Each request answers the value itself or throws the core's error. */
export const imageAPI = {
  saveFromBuffer: (bytes: Uint8Array, fileName: string) =>
    ask('保存图片失败', () => requireBridge().images.saveFromBuffer(bytes, fileName)),
  saveFromPath: (path: string, fileName: string) =>
    ask('保存图片失败', () => requireBridge().images.saveFromPath(path, fileName)),
  saveFromOffice: (address: string) =>
    ask('保存图片失败', () => requireBridge().images.saveFromOffice(address)),
  selectFile: () => ask('选择图片失败', () => requireBridge().images.selectFile()),
  getPath: (relativePath: string) =>
    ask('获取图片路径失败', () => requireBridge().images.getPath(relativePath)),
  getBase64: (relativePath: string) =>
    ask('获取图片base64失败', () => requireBridge().images.getBase64(relativePath)),
  download: (address: string) => ask('下载图片失败', () => requireBridge().images.download(address)),
  delete: (relativePath: string) => ask('删除图片失败', () => requireBridge().images.delete(relativePath)),

  saveFromClipboard,
  saveFromDragEvent,
  isSupportedImageType: (fileName: string): boolean => SUPPORTED.test(fileName),
} as const;

async function ask<Data>(label: string, request: () => Promise<ResultEnvelope<Data>>): Promise<Data> {
  try {
    const answer = await request();
    if (!answer.success) throw new Error(answer.error);
    // An answer that succeeds carries what its request promises.
    return answer.data as Data;
  } catch (error) {
    console.error(`${label}:`, error);
    throw error;
  }
}

/** Waits for the user's next paste on the page and stores the first image in it. */
async function saveFromClipboard(): Promise<PickedImage> {
  const image = await pastedImage();
  return store(image, imageFileFromBlob(image, 'clipboard'));
}

function pastedImage(): Promise<File> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => {
      document.removeEventListener('paste', take);
      reject(new Error('粘贴超时'));
    }, PASTE_MS);
    function take(event: ClipboardEvent): void {
      clearTimeout(timer);
      event.preventDefault();
      resolve(findImage(event.clipboardData));
    }
    document.addEventListener('paste', take, { once: true });
  });
}

/** Must not wait for anything: the clipboard can be read only while its event lasts. */
async function findImage(clipboard: DataTransfer | null): Promise<File> {
  if (!clipboard?.items) throw new Error('没有找到剪贴板数据');
  const images = [...clipboard.items].filter((item) => item.type.includes('image'));
  const file = images.map((item) => item.getAsFile()).find((image) => image !== null);
  if (!file) throw new Error('剪贴板中没有图片');
  return file;
}

/** Stores the images among the dropped files, in their order. One that can't be stored doesn't hold up the others. */
async function saveFromDragEvent(event: Pick<DragEvent, 'dataTransfer'>): Promise<readonly PickedImage[]> {
  const images = [...(event.dataTransfer?.files ?? [])].filter((file) => file.type.startsWith('image/'));
  if (images.length === 0) throw new Error('没有找到图片文件');
  const stored: PickedImage[] = [];
  for (const image of images) {
    try {
      stored.push(await store(image, image.name));
    } catch (error) {
      console.error(`保存图片 ${image.name} 失败:`, error);
    }
  }
  return stored;
}

async function store(file: File, fileName: string): Promise<PickedImage> {
  const bytes = await readBytes(file);
  return { imagePath: await imageAPI.saveFromBuffer(bytes, fileName), fileName };
}
