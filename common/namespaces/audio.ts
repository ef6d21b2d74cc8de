import { ask } from '../bridgeMembers';
import type { ResultEnvelope } from '../types/result';

export const audioMembers = {
  /** Answers `audio/<file>`. */
  saveFromBuffer:
    ask('audio:save-from-buffer')<(bytes: Uint8Array, fileName: string) => ResultEnvelope<string>>(),
  /** Writes a piece of what is being recorded to the disk, where a crash leaves it for the next start. */
  keepPiece:
    ask('audio:keep-piece')<(fileName: string, position: number, piece: Uint8Array) => ResultEnvelope>(),
  /** For a recording that has been saved. */
  dropPieces: ask('audio:drop-pieces')<(fileName: string) => ResultEnvelope>(),
  /** Answers an address that can be played. */
  resolveSource: ask('audio:resolve-source')<(source: string) => ResultEnvelope<string>>(),
} as const;
