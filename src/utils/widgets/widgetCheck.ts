import type { WidgetProblem, WidgetSize } from '../../../common/types/widgets/widget';
import { checkWidgetPreview } from './checkWidgetPreview';

interface DraftCheckRequest {
  readonly draftId?: string | null;
  /** Those of the widget's manifest. */
  readonly sizes?: readonly WidgetSize[] | null;
}

/** The core asks this before it offers a widget that the assistant has written. No problems means that it ran. */
export async function checkWidgetDraft({
  draftId,
  sizes,
}: DraftCheckRequest = {}): Promise<readonly WidgetProblem[]> {
  return draftId ? checkWidgetPreview(draftId, sizes) : [{ message: '缺少组件草稿', fatal: true }];
}
