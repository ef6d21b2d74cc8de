import type { Database } from 'better-sqlite3';
import type { FlagInput, StoredFlag } from '../../../common/types/stored';
import { prepareOnce } from '../prepareOnce';
import { parseFields, type RecordFields } from './fields';

/** A record as devices exchange it. They compare fingerprints of these, so the order of the members counts. */
export interface WidgetSyncRecord {
  readonly id: string;
  readonly collection: string;
  readonly fields: RecordFields;
  readonly sort_key: string;
  readonly created_at: number;
  readonly updated_at: number;
  /** A deleted record stays, without fields. */
  readonly is_deleted: StoredFlag;
}

/** What another device sends may lack members. */
export type RemoteRecord = Partial<Omit<WidgetSyncRecord, 'is_deleted'>> & {
  readonly is_deleted?: FlagInput;
};

type StoredSyncRecord = Omit<WidgetSyncRecord, 'fields'> & { readonly fields: string };

/** Every record of an instance, deleted ones too, by id. */
export function exportForSync(db: Database, instanceId: string): WidgetSyncRecord[] {
  const rows = prepareOnce<StoredSyncRecord>(
    db,
    `SELECT id, collection, fields, coalesce(sort_key, '') AS sort_key, created_at, updated_at,
       iif(is_deleted, 1, 0) AS is_deleted
     FROM widget_records WHERE instance_id = ? ORDER BY id`,
  );
  return rows.all(instanceId).map((row) => ({ ...row, fields: parseFields(row.fields) }));
}

/** Takes over every record that is newer than the one here; of two with the same time, the one here stays. */
export function mergeFromSync(db: Database, instanceId: string, records: readonly RemoteRecord[]): number {
  const merge = prepareOnce(
    db,
    `INSERT INTO widget_records
       (instance_id, id, collection, fields, sort_key, created_at, updated_at, is_deleted)
     VALUES (@instanceId, @id, @collection, @fields, @sortKey, @createdAt, @updatedAt, @isDeleted)
     ON CONFLICT (instance_id, id) DO UPDATE SET
       collection = excluded.collection, fields = excluded.fields, sort_key = excluded.sort_key,
       updated_at = excluded.updated_at, is_deleted = excluded.is_deleted
     WHERE excluded.updated_at > updated_at`,
  );
  const mergeAll = db.transaction(() => {
    let written = 0;
    for (const record of records) {
      if (!record.id || !record.collection) continue;
      const now = Date.now();
      written += merge.run({
        instanceId,
        id: record.id,
        collection: record.collection,
        fields: JSON.stringify(record.fields ?? {}),
        sortKey: record.sort_key ?? '',
        createdAt: record.created_at ?? record.updated_at ?? now,
        updatedAt: record.updated_at ?? now,
        isDeleted: record.is_deleted ? 1 : 0,
      }).changes;
    }
    return written;
  });
  return mergeAll.immediate();
}
