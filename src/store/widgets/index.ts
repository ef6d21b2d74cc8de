export { ensureWidgetsLoaded } from './ensureWidgetsLoaded';
export { useWidgetStore } from './useWidgetStore';
export { openWidgetHome, openWidgetInstance, parseWidgetViewId } from './widgetViews';
