import { request } from '../bridgeMembers';
import type { StoredAttachment } from '../types/notes/attachment';
import type { ResultEnvelope } from '../types/result';

/** A reference is a path such as `attachments/<file>`, with or without `app://` in front. */
export const attachmentsMembers = {
  saveFromPath: request('attachments:save-from-path')<
    (sourcePath: string, displayName?: string) => ResultEnvelope<StoredAttachment>
  >(),
  saveFromBuffer: request('attachments:save-from-buffer')<
    (bytes: Uint8Array, fileName: string) => ResultEnvelope<StoredAttachment>
  >(),
  open: request('attachments:open')<(reference: string) => ResultEnvelope>(),
  /** Images up to 6 MB. */
  readAsDataURL: request('attachments:read-as-data-url')<(reference: string) => ResultEnvelope<string>>(),
} as const;
