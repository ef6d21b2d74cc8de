import { errorMessage } from '../../../common/errorMessage';
import { useStore } from '../../store/useStore';
import { reportResult } from '../../ui/notify/notify';

/** Opens an empty note in a small window of its own. */
export async function jotNote(): Promise<void> {
  const answer = await useStore.getState().createNote();
  reportResult(answer, '新建笔记');
  if (!answer.success) return;
  try {
    await appBridge.createNoteWindow(answer.data.id);
  } catch (error) {
    console.error('快速输入失败:', error);
    reportResult({ success: false, error: errorMessage(error) }, '打开独立窗口');
  }
}
