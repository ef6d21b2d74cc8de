/*
 * Turns the dialog's two kinds of choice into the same pair of widget and instance and passes it
 * to `hand`, which stays inside this hook. A new instance is first made by the core and then
 * remembered.
 */
import { useRef } from 'react';
import type { WidgetInstance } from '../../../common/types/widgets/widget';
import type { ListedWidget } from '../../../common/types/widgets/widgetSummary';
import { requireBridge } from '../../api/bridge';
import { type ChoiceHost, useOneChoice } from '../../ui/useOneChoice';

export interface WidgetChoice {
  readonly widget: ListedWidget;
  readonly instance: WidgetInstance;
}

export type Choosing = ReturnType<typeof useChoosing>;

/** Hands one instance over, an existing or a new one. */
export function useChoosing(host: ChoiceHost<WidgetChoice>) {
  const { hand, ...state } = useOneChoice(host, '操作失败，请重试');
  /** A second try must not leave a second instance behind. */
  const created = useRef<{ readonly name: string; readonly instance: WidgetInstance }>(undefined);

  return {
    ...state,
    choose: (widget: ListedWidget, instance: WidgetInstance) => hand(() => ({ widget, instance })),
    chooseNew: (widget: ListedWidget, name: string) =>
      hand(async () => {
        // Reused only for the same name and the same widget. After a refused "旅行", trying "旅行"
        // again hands over the instance already made, while "旅行 2" makes another. The ref is set
        // after the core has answered, so a failed creation is not remembered.
        if (created.current?.name !== name || created.current.instance.widgetId !== widget.id) {
          created.current = { name, instance: await createInstance(widget.id, name) };
        }
        return { widget, instance: created.current.instance };
      }),
  };
}

async function createInstance(widgetId: string, name: string): Promise<WidgetInstance> {
  const answer = await requireBridge().widgets.createInstance(widgetId, name);
  if (answer.success && answer.data) return answer.data;
  // Also reached when the core reports success but sends no data; the general message is used
  // then.
  throw new Error((!answer.success && answer.error) || '新建实例失败');
}
