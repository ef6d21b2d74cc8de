import { request } from '../bridgeMembers';
import type { ResultEnvelope } from '../types/result';

export const audioMembers = {
  /** Answers `audio/<file>`. */
  saveFromBuffer:
    request('audio:save-from-buffer')<(bytes: Uint8Array, fileName: string) => ResultEnvelope<string>>(),
  /** Answers an address that can be played. */
  resolveSource: request('audio:resolve-source')<(source: string) => ResultEnvelope<string>>(),
} as const;
