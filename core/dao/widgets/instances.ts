import type { Database } from 'better-sqlite3';
import type { WidgetInstance } from '../../../common/types/widgets/widget';
import { prepareOnce } from '../prepareOnce';
import { completeNamed, NamedTable } from './NamedTable';

export const instanceTable = new NamedTable<WidgetInstance>('widget_instances', ['widgetId'], (given) => {
  const { id, ...named } = completeNamed(given);
  return { id, widgetId: given.widgetId ?? '', ...named };
});

/** Removes the instance for good, with all its records. */
export function purgeInstance(db: Database, id: string): void {
  const purge = db.transaction(() => {
    prepareOnce(db, 'DELETE FROM widget_records WHERE instance_id = ?').run(id);
    prepareOnce(db, 'DELETE FROM widget_instances WHERE id = ?').run(id);
  });
  purge.immediate();
}
