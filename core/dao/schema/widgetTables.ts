import type { Database } from 'better-sqlite3';
import { convertWidgetNotes } from '../widgets/convertWidgetNotes';
import { hasColumn } from './columns';
import type { Log } from './log';

/**
 * A widget has instances and an instance has records; the links are plain ids. Times are milliseconds. A deleted record
 * stays as an empty one, so that synchronisation can carry the deletion. Versions never leave this computer.
 */
const TABLES = `
  CREATE TABLE IF NOT EXISTS widgets (
    id TEXT PRIMARY KEY,
    name TEXT NOT NULL DEFAULT '',
    code TEXT NOT NULL DEFAULT '',
    source TEXT DEFAULT 'ai',
    store_id TEXT,
    pinned INTEGER DEFAULT 1,
    created_at INTEGER NOT NULL,
    updated_at INTEGER NOT NULL,
    is_deleted INTEGER DEFAULT 0,
    deleted_at INTEGER
  );

  CREATE TABLE IF NOT EXISTS widget_instances (
    id TEXT PRIMARY KEY,
    widget_id TEXT NOT NULL,
    name TEXT NOT NULL DEFAULT '',
    created_at INTEGER NOT NULL,
    updated_at INTEGER NOT NULL,
    is_deleted INTEGER DEFAULT 0,
    deleted_at INTEGER
  );

  CREATE TABLE IF NOT EXISTS widget_records (
    id TEXT NOT NULL,
    instance_id TEXT NOT NULL,
    collection TEXT NOT NULL,
    fields TEXT NOT NULL DEFAULT '{}',
    sort_key TEXT DEFAULT '',
    created_at INTEGER NOT NULL,
    updated_at INTEGER NOT NULL,
    is_deleted INTEGER DEFAULT 0,
    PRIMARY KEY (instance_id, id)
  );

  CREATE TABLE IF NOT EXISTS widget_versions (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    widget_id TEXT NOT NULL,
    version INTEGER NOT NULL,
    code TEXT NOT NULL,
    note TEXT DEFAULT '',
    created_at INTEGER NOT NULL
  );
`;

const INDEXES = `
  CREATE INDEX IF NOT EXISTS idx_widgets_state ON widgets (id, updated_at, is_deleted);
  CREATE INDEX IF NOT EXISTS idx_widget_records_instance
    ON widget_records (instance_id, collection, is_deleted);
  CREATE INDEX IF NOT EXISTS idx_widget_instances_widget ON widget_instances (widget_id, is_deleted);
  CREATE INDEX IF NOT EXISTS idx_widget_versions_widget ON widget_versions (widget_id, version DESC);
`;

/** Creates what is missing and takes over the widgets of older databases. */
export function ensureWidgetSchema(db: Database, log: Log = console.log): void {
  db.exec(TABLES);
  giveRecordsToInstances(db);
  convertWidgetNotes(db, log);
  db.exec(INDEXES);
}

/** Records once belonged to the widget itself. Its first instance takes over its id, and with it these records. */
function giveRecordsToInstances(db: Database): void {
  if (!hasOldRecords(db)) return;
  // Another process that starts now may have been faster, so the look is repeated under the write lock.
  const rename = db.transaction(() => {
    if (!hasOldRecords(db)) return;
    db.exec(`
      DROP INDEX IF EXISTS idx_widget_records_widget;
      ALTER TABLE widget_records RENAME COLUMN widget_id TO instance_id;
    `);
  });
  rename.immediate();
}

function hasOldRecords(db: Database): boolean {
  return hasColumn(db, 'widget_records', 'widget_id') && !hasColumn(db, 'widget_records', 'instance_id');
}
