import { ask } from '../bridgeMembers';
import type {
  WhiteboardFileMap,
  WhiteboardFileRef,
  WhiteboardImages,
  WhiteboardStorageStats,
} from '../types/notes/whiteboard';
import type { ResultEnvelope } from '../types/result';

export const whiteboardMembers = {
  /** Fails as a whole when one of the images can't be stored. */
  saveImages:
    ask('whiteboard:save-images')<
      (images: WhiteboardImages) => ResultEnvelope<Readonly<Record<string, WhiteboardFileRef>>>
    >(),
  /** Leaves out images whose file can't be read. */
  loadImages:
    ask('whiteboard:load-images')<(fileMap: WhiteboardFileMap) => ResultEnvelope<WhiteboardImages>>(),
  /** As a data URL. */
  loadImage: ask('whiteboard:load-image')<(fileName: string) => ResultEnvelope<string>>(),
  deleteImages: ask('whiteboard:delete-images')<(fileMap: WhiteboardFileMap) => ResultEnvelope>(),
  getStorageStats: ask('whiteboard:get-storage-stats')<() => ResultEnvelope<WhiteboardStorageStats>>(),
  /** The picture that stands for the whiteboard elsewhere, as base64 without a prefix. */
  savePreview: ask('whiteboard:save-preview', ['syncId', 'pngBase64'])<
    (syncId: string, pngBase64: string) => ResultEnvelope,
    (preview: { readonly syncId: string; readonly pngBase64: string }) => ResultEnvelope
  >(),
} as const;
