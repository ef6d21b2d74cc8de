import { useEffect, useState } from 'react';
import type { InstanceSummary, WidgetSummary } from '../../../common/types/widgets/widgetSummary';
import { parseWidgetCardId, useHomeStore } from '../../store/home';
import { EarlyAnswer } from '../../utils/EarlyAnswer';

interface InstanceLookup {
  /** What the last successful lookup found. */
  readonly found?: { readonly instance: InstanceSummary; readonly widget: WidgetSummary };
  /** Of the last lookup. Only "missing" says something about the instance. */
  readonly outcome?: 'found' | 'missing' | 'failed';
}

const early = new EarlyAnswer<void, ReadonlyMap<string, InstanceLookup>>(async () => {
  const ids = useHomeStore.getState().cards.map(parseWidgetCardId);
  const lookups = ids.filter((id) => id !== null).map(async (id) => [id, await lookUp(id)] as const);
  return new Map(await Promise.all(lookups));
});

/** Before the home page is drawn. */
export const askForHomeInstances = () => early.ask();

/** Looks the instance up, and again whenever the list of widgets changes. */
export function useInstanceLookup(instanceId: string): InstanceLookup {
  const [lookup, setLookup] = useState<InstanceLookup>(() => early.find()?.get(instanceId) ?? {});
  useEffect(() => {
    const lookAgain = async () => {
      const news = await lookUp(instanceId);
      setLookup(({ found }) => ({ found, ...news }));
    };
    void lookAgain();
    return appBridge.widgets.onListChanged(lookAgain);
  }, [instanceId]);
  return lookup;
}

async function lookUp(instanceId: string): Promise<InstanceLookup> {
  const answer = await appBridge.widgets.getInstance(instanceId).catch(() => undefined);
  if (answer?.success && answer.data) return { found: answer.data, outcome: 'found' };
  const isMissing = answer?.success === false && answer.code === 'NOT_FOUND';
  return { outcome: isMissing ? 'missing' : 'failed' };
}
