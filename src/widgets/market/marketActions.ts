/*
 * Adds, deletes and imports widgets through the bridge and tells the user how it went. Each action
 * stops at a failure or a cancel, and reloads the widget store before it reports success, so the
 * list has been read again by the time the message appears.
 */
import { errorMessage } from '../../../common/errorMessage';
import type { ListedWidget, StoreWidgetEntry } from '../../../common/types/widgets/widgetSummary';
import { requireBridge } from '../../api/bridge';
import { useWidgetStore } from '../../store/widgets';
import { askWidgets } from '../../store/widgets/widgetActions';
import { confirmAction, notifySuccess } from '../../ui/notify/notify';
import type { ToastActions } from '../../ui/notify/useSnackbar';

export async function addStoreWidget({ id, name }: StoreWidgetEntry): Promise<void> {
  if (!(await askWidgets('添加失败', (widgets) => widgets.storeInstall(id)))) return;
  await useWidgetStore.getState().loadWidgets();
  notifySuccess(`已添加「${name}」，并固定到侧边栏`);
}

/** Whether it was deleted. */
export async function deleteMyWidget({
  id,
  name,
  instanceCount,
}: Pick<ListedWidget, 'id' | 'name' | 'instanceCount'>): Promise<boolean> {
  const isConfirmed = await confirmAction({
    title: '删除组件',
    message: `删除「${name}」和它的 ${instanceCount} 个实例？实例会进入“最近删除”，30 天内可以恢复。`,
    confirmText: '删除',
    danger: true,
  });
  // The operands must stay in this order: the delete request is sent only after a yes. A cancelled
  // dialog and a failed delete both end in false, without a reload.
  if (!isConfirmed || !(await askWidgets('删除失败', (widgets) => widgets.delete(id)))) return false;
  await useWidgetStore.getState().loadWidgets();
  return true;
}

export async function importWidgetFile(
  toast: Pick<ToastActions, 'showError' | 'showSuccess'>,
): Promise<void> {
  // The bridge is looked up inside the `try`, so an error thrown there also ends as a toast and
  // not as a rejected promise.
  try {
    const answer = await requireBridge().widgets.importFile();
    if (!answer.success) return toast.showError(null, answer.error || '导入失败');
    // Success without data means that nothing was imported, so it ends without a toast or a
    // reload.
    if (!answer.data) return;
    await useWidgetStore.getState().loadWidgets();
    toast.showSuccess(`已导入「${answer.data.widget.name}」，首次运行前需要确认权限`);
  } catch (error) {
    toast.showError(error, errorMessage(error) || '导入失败');
  }
}
