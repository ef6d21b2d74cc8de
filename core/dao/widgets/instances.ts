import { randomUUID } from 'node:crypto';
import type { Database } from 'better-sqlite3';
import type { WidgetInstance } from '../../../common/types/widgets/widget';
import { prepareOnce } from '../prepareOnce';

export type NewInstance = Pick<WidgetInstance, 'widgetId'> &
  Partial<Omit<WidgetInstance, 'isDeleted' | 'deletedAt'>>;

/** Members that are left out stay as they are. */
export type InstancePatch = Partial<Omit<WidgetInstance, 'id' | 'widgetId' | 'createdAt'>>;

/** An instance as another device describes it. */
export type RemoteInstance = Pick<WidgetInstance, 'id' | 'widgetId'> & Partial<WidgetInstance>;

type InstanceRow = Omit<WidgetInstance, 'isDeleted'> & { readonly isDeleted: number | null };

const COLUMNS = `id, widget_id AS widgetId, name,
  created_at AS createdAt, updated_at AS updatedAt, is_deleted AS isDeleted, deleted_at AS deletedAt`;

/** The live instances of a widget, or the deleted ones; oldest first. */
export function listInstances(db: Database, widgetId: string, deleted: boolean): WidgetInstance[] {
  const rows = prepareOnce<InstanceRow>(
    db,
    `SELECT ${COLUMNS} FROM widget_instances WHERE widget_id = ? AND is_deleted = ? ORDER BY created_at, rowid`,
  );
  return rows.all(widgetId, Number(deleted)).map(readRow);
}

/** Oldest first. */
export function listAllInstances(db: Database, includeDeleted: boolean): WidgetInstance[] {
  const rows = prepareOnce<InstanceRow>(
    db,
    `SELECT ${COLUMNS} FROM widget_instances WHERE is_deleted = 0 OR ? ORDER BY created_at, rowid`,
  );
  return rows.all(Number(includeDeleted)).map(readRow);
}

export function getInstance(db: Database, id: string, includeDeleted: boolean): WidgetInstance | null {
  const row = prepareOnce<InstanceRow>(
    db,
    `SELECT ${COLUMNS} FROM widget_instances WHERE id = ? AND (is_deleted = 0 OR ?)`,
  ).get(id, Number(includeDeleted));
  return row ? readRow(row) : null;
}

export function insertInstance(db: Database, given: NewInstance): WidgetInstance {
  const now = Date.now();
  const instance: WidgetInstance = {
    id: given.id || randomUUID(),
    widgetId: given.widgetId,
    name: given.name ?? '',
    createdAt: given.createdAt ?? now,
    updatedAt: given.updatedAt ?? now,
    isDeleted: false,
    deletedAt: null,
  };
  prepareOnce(
    db,
    `INSERT INTO widget_instances (id, widget_id, name, created_at, updated_at, is_deleted)
     VALUES (@id, @widgetId, @name, @createdAt, @updatedAt, 0)`,
  ).run(instance);
  return instance;
}

/** The time of a change follows the rule of widgets. */
export function updateInstance(db: Database, id: string, patch: InstancePatch): WidgetInstance | null {
  const row = prepareOnce<InstanceRow>(
    db,
    `UPDATE widget_instances SET
       name = coalesce(@name, name),
       is_deleted = coalesce(@isDeleted, is_deleted),
       deleted_at = iif(@setsDeletedAt, @deletedAt, deleted_at),
       updated_at = coalesce(@updatedAt, max(@now, updated_at + 1))
     WHERE id = @id RETURNING ${COLUMNS}`,
  ).get({
    id,
    name: patch.name ?? null,
    isDeleted: patch.isDeleted === undefined ? null : Number(patch.isDeleted),
    setsDeletedAt: Number(patch.deletedAt !== undefined),
    deletedAt: patch.deletedAt ?? null,
    updatedAt: patch.updatedAt ?? null,
    now: Date.now(),
  });
  return row ? readRow(row) : null;
}

/** Removes the instance for good, with all its records. */
export function purgeInstance(db: Database, id: string): void {
  const purge = db.transaction(() => {
    prepareOnce(db, 'DELETE FROM widget_records WHERE instance_id = ?').run(id);
    prepareOnce(db, 'DELETE FROM widget_instances WHERE id = ?').run(id);
  });
  purge.immediate();
}

/** Writes what another device says, times included: synchronisation has decided that it is right. */
export function upsertInstance(db: Database, instance: RemoteInstance): void {
  const now = Date.now();
  prepareOnce(
    db,
    `INSERT INTO widget_instances
       (id, widget_id, name, created_at, updated_at, is_deleted, deleted_at)
     VALUES (@id, @widgetId, @name, @createdAt, @updatedAt, @isDeleted, @deletedAt)
     ON CONFLICT (id) DO UPDATE SET
       widget_id = excluded.widget_id, name = excluded.name, updated_at = excluded.updated_at,
       is_deleted = excluded.is_deleted, deleted_at = excluded.deleted_at`,
  ).run({
    id: instance.id,
    widgetId: instance.widgetId,
    name: instance.name ?? '',
    createdAt: instance.createdAt ?? instance.updatedAt ?? now,
    updatedAt: instance.updatedAt ?? now,
    isDeleted: Number(instance.isDeleted ?? false),
    deletedAt: instance.deletedAt ?? null,
  });
}

function readRow(row: InstanceRow): WidgetInstance {
  return { ...row, isDeleted: Boolean(row.isDeleted) };
}
