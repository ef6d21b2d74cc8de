/*
 * Turns the name that a page gives into a path below the images folder and hands the picture to
 * the service. Download and upload share locate, which demands an enabled service and a valid
 * name, and they answer errors with a failure reply. The channels for unused pictures pass their
 * days on and let errors through.
 */
import path from 'node:path';
import { SYNC_IS_OFF, type V3SyncService } from '../../services/sync/V3SyncService';
import { getUserDataPath } from '../../utils/files/userDataPath';
import { toFailure } from '../failures';
import type { HandlerEntry } from '../helpers';

const ILLEGAL_PATH = '非法的图片相对路径';
/**
 * Allows images/ itself and two named subfolders, one level deep: images/whiteboard/a.png fits,
 * images/sub/a.png doesn't.
 */
const IMAGE_PATH = /^images\/(whiteboard\/|whiteboard-preview\/)?[^/]+\.(png|jpe?g|gif|webp|svg|bmp|avif)$/i;

/** The channels for single pictures. A page can name no file outside the picture folders. */
export function imageEntries(service: V3SyncService): readonly HandlerEntry[] {
  const locate = (given: unknown) => {
    if (!service.isEnabled) throw new Error(SYNC_IS_OFF);
    const relativePath = normalizeImagePath(given);
    return { relativePath, localPath: path.join(getUserDataPath(), relativePath) };
  };
  return [
    {
      channel: 'sync:download-image',
      handler: async (_sender, given) => {
        try {
          const { relativePath, localPath } = locate(given);
          await service.downloadImage(relativePath, localPath);
          return { success: true, localPath };
        } catch (error) {
          return logFailure(service, '下载图片失败', error);
        }
      },
    },
    {
      channel: 'sync:upload-image',
      handler: async (_sender, source, given) => {
        try {
          const { relativePath, localPath } = locate(given);
          // The source must be the very file that the name leads to, or a page could send any file
          // under a picture's name.
          if (typeof source !== 'string' || path.resolve(source) !== localPath) throw new Error(ILLEGAL_PATH);
          await service.uploadImage(localPath, relativePath);
          return { success: true };
        } catch (error) {
          return logFailure(service, '上传图片失败', error);
        }
      },
    },
    {
      channel: 'sync:get-unused-images-stats',
      // Turns null into undefined and keeps 0, which is a valid number of days.
      handler: (_sender, days) => service.getUnusedImagesStats(days ?? undefined),
    },
    {
      channel: 'sync:cleanup-unused-images',
      handler: (_sender, days) => service.cleanupUnusedImages(days ?? undefined),
    },
  ];
}

function normalizeImagePath(given: unknown): string {
  if (typeof given !== 'string' || given.trim() === '') throw new Error('无效的图片路径');
  // For example, /whiteboard/a.png?x=1 loses its query, then its slash, and becomes
  // images/whiteboard/a.png. Two dots are refused anywhere, even in a..b.png.
  const [withoutQuery = ''] = given.trim().split('?');
  const cleaned = withoutQuery.replace(/^\.?\/+/, '');
  if (cleaned === '' || /\.\.|[<>*:"|\\]/.test(cleaned)) throw new Error(ILLEGAL_PATH);
  const relativePath = cleaned.startsWith('images/') ? cleaned : `images/${cleaned}`;
  if (!IMAGE_PATH.test(relativePath)) throw new Error('不支持同步的图片路径');
  return relativePath;
}

/** Pages ask for every picture that is missing, also where nobody synchronises. */
function logFailure({ isEnabled }: V3SyncService, what: string, error: unknown) {
  if (isEnabled) console.error(`[SyncIPCHandler] ${what}:`, error);
  return toFailure(error);
}
