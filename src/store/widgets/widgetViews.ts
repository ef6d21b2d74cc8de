import { findBridge } from '../../api/bridge';
import { useStore } from '../useStore';
import { useWidgetStore } from './useWidgetStore';

const PREFIX = 'widget:';

/** The main window's view that shows a widget. On home cards the same prefix stands before an instance. */
export function widgetViewId(widgetId: string): string {
  return PREFIX + widgetId;
}

/** The widget that a view shows; null for all other views. */
export function parseWidgetViewId(view: unknown): string | null {
  return typeof view === 'string' && view.startsWith(PREFIX) ? view.slice(PREFIX.length) : null;
}

/** Opens a widget's page on an instance, or on the overview of them all. */
export function openWidgetHome(widgetId: string, instanceId?: string | null): void {
  useWidgetStore.getState().setActiveInstance(widgetId, instanceId);
  useStore.getState().setCurrentView(widgetViewId(widgetId));
}

/** Whether there is such an instance. */
export async function openWidgetInstance(instanceId: string): Promise<boolean> {
  const answer = await findBridge()?.widgets?.getInstance(instanceId);
  if (!answer?.success || !answer.data) return false;
  openWidgetHome(answer.data.widget.id, instanceId);
  return true;
}
