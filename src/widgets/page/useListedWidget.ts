/*
 * Finds one widget in the shared store by its id and starts the loading on mount; undefined while
 * none matches.
 */
import { useEffect } from 'react';
import type { ListedWidget } from '../../../common/types/widgets/widgetSummary';
import { ensureWidgetsLoaded, useWidgetStore } from '../../store/widgets';

export function useListedWidget(widgetId: string): ListedWidget | undefined {
  useEffect(ensureWidgetsLoaded, []);
  return useWidgetStore(({ widgets }) => widgets.find(({ id }) => id === widgetId));
}
