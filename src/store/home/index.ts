export { HOME_BUILTIN_CARDS, parseWidgetCardId, widgetCardId } from './homeCards';
export { STARTUP_VIEWS } from './startupViews';
export { toggleInstanceOnHome, useHomeStore } from './useHomeStore';
