import { ask, request } from '../bridgeMembers';
import type { ConversationHead, ConversationMetadata, ConversationRecord } from '../types/ai/conversation';
import type { ResultEnvelope } from '../types/result';

/** The stored AI conversations; what is said in them goes through `ai.session`. */
export const conversationsMembers = {
  /** Most recently updated first. */
  getAll: ask('conversation:get-all')<() => ResultEnvelope<readonly ConversationHead[]>>(),
  /** With what was said; null for an unknown id. */
  get: request('conversation:get')<(id: string) => ResultEnvelope<ConversationRecord | null>>(),
  save: request('conversation:save')<
    (conversation: ConversationMetadata) => ResultEnvelope<ConversationRecord>
  >(),
  /** Succeeds for an unknown id as well, with `deleted` false. */
  delete:
    request('conversation:delete')<
      (id: string) => ResultEnvelope<{ readonly id: string; readonly deleted: boolean }>
    >(),
  deleteMany:
    request('conversation:delete-many')<
      (ids: readonly string[]) => ResultEnvelope<{ readonly count: number }>
    >(),
} as const;
