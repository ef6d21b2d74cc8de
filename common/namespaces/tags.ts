import { ask, request } from '../bridgeMembers';
import type { TagListOptions, TagRecord, TagStats } from '../types/notes/tag';
import type { AttemptAnswer, ResultEnvelope } from '../types/result';

type TagDeletion = AttemptAnswer<{ readonly deleted: boolean }>;

export const tagsMembers = {
  getAll: ask('tag:get-all')<(options?: TagListOptions) => ResultEnvelope<readonly TagRecord[]>>(),
  /** Tags that are in use, most used first. */
  getPopular: ask('tags:getPopular')<(limit?: number) => ResultEnvelope<readonly TagRecord[]>>(),
  search: ask('tag:search')<(query: string, limit?: number) => ResultEnvelope<readonly TagRecord[]>>(),
  /** Names that contain the input; the most used ones for a blank input. */
  getSuggestions:
    ask('tag:get-suggestions')<(input: string, limit?: number) => ResultEnvelope<readonly string[]>>(),
  getStats: ask('tag:get-stats')<() => ResultEnvelope<TagStats>>(),
  /** Notes and todos keep the name. */
  delete: request('tag:delete')<(name: string) => TagDeletion>(),
  cleanup: request('tag:cleanup')<() => ResultEnvelope<{ readonly deletedCount: number }>>(),
  recalculateUsage:
    request('tag:recalculate-usage')<() => ResultEnvelope<{ readonly updatedCount: number }>>(),
  /** One answer for each name, in order. */
  batchDelete:
    request('tag:batch-delete')<(names: readonly string[]) => ResultEnvelope<readonly TagDeletion[]>>(),
} as const;
