import { useRef, useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import type { WidgetInstance } from '../../../common/types/widgets/widget';
import type { ListedWidget } from '../../../common/types/widgets/widgetSummary';
import { requireBridge } from '../../api/bridge';

export interface WidgetChoice {
  readonly widget: ListedWidget;
  readonly instance: WidgetInstance;
}

export interface ChoosingHandlers {
  /** What it throws is shown in the dialog, which then stays open. */
  readonly onSelect: (choice: WidgetChoice) => unknown;
  readonly onClose: () => void;
}

export type Choosing = ReturnType<typeof useChoosing>;

/** Hands one instance over, an existing or a new one. */
export function useChoosing({ onSelect, onClose }: ChoosingHandlers) {
  const [isBusy, setIsBusy] = useState(false);
  const [error, setError] = useState('');
  /** Stays set after a success: the dialog still takes clicks while it fades. */
  const isTaken = useRef(false);
  /** A second try must not leave a second instance behind. */
  const created = useRef<{ readonly name: string; readonly instance: WidgetInstance }>(undefined);

  const run = async (widget: ListedWidget, getInstance: () => Promise<WidgetInstance>) => {
    if (isTaken.current) return;
    isTaken.current = true;
    setIsBusy(true);
    setError('');
    try {
      await onSelect({ widget, instance: await getInstance() });
      onClose();
    } catch (cause) {
      isTaken.current = false;
      setError(errorMessage(cause) || '操作失败，请重试');
    } finally {
      setIsBusy(false);
    }
  };

  return {
    isBusy,
    error,
    clearError: () => setError(''),
    choose: (widget: ListedWidget, instance: WidgetInstance) => run(widget, async () => instance),
    chooseNew: (widget: ListedWidget, name: string) =>
      run(widget, async () => {
        if (created.current?.name !== name || created.current.instance.widgetId !== widget.id) {
          created.current = { name, instance: await createInstance(widget.id, name) };
        }
        return created.current.instance;
      }),
  };
}

async function createInstance(widgetId: string, name: string): Promise<WidgetInstance> {
  const answer = await requireBridge().widgets.createInstance(widgetId, name);
  if (answer.success && answer.data) return answer.data;
  throw new Error((!answer.success && answer.error) || '新建实例失败');
}
