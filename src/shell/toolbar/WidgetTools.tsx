import { Suspense } from 'react';
import { parseWidgetViewId } from '../../store/widgets/widgetViews';
import { lazily } from '../../utils/lazily';
import type { AppToolbarProps } from './appToolbarProps';

const Controls = lazily(() => import('../../widgets/page/WidgetToolbarControls'), 'WidgetToolbarControls');
const Menu = lazily(() => import('../../widgets/page/WidgetToolbarMenu'), 'WidgetToolbarMenu');

export function WidgetActions({ currentView }: AppToolbarProps) {
  const widgetId = parseWidgetViewId(currentView);
  return <Suspense>{widgetId && <Controls widgetId={widgetId} />}</Suspense>;
}

export function WidgetExtras({ currentView }: AppToolbarProps) {
  const widgetId = parseWidgetViewId(currentView);
  return <Suspense>{widgetId && <Menu widgetId={widgetId} />}</Suspense>;
}
