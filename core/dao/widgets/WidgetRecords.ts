import { randomUUID } from 'node:crypto';
import type { WidgetRecord } from '../../../common/types/widgets/widget';
import { StoredTables } from '../StoredTables';
import { cleanFields, parseFields, patchFields, type RecordFields } from './fields';

interface CollectionCount {
  readonly collection: string;
  /** Deleted records don't count. */
  readonly count: number;
}

interface RecordRow {
  readonly id: string;
  readonly collection: string;
  readonly fields: string;
  readonly sort_key: string | null;
  readonly created_at: number;
  readonly updated_at: number;
}

const COLUMNS = 'id, collection, fields, sort_key, created_at, updated_at';

/** What the instances of widgets store, in collections. */
export class WidgetRecords extends StoredTables {
  countRecords(instanceId: string): number {
    return this.listCollections(instanceId).reduce((total, { count }) => total + count, 0);
  }

  /** By name. */
  listCollections(instanceId: string): CollectionCount[] {
    return this.prepare<CollectionCount>(
      `SELECT collection, count(*) AS count FROM widget_records
       WHERE instance_id = ? AND is_deleted = 0 GROUP BY collection ORDER BY collection`,
    ).all(instanceId);
  }

  /** By sort key, then oldest first. */
  listRecords(instanceId: string, collection: string): WidgetRecord[] {
    const rows = this.prepare<RecordRow>(
      `SELECT ${COLUMNS} FROM widget_records
       WHERE instance_id = ? AND collection = ? AND is_deleted = 0 ORDER BY sort_key, created_at`,
    );
    return rows.all(instanceId, collection).map(readRow);
  }

  getRecord(instanceId: string, collection: string, id: string): WidgetRecord | null {
    const row = this.findRow(instanceId, collection, id);
    return row ? readRow(row) : null;
  }

  /**
   * Stores all or nothing: an id that the instance has used before, even for a deleted record, is an error. An item can
   * bring its own `_id` and `_sortKey`. The records are a millisecond apart, so that they keep their order.
   */
  insertRecords(instanceId: string, collection: string, items: readonly RecordFields[]): WidgetRecord[] {
    const now = Date.now();
    const rows = items.map((item, index) => ({
      id: typeof item._id === 'string' && item._id !== '' ? item._id : randomUUID(),
      collection,
      fields: JSON.stringify(cleanFields(item)),
      sort_key: typeof item._sortKey === 'string' ? item._sortKey : '',
      created_at: now + index,
      updated_at: now + index,
    }));
    this.manager.transaction(() => {
      const insert = this.prepare(
        `INSERT INTO widget_records (instance_id, ${COLUMNS}, is_deleted)
         VALUES (@instanceId, @id, @collection, @fields, @sort_key, @created_at, @updated_at, 0)`,
      );
      for (const row of rows) insert.run({ instanceId, ...row });
    })();
    return rows.map(readRow);
  }

  /**
   * Changes the given fields, or with `replace` all of them. A field given as null is removed. Null when there is no such
   * record, or only a deleted one.
   */
  updateRecord(
    instanceId: string,
    collection: string,
    id: string,
    patch: RecordFields,
    { replace = false }: { readonly replace?: boolean } = {},
  ): WidgetRecord | null {
    return this.manager.transaction(() => {
      const row = this.findRow(instanceId, collection, id);
      if (!row) return null;
      const changed: RecordRow = {
        ...row,
        fields: JSON.stringify(patchFields(parseFields(row.fields), patch, replace)),
        sort_key: typeof patch._sortKey === 'string' ? patch._sortKey : row.sort_key,
        updated_at: Math.max(Date.now(), row.updated_at + 1),
      };
      this.prepare(
        `UPDATE widget_records SET fields = @fields, sort_key = @sort_key, updated_at = @updated_at
         WHERE instance_id = @instanceId AND id = @id`,
      ).run({ instanceId, ...changed });
      return readRow(changed);
    })();
  }

  /**
   * Leaves an empty record that says "deleted" to the other devices. It is later than the record's last state, whose time
   * may come from a clock that runs ahead: an earlier one would lose against it, and the record would come back.
   */
  deleteRecord(instanceId: string, collection: string, id: string): boolean {
    const result = this.prepare(
      `UPDATE widget_records SET is_deleted = 1, fields = '{}', updated_at = max(?, updated_at + 1)
       WHERE instance_id = ? AND collection = ? AND id = ? AND is_deleted = 0`,
    ).run(Date.now(), instanceId, collection, id);
    return result.changes > 0;
  }

  /** Copies the live records with their ids, so that references between them hold. Answers how many. */
  cloneRecords(fromInstanceId: string, toInstanceId: string): number {
    return this.prepare(
      `INSERT OR REPLACE INTO widget_records (instance_id, ${COLUMNS}, is_deleted)
       SELECT ?, ${COLUMNS}, 0 FROM widget_records WHERE instance_id = ? AND is_deleted = 0`,
    ).run(toInstanceId, fromInstanceId).changes;
  }

  /** Deleted records move too. Answers how many. */
  moveRecords(fromInstanceId: string, toInstanceId: string): number {
    const move = this.prepare('UPDATE widget_records SET instance_id = ? WHERE instance_id = ?');
    return move.run(toInstanceId, fromInstanceId).changes;
  }

  /** Removes all records for good, without a trace. Answers how many. */
  dropRecords(instanceId: string): number {
    return this.prepare('DELETE FROM widget_records WHERE instance_id = ?').run(instanceId).changes;
  }

  private findRow(instanceId: string, collection: string, id: string): RecordRow | undefined {
    return this.prepare<RecordRow>(
      `SELECT ${COLUMNS} FROM widget_records
       WHERE instance_id = ? AND id = ? AND collection = ? AND is_deleted = 0`,
    ).get(instanceId, id, collection);
  }
}

function readRow(row: RecordRow): WidgetRecord {
  return {
    ...parseFields(row.fields),
    _id: row.id,
    _collection: row.collection,
    _sortKey: row.sort_key ?? '',
    _createdAt: row.created_at,
    _updatedAt: row.updated_at,
  };
}
