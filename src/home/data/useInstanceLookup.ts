import { useEffect, useState } from 'react';
import type { InstanceSummary, WidgetSummary } from '../../../common/types/widgets/widgetSummary';

interface InstanceLookup {
  /** What the last successful lookup found. */
  readonly found?: { readonly instance: InstanceSummary; readonly widget: WidgetSummary };
  /** Of the last lookup. Only "missing" says something about the instance. */
  readonly outcome?: 'found' | 'missing' | 'failed';
}

/** Looks the instance up, and again whenever the list of widgets changes. */
export function useInstanceLookup(instanceId: string): InstanceLookup {
  const [lookup, setLookup] = useState<InstanceLookup>({});
  useEffect(() => {
    const lookUp = async () => {
      const answer = await appBridge.widgets.getInstance(instanceId).catch(() => undefined);
      if (answer?.success && answer.data) return setLookup({ found: answer.data, outcome: 'found' });
      const isMissing = answer?.success === false && answer.code === 'NOT_FOUND';
      setLookup(({ found }) => ({ found, outcome: isMissing ? 'missing' : 'failed' }));
    };
    void lookUp();
    return appBridge.widgets.onListChanged(lookUp);
  }, [instanceId]);
  return lookup;
}
