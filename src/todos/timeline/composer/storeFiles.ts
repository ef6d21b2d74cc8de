/*
 * Stores files through the bridge and describes each one for the composer as an image or a plain
 * file. storeFile takes browser files, while storePath takes paths such as those choosePaths
 * answers. Images go through imageAPI and then toImage, which adds a preview address; the rest go
 * through storeAttachment. An image that fails in storePath is stored as a plain file instead,
 * which storeFile doesn't do.
 */
import { toPageAddress } from '../../../../common/addresses';
import type { StoredAttachment } from '../../../../common/types/notes/attachment';
import type { ResultEnvelope } from '../../../../common/types/result';
import { requireBridge } from '../../../api/bridge';
import { getImageResolver } from '../../../api/images/ImageResolver';
import { imageAPI } from '../../../api/images/imageAPI';
import { imageFileFromBlob } from '../../../api/images/imageFileFromBlob';
import { mediaKind } from '../../../markdown/dialect/storedFiles';
import { attempt } from '../actions/outcomes';
import type { PendingAttachment } from './captureEntry';

/** Nothing when the file can't be stored; the user has heard why. */
export type StoredFile = Omit<PendingAttachment, 'id'> | undefined;

const UNNAMED = '附件';

/** For what is dropped or pasted. The browser seldom tells its path. */
export function storeFile(file: File): Promise<StoredFile> {
  const { attachments, system } = requireBridge();
  const source = system.getPathForFile(file);
  // A function, so that the bytes are read into memory only when there is no source path.
  const readBytes = async () => new Uint8Array(await file.arrayBuffer());
  // Either sign is enough for an image: a file without a type can still be recognised by its name.
  if (!file.type.startsWith('image/') && mediaKind(file.name) !== 'image') {
    const name = file.name || UNNAMED;
    return storeAttachment(name, async () =>
      source ? attachments.saveFromPath(source, name) : attachments.saveFromBuffer(await readBytes(), name),
    );
  }
  return attempt('图片导入失败', async () => {
    // Every pasted screenshot is called "image.png".
    const name = file.name && file.name !== 'image.png' ? file.name : imageFileFromBlob(file, 'clipboard');
    const path = await (source
      ? imageAPI.saveFromPath(source, name)
      : imageAPI.saveFromBuffer(await readBytes(), name));
    return toImage(name, path);
  });
}

/** For what is chosen in the dialog. */
export async function storePath(source: string): Promise<StoredFile> {
  const name = source.split(/[/\\]/).at(-1) || UNNAMED;
  try {
    // The await before toImage matters: without it, its rejection would leave the try and skip the
    // fallback below.
    if (mediaKind(name) === 'image') return await toImage(name, await imageAPI.saveFromPath(source, name));
  } catch (error) {
    console.warn('按图片导入失败，改为附件:', error);
  }
  return storeAttachment(name, () => requireBridge().attachments.saveFromPath(source, name));
}

export async function choosePaths(): Promise<readonly string[]> {
  const answer = await attempt('选择附件失败', () =>
    requireBridge().system.showOpenDialog({ properties: ['openFile', 'multiSelections'] }),
  );
  return answer && !answer.canceled ? answer.filePaths : [];
}

async function toImage(name: string, path: string): Promise<StoredFile> {
  // Without an address the image is still added, just with no preview.
  const address = await getImageResolver().resolve(path);
  return { type: 'image', name, path, previewUrl: address ? toPageAddress(address) : undefined };
}

function storeAttachment(
  name: string,
  save: () => Promise<ResultEnvelope<StoredAttachment>>,
): Promise<StoredFile> {
  return attempt<StoredFile>('附件导入失败', async () => {
    const answer = await save();
    // A refusal comes as an answer, not as a rejection; throwing hands both to attempt in the same
    // way.
    if (!answer.success) throw new Error(answer.error);
    if (!answer.data) throw new Error();
    return { type: 'file', name: answer.data.displayName || name, path: answer.data.relativePath };
  });
}
