import { findBridge } from '../../api/bridge';
import { useWidgetStore } from './useWidgetStore';

let widgetListenersInstalled = false;

/** Loads the widget list once for the page, and keeps it fresh from then on. */
export function ensureWidgetsLoaded(): void {
  if (widgetListenersInstalled) return;
  widgetListenersInstalled = true;
  const load = () => void useWidgetStore.getState().loadWidgets();
  const bridge = findBridge();
  bridge?.widgets?.onListChanged?.(load);
  bridge?.sync?.onSyncComplete?.(load);
  load();
}
