/*
 * Rebuilds the change log when its entity_id column is not declared TEXT, and otherwise leaves it
 * alone. The type is read once without a lock, so that an ordinary start writes nothing, and again
 * inside the transaction.
 */
import type { Database } from 'better-sqlite3';
import { hasColumn } from './columns';

/** The change log once held row numbers as integers; ids are texts now. The former table stays as a copy. */
export function migrateChangesTableType(db: Database): void {
  const type = readEntityIdType(db);
  if (type === undefined) {
    console.log('[迁移] changes 表不存在 entity_id 字段，跳过迁移');
    return;
  }
  if (type === 'TEXT') {
    console.log('[迁移] changes 表的 entity_id 已经是 TEXT 类型，跳过迁移');
    return;
  }
  try {
    const rebuild = db.transaction(() => {
      // Another process may have done it while this one waited for the lock.
      if (readEntityIdType(db) !== 'TEXT') rebuildTable(db);
    });
    // Takes the write lock before the second look at the type; no other process can write between
    // that look and the rebuild.
    rebuild.immediate();
    console.log('[迁移] ✅ changes 表迁移完成');
  } catch (error) {
    // The error goes no further: the transaction is rolled back, the old table stays, and the next
    // call tries again.
    console.error('[迁移] ❌ changes 表迁移失败:', error);
  }
}

function readEntityIdType(db: Database): string | undefined {
  return db
    .prepare<[], string>("SELECT type FROM pragma_table_info('changes') WHERE name = 'entity_id'")
    .pluck()
    .get();
}

function rebuildTable(db: Database): void {
  // The time in the name keeps the copies of separate rebuilds apart.
  const copy = `changes_backup_${Date.now()}`;
  const hasDeviceId = hasColumn(db, 'changes', 'device_id');
  // Dropping the table drops its indexes too, which frees their names for the new ones. Row ids
  // are copied unchanged.
  db.exec(`
    CREATE TABLE ${copy} AS SELECT * FROM changes;
    DROP TABLE IF EXISTS changes_new;
    DROP TABLE changes;
    CREATE TABLE changes (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      entity_type TEXT NOT NULL,
      entity_id TEXT NOT NULL,
      operation TEXT NOT NULL,
      change_data TEXT,
      created_at DATETIME DEFAULT CURRENT_TIMESTAMP,
      synced INTEGER DEFAULT 0,
      synced_at DATETIME,
      device_id TEXT
    );
    INSERT INTO changes
      SELECT id, entity_type, CAST(entity_id AS TEXT), operation, change_data, created_at,
        COALESCE(synced, 0), synced_at, ${hasDeviceId ? 'device_id' : 'NULL'}
      FROM ${copy};
    CREATE INDEX idx_changes_entity ON changes(entity_type, entity_id);
    CREATE INDEX idx_changes_synced ON changes(synced);
    CREATE INDEX idx_changes_created_at ON changes(created_at DESC);
  `);
}
