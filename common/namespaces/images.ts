import { request } from '../bridgeMembers';
import type { PickedImage } from '../types/notes/attachment';
import type { ResultEnvelope } from '../types/result';

/** The images of notes, named by their path `images/<file>`. */
export const imagesMembers = {
  saveFromBuffer:
    request('image:save-from-buffer')<(bytes: Uint8Array, fileName: string) => ResultEnvelope<string>>(),
  saveFromPath:
    request('image:save-from-path')<(sourcePath: string, originalName: string) => ResultEnvelope<string>>(),
  selectFile: request('image:select-file')<() => ResultEnvelope<PickedImage>>(),
  /** The absolute path. */
  getPath: request('image:get-path')<(relativePath: string) => ResultEnvelope<string>>(),
  /** As a data URL. */
  getBase64: request('image:get-base64')<(relativePath: string) => ResultEnvelope<string>>(),
  /** Tells whether there was a file. */
  delete: request('image:delete')<(relativePath: string) => ResultEnvelope<boolean>>(),
} as const;
