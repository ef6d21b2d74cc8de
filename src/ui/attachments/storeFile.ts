/*
 * Stores a file at once and answers with what a waiting attachment needs, except for the id, which
 * the caller adds. Pictures go through the image API and get a preview address; everything else
 * goes through the bridge's attachments. `storeFile` serves browser `File` objects, whose bytes
 * may have to be read, while `storeChosen` always has a path. Failures come out as rejections,
 * whichever way was taken.
 */
import { toPageAddress } from '../../../common/addresses';
import type { StoredAttachment } from '../../../common/types/notes/attachment';
import type { ResultEnvelope } from '../../../common/types/result';
import { requireBridge } from '../../api/bridge';
import { getImageResolver } from '../../api/images/ImageResolver';
import { imageAPI } from '../../api/images/imageAPI';
import { imageFileFromBlob, isShownPicture } from '../../api/images/imageFileFromBlob';

/** A file that is stored already and waits for its note. */
export interface PendingAttachment {
  readonly id: string;
  readonly type: 'image' | 'audio' | 'file';
  readonly name: string;
  /** In the user-data folder. */
  readonly path: string;
  readonly previewUrl?: string;
}

export type StoredFile = Omit<PendingAttachment, 'id'>;

/** What is chosen in the dialog. */
export interface ChosenFile extends Pick<File, 'name' | 'type'> {
  readonly path: string;
}

export const UNNAMED = '附件';

/** For what is dropped or pasted. The browser seldom tells its path. */
export async function storeFile(file: File): Promise<StoredFile> {
  const { attachments, system } = requireBridge();
  const source = system.getPathForFile(file);
  // A function, so that a file is read into memory only when there is no source path to copy from.
  const readBytes = async () => new Uint8Array(await file.arrayBuffer());
  if (!isShownPicture(file)) {
    const name = file.name || UNNAMED;
    return storeAttachment(name, async () =>
      source ? attachments.saveFromPath(source, name) : attachments.saveFromBuffer(await readBytes(), name),
    );
  }
  const newName = imageFileFromBlob(file, 'clipboard');
  const path = await (source
    ? imageAPI.saveFromPath(source, newName)
    : imageAPI.saveFromBuffer(await readBytes(), newName));
  // Every pasted screenshot is called "image.png".
  return toImage(file.name && file.name !== 'image.png' ? file.name : newName, path);
}

export async function storeChosen(file: ChosenFile): Promise<StoredFile> {
  const { name, path } = file;
  // The picture is awaited inside the `try`, so that a rejected import is caught here and the file
  // is stored as a plain attachment instead of being lost.
  try {
    if (isShownPicture(file))
      return await toImage(name, await imageAPI.saveFromPath(path, imageFileFromBlob(file)));
  } catch (error) {
    console.warn('按图片导入失败，改为附件:', error);
  }
  return storeAttachment(name, () => requireBridge().attachments.saveFromPath(path, name));
}

async function toImage(name: string, path: string): Promise<StoredFile> {
  // The picture is stored by now, so a missing address only costs the preview: the chip then falls
  // back to its symbol.
  const address = await getImageResolver().resolve(path);
  return { type: 'image', name, path, previewUrl: address ? toPageAddress(address) : undefined };
}

async function storeAttachment(
  name: string,
  save: () => Promise<ResultEnvelope<StoredAttachment>>,
): Promise<StoredFile> {
  // The bridge reports failure in its answer and not only by rejecting, so both `success` and
  // `data` are checked before a path is handed out.
  const answer = await save();
  if (!answer.success) throw new Error(answer.error);
  if (!answer.data) throw new Error();
  return { type: 'file', name: answer.data.displayName || name, path: answer.data.relativePath };
}
