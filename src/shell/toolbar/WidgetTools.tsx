/*
 * Wraps the toolbar parts of a widget page, which come by dynamic import, and hands them the id
 * parsed from `currentView`. For a view that isn't a widget's the `Suspense` stays empty, and so
 * it does while a part loads, as it has no fallback.
 */
import { Suspense } from 'react';
import { parseWidgetViewId } from '../../store/widgets/widgetViews';
import { lazily } from '../../utils/lazily';
import type { AppToolbarProps } from './appToolbarProps';

export const WidgetControls = lazily(
  () => import('../../widgets/page/WidgetToolbarControls'),
  'WidgetToolbarControls',
);
export const WidgetMenu = lazily(() => import('../../widgets/page/WidgetToolbarMenu'), 'WidgetToolbarMenu');

export function WidgetActions({ currentView }: AppToolbarProps) {
  const widgetId = parseWidgetViewId(currentView);
  return <Suspense>{widgetId && <WidgetControls widgetId={widgetId} />}</Suspense>;
}

export function WidgetExtras({ currentView }: AppToolbarProps) {
  const widgetId = parseWidgetViewId(currentView);
  return <Suspense>{widgetId && <WidgetMenu widgetId={widgetId} />}</Suspense>;
}
