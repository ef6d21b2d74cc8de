import type { WidgetProblem, WidgetSize } from '../../../common/types/widget';

/** What is wrong with a draft. No page can run a widget yet, and a draft that has not been run never passes. */
export async function checkWidgetPreview(
  _draftId: string,
  _sizes?: readonly WidgetSize[] | null,
  _signal?: AbortSignal,
): Promise<readonly WidgetProblem[]> {
  return [{ message: '预览检查不可用，不能将未检查的草稿发布为组件', fatal: true }];
}
