import { useCallback, useEffect, useState } from 'react';
import type { InstanceSummary, WidgetSummary } from '../../../common/types/widgets/widgetSummary';
import { isDraftId } from '../../../common/widgetDraftId';
import { requireBridge } from '../../api/bridge';
import { ensureWidgetsLoaded, useWidgetStore } from '../../store/widgets';

interface InstanceInfo {
  readonly instance: InstanceSummary;
  readonly widget: WidgetSummary;
}

interface Reading {
  readonly instanceId: string;
  readonly info?: InstanceInfo;
}

/** An instance and its widget as they are now. Of a draft there is nothing to know. */
export function useInstanceInfo(instanceId: string) {
  const [reading, setReading] = useState<Reading>();
  const [round, setRound] = useState(0);
  // The list arrives anew with every change of a widget or an instance, in every window.
  const widgets = useWidgetStore((state) => state.widgets);
  useEffect(ensureWidgetsLoaded, []);

  useEffect(() => {
    if (isDraftId(instanceId)) return;
    let isWanted = true;
    void readInstance(instanceId).then((info) => {
      if (!isWanted) return;
      // A passing failure must not let a widget run that was known to wait for its approval.
      const keepFormer = (former?: Reading) => (former?.instanceId === instanceId ? former : { instanceId });
      setReading(info === 'failed' ? keepFormer : { instanceId, info });
    });
    return () => {
      isWanted = false;
    };
  }, [instanceId, widgets, round]);

  const current = reading?.instanceId === instanceId ? reading : undefined;
  return {
    isKnown: isDraftId(instanceId) || current !== undefined,
    info: current?.info,
    readAgain: useCallback(() => setRound((count) => count + 1), []),
  };
}

async function readInstance(instanceId: string): Promise<InstanceInfo | undefined | 'failed'> {
  try {
    const answer = await requireBridge().widgets.getInstance(instanceId);
    if (answer.success) return answer.data;
    return answer.code === 'NOT_FOUND' ? undefined : 'failed';
  } catch (error) {
    console.error('[widgets] 读取实例失败:', error);
    return 'failed';
  }
}
