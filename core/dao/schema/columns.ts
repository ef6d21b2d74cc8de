import type { Database } from 'better-sqlite3';

export function hasColumn(db: Database, table: string, column: string): boolean {
  return db.prepare('SELECT 1 FROM pragma_table_info(?) WHERE name = ?').get(table, column) !== undefined;
}

/**
 * Adds a column that an older table lacks and tells whether it did. What belongs to the column (its values, its index)
 * is done by `complete` in the same transaction: the next start takes a column that exists for finished work.
 */
export function addColumn(
  db: Database,
  table: string,
  column: string,
  declaration: string,
  complete: () => void = () => {},
): boolean {
  if (hasColumn(db, table, column)) return false;
  const add = db.transaction(() => {
    // Another process may have added it while this one waited for the lock.
    if (hasColumn(db, table, column)) return false;
    db.exec(`ALTER TABLE ${table} ADD COLUMN ${column} ${declaration}`);
    complete();
    return true;
  });
  const isAdded = add.immediate();
  if (isAdded) console.log(`[迁移] ${table} 表已添加字段 ${column}`);
  return isAdded;
}
