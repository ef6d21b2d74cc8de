import type { DraftAnswer, DraftRequest } from '../../../common/types/widgets/widgetSummary';
import type { WidgetService } from '../../services/widgets/WidgetService';

/**
 * The draft behind code that the user confirms. Drafts last for hours and for one run of the program, while the code
 * stays in its conversation; another draft's preview check says nothing about this code.
 */
export async function ensureDraft(
  widgets: WidgetService,
  { draftId, code, widgetId, instanceId }: DraftRequest,
): Promise<DraftAnswer> {
  const { sizes } = widgets.validateCode(code);
  if (draftId && widgets.getDraft(draftId)?.code === code) return { draftId, reused: true, sizes };

  const instances = widgetId ? await widgets.listInstances(widgetId, {}) : [];
  const shown = instances.find(({ id }) => id === instanceId) ?? instances[0];
  const newId = await widgets.createDraft(code, {
    widgetId: widgetId ?? undefined,
    cloneDataFrom: shown?.id,
  });
  return { draftId: newId, reused: false, sizes };
}
