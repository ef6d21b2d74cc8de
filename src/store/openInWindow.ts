import type { PageNote } from '../../common/types/notes/note';
import type { Point } from '../../common/types/system/window';
import { requireBridge } from '../api/bridge';
import { notifyError } from '../ui/notify/notify';
import { debugLogger } from '../utils/debugLogger';
import { flushEditorSaves } from './saving/saveBarrier';

/**
 * Shows a note in a window of its own, at a point of the screen or where the core finds room. Answers whether it is open.
 */
export async function openInWindow(
  { id }: Pick<PageNote, 'id'>,
  position?: Partial<Point>,
): Promise<boolean> {
  try {
    // An edit there must not be based on an older text than the one here.
    await flushEditorSaves();
    await requireBridge().createNoteWindow(id, position);
    debugLogger.log('笔记独立窗口创建成功');
    return true;
  } catch (error) {
    console.error('打开独立窗口失败:', error);
    notifyError('打开独立窗口失败');
    return false;
  }
}
