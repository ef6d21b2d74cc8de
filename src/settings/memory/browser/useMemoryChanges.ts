/*
 * Carries out what the user does to stored memories: ask the engine, then adjust the search
 * results, then reload the list. Results are patched or dropped by hand because a reload does not
 * renew them. Rejected requests are turned into failed answers, so each action has one path for
 * failure.
 */
import { useState } from 'react';
import { errorMessage } from '../../../../common/errorMessage';
import { confirmAction } from '../../../ui/notify/notify';
import { failed, type SetNotice, succeeded } from '../notice';
import { OWNER } from '../useMemoryData';
import type { MemorySearch } from './useMemorySearch';

export interface BrowserSurroundings {
  readonly search: MemorySearch;
  readonly setNotice: SetNotice;
  readonly loadMemoryData: () => Promise<void>;
}

/** Edits and deletes memories. The list and the search results follow. */
export function useMemoryChanges({ search, setNotice, loadMemoryData }: BrowserSurroundings) {
  const [isCleaning, setCleaning] = useState(false);
  const { mem0 } = appBridge;
  return {
    isCleaning,
    async remove(memoryId: number) {
      const answer = await mem0.delete({ memoryId }).catch(toFailure);
      if (!answer.success) return setNotice(failed(answer.error || '删除失败'));
      search.dropResult(memoryId);
      await loadMemoryData();
    },
    /** Answers why it was not stored, if it wasn't. */
    async reword(memoryId: number, content: string): Promise<string | undefined> {
      // The reason goes back to the dialog and not into the notice, so the user can correct the
      // text in place.
      const answer = await mem0.update({ memoryId, content }).catch(toFailure);
      if (!answer.success) return answer.error || '保存失败';
      search.rewordResult(memoryId, content.trim());
      // Not awaited, so that the dialog can close without waiting for the list.
      void loadMemoryData();
      return undefined;
    },
    async cleanUp() {
      setCleaning(true);
      const answer = await mem0.cleanup().catch(toFailure);
      if (!answer.success) setNotice(failed(answer.error || '清理失败'));
      else
        setNotice(
          succeeded(answer.removed > 0 ? `已清理 ${answer.removed} 条过期记忆` : '没有需要清理的记忆'),
        );
      // Reloads after a failure too, and the button stays disabled until the list has been read.
      await loadMemoryData();
      setCleaning(false);
    },
    async clearAll() {
      const question = { title: '清空全部记忆？', message: '此操作不可撤销。', confirmText: '清空' };
      if (!(await confirmAction({ ...question, danger: true }))) return;
      const answer = await mem0.clear(OWNER).catch(toFailure);
      if (!answer.success) return setNotice(failed(answer.error || '清空失败'));
      // Emptying the query also drops the results, which would otherwise keep showing memories
      // that are gone.
      search.changeQuery('');
      setNotice(succeeded('已清空全部记忆'));
      await loadMemoryData();
    },
  };
}

/**
 * Has the shape of a failed answer. `as const` keeps `success` the literal false, so a test of it
 * still narrows the type.
 */
function toFailure(error: unknown) {
  return { success: false, error: errorMessage(error) } as const;
}
