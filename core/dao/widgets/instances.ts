/*
 * Sets up the widget_instances table, whose rows carry widgetId between the id and the other named
 * members.
 */
import type { WidgetInstance } from '../../../common/types/widgets/widget';
import { completeNamed, NamedTable } from './NamedTable';

export const instanceTable = new NamedTable<WidgetInstance>('widget_instances', ['widgetId'], (given) => {
  const { id, ...named } = completeNamed(given);
  return { id, widgetId: given.widgetId ?? '', ...named };
});
