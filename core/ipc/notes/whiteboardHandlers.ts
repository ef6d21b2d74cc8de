import path from 'node:path';
import type { ResultEnvelope } from '../../../common/types/result';
import { attempt } from '../../services/attempt';
import {
  getInstance as getImageStorage,
  type ImageStorageService,
} from '../../services/images/ImageStorageService';
import { getShell } from '../../shell';
import { writeFileAtomic } from '../../utils/files/atomicFile';
import { getUserDataPath } from '../../utils/files/userDataPath';

/** The pictures on whiteboards, and the picture of each whiteboard. */
export function registerWhiteboardHandlers(): void {
  const { channels } = getShell();

  channels.handle('whiteboard:save-images', (_sender, images) =>
    askStorage('保存画布图片', (storage) => storage.saveWhiteboardImages(images)),
  );
  channels.handle('whiteboard:load-images', (_sender, fileMap) =>
    askStorage('whiteboard:load-images ', (storage) => storage.loadWhiteboardImages(fileMap)),
  );
  channels.handle('whiteboard:load-image', (_sender, fileName) =>
    askStorage('whiteboard:load-image ', (storage) => storage.loadWhiteboardImage(fileName)),
  );
  channels.handle('whiteboard:delete-images', (_sender, fileMap) =>
    attempt('whiteboard:delete-images ', async () => {
      await getImageStorage().deleteWhiteboardImages(fileMap);
      return { success: true };
    }),
  );
  channels.handle('whiteboard:get-storage-stats', () =>
    askStorage('whiteboard:get-storage-stats ', (storage) => storage.getStorageStats()),
  );
  channels.handle('whiteboard:save-preview', (_sender, preview) =>
    attempt('保存画布预览图', async () => {
      await savePreview(preview);
      return { success: true };
    }),
  );
}

function askStorage<Data>(
  action: string,
  ask: (storage: ImageStorageService) => Promise<Data>,
): Promise<ResultEnvelope<Data>> {
  return attempt(action, async () => ({ success: true, data: await ask(getImageStorage()) }));
}

interface Preview {
  readonly syncId?: string;
  readonly pngBase64?: string;
}

async function savePreview({ syncId, pngBase64 }: Preview): Promise<void> {
  if (!syncId || !pngBase64) throw new Error('参数缺失');
  if (/[\\/]|\.\./.test(syncId)) throw new Error('不允许路径遍历');
  const file = path.join(getUserDataPath(), 'images', 'whiteboard-preview', `${syncId}.png`);
  await writeFileAtomic(file, Buffer.from(pngBase64, 'base64'));
}
