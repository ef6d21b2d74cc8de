import { ask } from '../bridgeMembers';
import type { PickedImage } from '../types/notes/attachment';
import type { ResultEnvelope } from '../types/result';

/** The images of notes, named by their path `images/<file>`. */
export const imagesMembers = {
  saveFromBuffer:
    ask('image:save-from-buffer')<(bytes: Uint8Array, fileName: string) => ResultEnvelope<string>>(),
  saveFromPath:
    ask('image:save-from-path')<(sourcePath: string, originalName: string) => ResultEnvelope<string>>(),
  /** For the address by which an Office program names a picture in what it copies. */
  saveFromOffice: ask('image:save-from-office')<(address: string) => ResultEnvelope<string>>(),
  selectFile: ask('image:select-file')<() => ResultEnvelope<PickedImage>>(),
  /** The absolute path. */
  getPath: ask('image:get-path')<(relativePath: string) => ResultEnvelope<string>>(),
  /** As a data URL. */
  getBase64: ask('image:get-base64')<(relativePath: string) => ResultEnvelope<string>>(),
  /** Fetches one from the web, as a data URL. */
  download: ask('image:download')<(address: string) => ResultEnvelope<string>>(),
  /** Tells whether there was a file. */
  delete: ask('image:delete')<(relativePath: string) => ResultEnvelope<boolean>>(),
} as const;
