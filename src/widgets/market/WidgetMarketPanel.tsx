import { useEffect } from 'react';
import type { StoreWidgetEntry } from '../../../common/types/widgets/widgetSummary';
import { useStore } from '../../store/useStore';
import { ensureWidgetsLoaded, useWidgetStore } from '../../store/widgets';
import { LoadingNotice } from '../../ui/lists/ListNotice';
import { pluginCategories } from '../../ui/storeCards/storeEntries';
import { useWidgetAnswer, type WidgetQuestion } from '../useWidgetAnswer';
import { MyWidgets } from './MyWidgets';
import { StoreWidgets } from './StoreWidgets';

const readStore: WidgetQuestion<readonly StoreWidgetEntry[]> = (widgets) => widgets.storeList();

/** The widgets that come with the program, or the user's own. */
export function WidgetMarketPanel() {
  const tab = useStore(({ pluginStoreFilters }) => pluginStoreFilters.tab);
  const isLoaded = useWidgetStore(({ loaded }) => loaded);
  // Its entries say which of them have been added, so it changes with the user's widgets.
  const entries = useWidgetAnswer(readStore, 'store');

  useEffect(ensureWidgetsLoaded, []);
  useEffect(() => {
    if (entries === undefined) return;
    useStore.getState().setPluginStoreCategories([...new Set(entries?.flatMap(pluginCategories))]);
  }, [entries]);

  if (tab === 'installed') return isLoaded ? <MyWidgets storeEntries={entries ?? []} /> : <LoadingNotice />;
  return entries === undefined ? <LoadingNotice /> : <StoreWidgets entries={entries ?? []} />;
}
