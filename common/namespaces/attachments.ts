import { ask } from '../bridgeMembers';
import type { StoredAttachment } from '../types/notes/attachment';
import type { ResultEnvelope } from '../types/result';

/** A reference is a path such as `attachments/<file>`, with or without `app://` in front. */
export const attachmentsMembers = {
  saveFromPath: ask('attachments:save-from-path')<
    (sourcePath: string, displayName?: string) => ResultEnvelope<StoredAttachment>
  >(),
  /** Gives the copy of a text a file of its own. Answers its path. */
  copy: ask('attachments:copy')<(reference: string) => ResultEnvelope<string>>(),
  saveFromBuffer: ask('attachments:save-from-buffer')<
    (bytes: Uint8Array, fileName: string) => ResultEnvelope<StoredAttachment>
  >(),
  open: ask('attachments:open')<(reference: string) => ResultEnvelope>(),
  /** Images up to 6 MB. */
  readAsDataURL: ask('attachments:read-as-data-url')<(reference: string) => ResultEnvelope<string>>(),
} as const;
