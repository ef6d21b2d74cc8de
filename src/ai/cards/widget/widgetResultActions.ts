/*
 * Carries out the follow-ups of a widget result: undo it, ask the AI to go on fixing it, or link
 * it in a note. Undo and insert go through the bridge and turn failures into notifications, so
 * click handlers need not catch anything.
 */
import { errorMessage } from '../../../../common/errorMessage';
import type { WidgetActionResult } from '../../../../common/types/ai/conversation';
import { requireBridge } from '../../../api/bridge';
import { flushEditorSaves } from '../../../store/saving/saveBarrier';
import { askAi } from '../../../store/widgets/askAi';
import { appendWidgetLinkToNote } from '../../../store/widgets/widgetLinks';
import { notifyError, notifySuccess } from '../../../ui/notify/notify';

/** Answers whether it worked. */
export async function undoWidget(
  { widgetId = '', previousVersion = 0 }: WidgetActionResult,
  isUpdate: boolean,
): Promise<boolean> {
  try {
    const { widgets } = requireBridge();
    // A changed widget goes back to the version before the change, while a newly made one is
    // deleted.
    const answer = await (isUpdate ? widgets.rollback(widgetId, previousVersion) : widgets.delete(widgetId));
    // Thrown so that a refused request and a broken call end in the same catch.
    if (!answer.success) throw new Error(answer.error);
    notifySuccess(isUpdate ? '已恢复到修改前的版本' : '已撤销，组件移到了“最近删除”');
    return true;
  } catch (error) {
    notifyError(errorMessage(error) || '撤销失败');
    return false;
  }
}

export function askToGoOnFixing({
  widgetName,
  widgetId,
  instanceId,
  remainingProblems = [],
}: WidgetActionResult) {
  const widget = `组件「${widgetName}」（组件 ID：${widgetId}，实例 ID：${instanceId}）`;
  const ownText = '还有问题，请继续修复';
  askAi(`${widget}${ownText}：${remainingProblems.join('；')}`, { autoSend: true, ownText });
}

export async function insertWidgetInto(
  noteId: number,
  { instanceId = '' }: WidgetActionResult,
): Promise<void> {
  try {
    const answer = await requireBridge().widgets.getInstance(instanceId);
    // The answer's own error comes first; a success without data, or a failure with an empty
    // error, gets the fixed text.
    if (!answer.success || !answer.data) throw new Error((!answer.success && answer.error) || '实例不存在');
    // The link goes behind the stored text, which the editor's next save would otherwise replace.
    await flushEditorSaves();
    // Name and instance come from the fresh answer, not from the stored result.
    await appendWidgetLinkToNote({ id: noteId }, answer.data.widget.name, answer.data.instance);
  } catch (error) {
    notifyError(errorMessage(error));
  }
}
