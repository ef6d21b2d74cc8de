/*
 * Carries out what the user asks of widgets and their instances: it gets a name or consent where
 * one is needed, sends the request to the core and shows how it went. The requests pass through
 * askWidgets, which turns a refusal and a thrown error alike into one error notice and undefined,
 * so the callers deal only with success. Without a name or consent, an action ends before it sends
 * anything.
 */
import { errorMessage } from '../../../common/errorMessage';
import type { ResultEnvelope } from '../../../common/types/result';
import type {
  DesktopCardSize,
  DesktopCardTarget,
  HomeCardId,
} from '../../../common/types/widgets/desktopCard';
import type { WidgetInstance } from '../../../common/types/widgets/widget';
import type { InstanceSummary, ListedWidget } from '../../../common/types/widgets/widgetSummary';
import { requireBridge } from '../../api/bridge';
import { confirmAction, notifyError, notifySuccess, promptInput } from '../../ui/notify/notify';
import { toggleInstanceOnHome } from '../home/useHomeStore';
import { openWidgetHome } from './widgetViews';

/** Asks for a name, makes the instance and opens it. Null when that didn't happen. */
export async function promptNewWidgetInstance(
  widget: Pick<ListedWidget, 'id' | 'name' | 'instanceCount'>,
): Promise<WidgetInstance | null> {
  // The suggestion counts on from the instances there are: 「习惯」 with an instanceCount of 1
  // proposes "习惯 2".
  const name = await promptInput({
    title: '新建实例',
    label: '名称',
    defaultValue: `${widget.name} ${widget.instanceCount + 1}`,
    confirmText: '新建',
  });
  if (!name) return null;
  const answer = await askWidgets('新建失败', (widgets) => widgets.createInstance(widget.id, name));
  // Success without data also ends in null, and no page is opened.
  if (!answer?.data) return null;
  openWidgetHome(widget.id, answer.data.id);
  return answer.data;
}

export async function renameWidgetInstance({ id, name }: Pick<WidgetInstance, 'id' | 'name'>): Promise<void> {
  const newName = await promptInput({
    title: '重命名实例',
    label: '名称',
    defaultValue: name,
    confirmText: '保存',
  });
  // An empty name sends nothing; an unchanged one is sent like any other.
  if (newName) await askWidgets('重命名失败', (widgets) => widgets.renameInstance(id, newName));
}

/** Whether it was deleted. */
export async function confirmDeleteWidgetInstance({
  id,
  name,
  notes,
}: Pick<WidgetInstance, 'id' | 'name'> & Partial<Pick<InstanceSummary, 'notes'>>): Promise<boolean> {
  const references = notes?.length ? `引用它的 ${notes.length} 篇笔记会显示可恢复。` : '';
  const isConfirmed = await confirmAction({
    title: '删除实例',
    message: `删除「${name}」？30 天内可以在“最近删除”里恢复。${references}`,
    confirmText: '删除',
    danger: true,
  });
  // Without consent the right side isn't evaluated, so no request goes out. The answer itself is
  // tested, not its data, so success counts whatever data holds.
  return isConfirmed && Boolean(await askWidgets('删除失败', (widgets) => widgets.deleteInstance(id)));
}

/** Whether it was deleted, and its instances with it. */
export async function confirmDeleteWidget({
  id,
  name,
  instanceCount,
}: Pick<ListedWidget, 'id' | 'name'> & Partial<Pick<ListedWidget, 'instanceCount'>>): Promise<boolean> {
  const isConfirmed = await confirmAction({
    title: '删除组件',
    message: `删除「${name}」和它的 ${instanceCount ?? 0} 个实例？30 天内可以恢复实例。`,
    confirmText: '删除',
    danger: true,
  });
  return isConfirmed && Boolean(await askWidgets('删除失败', (widgets) => widgets.delete(id)));
}

export async function exportWidgetFile({ id }: Pick<ListedWidget, 'id'>): Promise<void> {
  const answer = await askWidgets('导出失败', (widgets) => widgets.exportFile(id));
  // An export that the user called off succeeds with null as its data, and brings no notice.
  if (answer?.data) notifySuccess('组件已导出');
}

export function pinWidgetToDesktop(
  instanceId: string,
  { size = 'medium' }: { readonly size?: DesktopCardSize } = {},
): Promise<void> {
  // The size is given even when the caller names none: it is medium then. A home card is pinned
  // without options.
  return pinToDesktop(instanceId, { size });
}

export function pinInstanceToDesktop(instanceId: string): Promise<void> {
  return pinWidgetToDesktop(instanceId);
}

export function pinHomeCardToDesktop(cardId: HomeCardId): Promise<void> {
  return pinToDesktop({ cardId });
}

/** Takes the instance off the home page when it is there already. */
export function putInstanceOnHome(instanceId: string): void {
  if (toggleInstanceOnHome(instanceId)) notifySuccess('已放到首页');
}

async function pinToDesktop(
  target: DesktopCardTarget,
  options?: { readonly size: DesktopCardSize },
): Promise<void> {
  const answer = await askWidgets('固定到桌面失败', (widgets) => widgets.pinToDesktop(target, options));
  // A card that was there already has come forward: that says enough.
  if (answer?.data && 'pinned' in answer.data) notifySuccess('已固定到桌面');
}

/** Shows a failure and answers nothing then. */
export async function askWidgets<Data>(
  failure: string,
  request: (widgets: ReturnType<typeof requireBridge>['widgets']) => Promise<ResultEnvelope<Data>>,
): Promise<{ readonly data?: Data } | undefined> {
  try {
    // The bridge is fetched inside the try, and the request awaited there, so that a missing
    // bridge and a rejected request both end in the notice below.
    const answer = await request(requireBridge().widgets);
    if (answer.success) return answer;
    // An empty error text falls back to the caller's words too, which ?? would not do.
    notifyError(answer.error || failure);
  } catch (error) {
    notifyError(errorMessage(error) || failure);
  }
  return undefined;
}
