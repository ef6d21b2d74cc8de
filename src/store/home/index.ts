export { HOME_BUILTIN_CARDS, parseWidgetCardId, widgetCardId } from './homeCards';
export { isRestorableView, STARTUP_VIEWS } from './startupViews';
export { isInstanceOnHome, toggleInstanceOnHome, useHomeStore } from './useHomeStore';
