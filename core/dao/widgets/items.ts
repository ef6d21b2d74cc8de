import { randomUUID } from 'node:crypto';
import type { Database } from 'better-sqlite3';
import type { WidgetItem, WidgetSource } from '../../../common/types/widgets/widget';
import { prepareOnce } from '../prepareOnce';

export type NewWidget = Partial<Omit<WidgetItem, 'isDeleted' | 'deletedAt'>>;

/** Members that are left out stay as they are. `updatedAt` is for callers that know the time of the change better. */
export type WidgetPatch = Partial<Omit<WidgetItem, 'id' | 'createdAt'>>;

/** A widget as another device describes it. */
export type RemoteWidget = Pick<WidgetItem, 'id'> & Partial<WidgetItem>;

interface WidgetRow extends Omit<WidgetItem, 'source' | 'pinned' | 'isDeleted'> {
  readonly source: WidgetSource | '' | null;
  readonly pinned: number | null;
  readonly isDeleted: number | null;
}

const COLUMNS = `id, name, code, source, store_id AS storeId, pinned,
  created_at AS createdAt, updated_at AS updatedAt, is_deleted AS isDeleted, deleted_at AS deletedAt`;

/** Oldest first. */
export function listWidgets(db: Database, includeDeleted: boolean): WidgetItem[] {
  const rows = prepareOnce<WidgetRow>(
    db,
    `SELECT ${COLUMNS} FROM widgets WHERE is_deleted = 0 OR ? ORDER BY created_at, rowid`,
  );
  return rows.all(Number(includeDeleted)).map(readRow);
}

export function getWidget(db: Database, id: string, includeDeleted: boolean): WidgetItem | null {
  const row = prepareOnce<WidgetRow>(
    db,
    `SELECT ${COLUMNS} FROM widgets WHERE id = ? AND (is_deleted = 0 OR ?)`,
  ).get(id, Number(includeDeleted));
  return row ? readRow(row) : null;
}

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

export function insertWidget(db: Database, given: NewWidget): WidgetItem {
  const now = Date.now();
  const widget: WidgetItem = {
    id: given.id || randomUUID(),
    name: given.name ?? '',
    code: given.code ?? '',
    source: given.source ?? 'ai',
    storeId: given.storeId ?? null,
    pinned: given.pinned ?? true,
    createdAt: given.createdAt ?? now,
    updatedAt: given.updatedAt ?? now,
    isDeleted: false,
    deletedAt: null,
  };
  prepareOnce(
    db,
    `INSERT INTO widgets (id, name, code, source, store_id, pinned, created_at, updated_at, is_deleted)
     VALUES (@id, @name, @code, @source, @storeId, @pinned, @createdAt, @updatedAt, 0)`,
  ).run({ ...widget, pinned: Number(widget.pinned) });
  return widget;
}

/** The time of a local change is later than that of the state it replaces, even when the clock went back. */
export function updateWidget(db: Database, id: string, patch: WidgetPatch): WidgetItem | null {
  const row = prepareOnce<WidgetRow>(
    db,
    `UPDATE widgets SET
       name = coalesce(@name, name),
       code = coalesce(@code, code),
       source = coalesce(@source, source),
       store_id = iif(@setsStoreId, @storeId, store_id),
       pinned = coalesce(@pinned, pinned),
       is_deleted = coalesce(@isDeleted, is_deleted),
       deleted_at = iif(@setsDeletedAt, @deletedAt, deleted_at),
       updated_at = coalesce(@updatedAt, max(@now, updated_at + 1))
     WHERE id = @id RETURNING ${COLUMNS}`,
  ).get({
    id,
    name: patch.name ?? null,
    code: patch.code ?? null,
    source: patch.source ?? null,
    setsStoreId: Number(patch.storeId !== undefined),
    storeId: patch.storeId ?? null,
    pinned: patch.pinned === undefined ? null : Number(patch.pinned),
    isDeleted: patch.isDeleted === undefined ? null : Number(patch.isDeleted),
    setsDeletedAt: Number(patch.deletedAt !== undefined),
    deletedAt: patch.deletedAt ?? null,
    updatedAt: patch.updatedAt ?? null,
    now: Date.now(),
  });
  return row ? readRow(row) : null;
}

/** Writes what another device says, times included: synchronisation has decided that it is right. */
export function upsertWidget(db: Database, widget: RemoteWidget): void {
  const now = Date.now();
  prepareOnce(
    db,
    `INSERT INTO widgets
       (id, name, code, source, store_id, pinned, created_at, updated_at, is_deleted, deleted_at)
     VALUES
       (@id, @name, @code, @source, @storeId, @pinned, @createdAt, @updatedAt, @isDeleted, @deletedAt)
     ON CONFLICT (id) DO UPDATE SET
       name = excluded.name, code = excluded.code, source = excluded.source, store_id = excluded.store_id,
       pinned = excluded.pinned, updated_at = excluded.updated_at, is_deleted = excluded.is_deleted,
       deleted_at = excluded.deleted_at`,
  ).run({
    id: widget.id,
    name: widget.name ?? '',
    code: widget.code ?? '',
    source: widget.source || 'ai',
    storeId: widget.storeId ?? null,
    pinned: Number(widget.pinned ?? false),
    createdAt: widget.createdAt ?? widget.updatedAt ?? now,
    updatedAt: widget.updatedAt ?? now,
    isDeleted: Number(widget.isDeleted ?? false),
    deletedAt: widget.deletedAt ?? null,
  });
}

function readRow(row: WidgetRow): WidgetItem {
  return {
    ...row,
    source: row.source || 'ai',
    pinned: Boolean(row.pinned),
    isDeleted: Boolean(row.isDeleted),
  };
}
