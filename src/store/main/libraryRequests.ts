import type { TagRecord } from '../../../common/types/notes/tag';
import type { Done, Failure, ResultEnvelope } from '../../../common/types/result';
import { findBridge } from '../../api/bridge';
import { attempt } from './attempt';
import type { Slice } from './slice';

/** Requests that change nothing in the page: the screens hear from the core what became of them. */
export interface LibraryRequests {
  batchDeleteTodos(ids: readonly number[]): Promise<Done | Failure>;
  batchCompleteTodos(ids: readonly number[]): Promise<Done | Failure>;
  /** Empty when they can't be had. */
  getAllTags(): Promise<readonly TagRecord[]>;
}

export const createLibraryRequests: Slice<LibraryRequests> = () => ({
  batchDeleteTodos: (ids) =>
    request('Failed to batch delete todos', () => findBridge()?.todos?.batchDelete(ids)),
  batchCompleteTodos: (ids) =>
    request('Failed to batch complete todos', () => findBridge()?.todos?.batchComplete(ids)),
  getAllTags: async () => {
    try {
      const answer = await findBridge()?.tags?.getAll({ limit: -1 });
      // A missing bridge, a refused request and an answer without data all end as an empty list,
      // so the caller can't tell them from having no tags.
      return (answer?.success && answer.data) || [];
    } catch (error) {
      console.error('Failed to get all tags:', error);
      return [];
    }
  },
});

function request(
  failure: string,
  send: () => Promise<ResultEnvelope<unknown>> | undefined,
): Promise<Done | Failure> {
  // Without a bridge `send` gives undefined, which counts as a failure under the text of
  // `failure`. That text also stands in for an empty error, and the data of a success is dropped.
  return attempt(failure, async () => {
    const answer = await send();
    return answer?.success ? { success: true } : { success: false, error: answer?.error || failure };
  });
}
