import type { LocalDay, StoredFlag, StoredTime } from '../../common/types/stored';
import { type DeviceIdManager, getInstance as getDeviceIdManager } from '../utils/DeviceIdManager';
import type { DatabaseManager } from './DatabaseManager';
import { StoredTables } from './StoredTables';

export type LoggedEntity = 'note' | 'todo';

/**
 * "delete" moves an item to the trash. What is deleted for good leaves no entry. "follow" is no edit, and stands here for other
 * processes: the links of a note went along with a title.
 */
export type LoggedOperation = 'create' | 'update' | 'delete' | 'restore' | 'follow';

/** Its `sync_id` names the item on every device, so the entry is filed under it. Nothing else of it is kept. */
interface LoggedRecord {
  readonly sync_id?: string | null;
}

interface NewChange {
  readonly entityType: LoggedEntity;
  readonly entityId: number | string;
  readonly operation: LoggedOperation;
  readonly changeData?: LoggedRecord | null;
}

/** An entry as it is stored. */
interface ChangeRow {
  readonly id: number;
  readonly entity_type: LoggedEntity;
  readonly entity_id: string;
  readonly operation: LoggedOperation;
  /** A copy of the record, in entries of earlier editions that were not emptied yet. */
  readonly change_data: string | null;
  readonly device_id: string | null;
  /** ISO 8601 in UTC; in entries of older versions "YYYY-MM-DD HH:MM:SS", with or without milliseconds. */
  readonly created_at: string;
  readonly synced: StoredFlag;
  readonly synced_at: StoredTime | null;
}

interface EntityActivity {
  readonly day: LocalDay;
  readonly entity_id: string;
}

interface ChangeStats {
  readonly total: number;
  readonly unsynced: number;
  readonly noteChanges: number;
  readonly todoChanges: number;
}

/** The journal of what was done to notes and todos on this device. */
export class ChangeLogDAO extends StoredTables {
  constructor(
    manager?: DatabaseManager,
    private readonly device: Pick<DeviceIdManager, 'getDeviceId'> = getDeviceIdManager(),
  ) {
    super(manager);
  }

  /** Belongs into the transaction of the write it records. Answers the entry's id. */
  logChange(
    entityType: LoggedEntity,
    entityId: number | string,
    operation: LoggedOperation,
    changeData: LoggedRecord | null = null,
  ): number {
    // As text: a number would be stored as "7.0".
    const name = String(changeData?.sync_id || entityId);
    const { lastInsertRowid } = this.prepare(
      `INSERT INTO changes (entity_type, entity_id, operation, device_id, created_at) VALUES (?, ?, ?, ?, ?)`,
    ).run(entityType, name, operation, this.device.getDeviceId(), new Date().toISOString());
    return Number(lastInsertRowid);
  }

  batchLogChanges(changes: readonly NewChange[]): void {
    this.manager.transaction(() => {
      for (const { entityType, entityId, operation, changeData } of changes) {
        this.logChange(entityType, entityId, operation, changeData);
      }
    })();
  }

  /** What was edited on which local day, first and last day included. Creations don't count. */
  getEntityActivity(entityType: LoggedEntity, firstDay: LocalDay, lastDay: LocalDay): EntityActivity[] {
    // The stored time begins with a UTC day, at most one away from the local one: that leaves the index a short stretch.
    return this.prepare<EntityActivity>(
      `SELECT DISTINCT date(created_at, 'localtime') AS day, entity_id FROM changes
       WHERE entity_type = @entityType AND operation IN ('update', 'restore')
         AND created_at >= date(@firstDay, '-1 day') AND created_at < date(@lastDay, '+2 days')
         AND date(created_at, 'localtime') BETWEEN @firstDay AND @lastDay`,
    ).all({ entityType, firstDay, lastDay });
  }

  /** How many edits each of the last days saw, today included. Quiet days are absent. */
  getDailyActivityCounts(entityType: LoggedEntity, days = 90): Map<LocalDay, number> {
    const rows = this.prepare<{ day: LocalDay; edits: number }>(
      `WITH span AS (SELECT date(@now, 'localtime', @back) AS firstDay)
       SELECT date(created_at, 'localtime') AS day, count(*) AS edits FROM changes, span
       WHERE entity_type = @entityType AND operation IN ('create', 'update', 'restore')
         AND created_at >= date(firstDay, '-1 day') AND date(created_at, 'localtime') >= firstDay
       GROUP BY day`,
    ).all({ entityType, now: new Date().toISOString(), back: `-${Math.max(0, Math.trunc(days) - 1)} days` });
    return new Map(rows.map(({ day, edits }) => [day, edits]));
  }

  getUnsyncedChanges(limit = 100): ChangeRow[] {
    return this.prepare<ChangeRow>(
      'SELECT * FROM changes WHERE synced = 0 ORDER BY created_at, id LIMIT ?',
    ).all(limit);
  }

  getChangesSince(time: string, limit = 100): ChangeRow[] {
    return this.prepare<ChangeRow>(
      'SELECT * FROM changes WHERE created_at > ? ORDER BY created_at, id LIMIT ?',
    ).all(time, limit);
  }

  getUnsyncedChangesForEntity(entityType: LoggedEntity, entityId: number | string): ChangeRow[] {
    return this.prepare<ChangeRow>(
      'SELECT * FROM changes WHERE entity_type = ? AND entity_id = ? AND synced = 0',
    ).all(entityType, String(entityId));
  }

  /** Answers how many entries it marked. */
  markAsSynced(ids?: readonly number[] | null): number {
    if (!ids || ids.length === 0) return 0;
    return this.prepare(
      `UPDATE changes SET synced = 1, synced_at = CURRENT_TIMESTAMP
       WHERE id IN (SELECT value FROM json_each(?))`,
    ).run(JSON.stringify(ids)).changes;
  }

  /** Newest first. */
  getEntityHistory(entityType: LoggedEntity, entityId: number | string, limit = 50): ChangeRow[] {
    return this.prepare<ChangeRow>(
      `SELECT * FROM changes WHERE entity_type = ? AND entity_id = ? ORDER BY created_at DESC, id DESC LIMIT ?`,
    ).all(entityType, String(entityId), limit);
  }

  /** Deletes entries that were synced longer ago than that. Answers how many went. */
  cleanupOldChanges(daysToKeep = 30): number {
    return this.prepare(`DELETE FROM changes WHERE synced = 1 AND synced_at < datetime(?, ?)`).run(
      new Date().toISOString(),
      `-${daysToKeep} days`,
    ).changes;
  }

  getStats(): ChangeStats {
    return this.readCounts<ChangeStats>(
      `SELECT count(*) AS total,
              count(*) FILTER (WHERE synced = 0) AS unsynced,
              count(*) FILTER (WHERE entity_type = 'note') AS noteChanges,
              count(*) FILTER (WHERE entity_type = 'todo') AS todoChanges
       FROM changes`,
    );
  }

  /** Answers how many entries went. */
  deleteEntityChanges(entityType: LoggedEntity, entityId: number | string): number {
    return this.prepare('DELETE FROM changes WHERE entity_type = ? AND entity_id = ?').run(
      entityType,
      String(entityId),
    ).changes;
  }
}
