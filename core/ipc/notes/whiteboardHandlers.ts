/*
 * Connects the whiteboard channels to the store of pictures and to one preview file for each
 * whiteboard. The work of a request runs inside attemptData, whose first argument begins the
 * message that is logged on failure. The store is fetched within that work, so failing to get it
 * is answered like any other failure. Previews go past the store: savePreview checks and writes
 * them itself.
 */
import path from 'node:path';
import { attemptData } from '../../services/attempt';
import { getInstance as getImageStorage } from '../../services/images/ImageStorageService';
import { getShell } from '../../shell';
import { writeFileAtomic } from '../../utils/files/atomicFile';
import { getUserDataPath } from '../../utils/files/userDataPath';

/** The pictures on whiteboards, and the picture of each whiteboard. */
export function registerWhiteboardHandlers(): void {
  const { channels } = getShell();

  channels.handle('whiteboard:save-images', (_sender, images) =>
    attemptData('保存画布图片', () => getImageStorage().saveWhiteboardImages(images)),
  );
  channels.handle('whiteboard:load-images', (_sender, fileMap) =>
    attemptData('whiteboard:load-images ', () => getImageStorage().loadWhiteboardImages(fileMap)),
  );
  channels.handle('whiteboard:load-image', (_sender, fileName) =>
    attemptData('whiteboard:load-image ', () => getImageStorage().loadWhiteboardImage(fileName)),
  );
  channels.handle('whiteboard:delete-images', (_sender, fileMap) =>
    attemptData('whiteboard:delete-images ', () => getImageStorage().deleteWhiteboardImages(fileMap)),
  );
  channels.handle('whiteboard:get-storage-stats', () =>
    attemptData('whiteboard:get-storage-stats ', () => getImageStorage().getStorageStats()),
  );
  channels.handle('whiteboard:save-preview', (_sender, preview) =>
    attemptData('保存画布预览图', () => savePreview(preview)),
  );
}

interface Preview {
  readonly syncId?: string;
  readonly pngBase64?: string;
}

async function savePreview({ syncId, pngBase64 }: Preview): Promise<void> {
  if (!syncId || !pngBase64) throw new Error('参数缺失');
  // syncId becomes a file name, so a slash, a backslash or two dots in a row are refused: '../w'
  // fails, 'w-1' passes.
  if (/[\\/]|\.\./.test(syncId)) throw new Error('不允许路径遍历');
  // The same syncId gives the same path, so a later preview takes the place of the earlier one.
  const file = path.join(getUserDataPath(), 'images', 'whiteboard-preview', `${syncId}.png`);
  await writeFileAtomic(file, Buffer.from(pngBase64, 'base64'));
}
