import { HOME_CARDS, type HomeCardId } from '../../../common/types/widgets/desktopCard';
import { widgetsItem } from '../widgets/widgetsItem';

export const HOME_BUILTIN_CARDS = Object.entries(HOME_CARDS).map(([id, card]) => ({ id, ...card }));

const DEFAULT_HOME_CARDS: readonly HomeCardId[] = [
  'quick-note',
  'todo-rate',
  'todo-today',
  'upcoming',
  'recent-notes',
  'todo-overdue',
  'notes-overview',
  'focus',
  'heatmap',
  'review',
  'top-words',
];

/** The cards of a new home page. Widgets that stood on the page while the widget store kept it come first. */
export function defaultHomeCards(): readonly string[] {
  const earlier = widgetsItem.read()?.profileInstanceIds;
  const widgetCards = Array.isArray(earlier) ? earlier.map((id) => widgetCardId(String(id))) : [];
  return [...widgetCards, ...DEFAULT_HOME_CARDS];
}

const WIDGET_PREFIX = 'widget:';

/** The card that shows a widget instance. */
export function widgetCardId(instanceId: string): string {
  return WIDGET_PREFIX + instanceId;
}

/** The widget instance that a card shows; null for a card that comes with the program. */
export function parseWidgetCardId(cardId: unknown): string | null {
  const text = String(cardId);
  return text.startsWith(WIDGET_PREFIX) ? text.slice(WIDGET_PREFIX.length) : null;
}
