import { create } from 'zustand';
import type { ConflictAnswer, SyncConflict } from '../../../common/types/sync/sync';
import { requireBridge } from '../../api/bridge';
import { untilUserPauses } from '../../store/followUser';
import { notifyInfo } from '../../ui/notify/notify';
import { debugLogger } from '../../utils/debugLogger';

/** Notes that were changed here and elsewhere. The user is asked about one after the other. */
export const useConflictStore = create<{ readonly conflicts: readonly SyncConflict[] }>()(() => ({
  conflicts: [],
}));

export async function askAboutConflict(conflict: SyncConflict): Promise<void> {
  debugLogger.log('[App] 检测到同步冲突:', conflict);
  await untilUserPauses();
  useConflictStore.setState(({ conflicts }) => ({
    // The core asks about a file again once it has given up waiting: then the earlier question is void.
    conflicts: [...conflicts.filter(({ fileId }) => fileId !== conflict.fileId), conflict],
  }));
}

export function isAskedAbout(syncId: string | null): boolean {
  return useConflictStore.getState().conflicts.some(({ fileId }) => fileId === syncId);
}

/** The question goes when the core has dealt with the answer, even if that came too late. */
export async function answerConflict({ conflictId }: SyncConflict, answer: ConflictAnswer): Promise<void> {
  const isCancelled = answer === 'cancel';
  try {
    const { success } = await requireBridge().sync.resolveConflict(conflictId, answer);
    if (!success && !isCancelled) notifyInfo('这次选择来晚了：两边的修改已自动合并，原来的内容在历史版本中');
  } catch (error) {
    console.error(isCancelled ? '[App] 取消冲突解决失败:' : '[App] 冲突解决失败:', error);
    return;
  }
  debugLogger.log(isCancelled ? '[App] 用户取消冲突解决' : '[App] 冲突已解决:', conflictId, answer);
  useConflictStore.setState(({ conflicts }) => ({
    conflicts: conflicts.filter((conflict) => conflict.conflictId !== conflictId),
  }));
}
