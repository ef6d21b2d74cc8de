import { flushEditorSaves } from '../../store/saving/saveBarrier';
import { notifyFailure } from '../../ui/notify/notify';

/** What is typed becomes a version when the other text replaces it. Answers whether it may. */
export async function saveBeforeReplacing(): Promise<boolean> {
  try {
    await flushEditorSaves();
    return true;
  } catch (error) {
    notifyFailure(error, '当前编辑没保存上，未应用新版本');
    return false;
  }
}
