import type { Database } from 'better-sqlite3';
import type { WidgetItem } from '../../../common/types/widgets/widget';
import { prepareOnce } from '../prepareOnce';
import { completeNamed, NamedTable } from './NamedTable';

const OWN_MEMBERS = ['code', 'source', 'storeId', 'pinned'] as const;

export const widgetTable = new NamedTable<WidgetItem>('widgets', OWN_MEMBERS, (given) => {
  const { id, name, ...state } = completeNamed(given);
  return {
    id,
    name,
    code: given.code ?? '',
    source: given.source || 'ai',
    storeId: given.storeId ?? null,
    pinned: Boolean(given.pinned),
    ...state,
  };
});

/**
 * A text that changes with a live widget's code; null without one. The version counts too, because another device's
 * code can arrive under the same time. From the index alone: the columns of the table stand behind megabytes of code.
 */
export function getCodeStamp(db: Database, id: string): string | null {
  const row = prepareOnce<{ stamp: string }>(
    db,
    `SELECT updated_at || ':' || (SELECT coalesce(max(version), 0) FROM widget_versions WHERE widget_id = @id) AS stamp
     FROM widgets INDEXED BY idx_widgets_state WHERE id = @id AND is_deleted = 0`,
  ).get({ id });
  return row?.stamp ?? null;
}
