import { randomUUID } from 'node:crypto';
import type { Database } from 'better-sqlite3';
import { errorMessage } from '../../../common/errorMessage';
import { hasColumn } from './columns';
import type { Log } from './log';

/** Gives the notes and todos of early editions the id by which devices and links know them. */
export function migrateSyncIds(db: Database, log: Log): void {
  try {
    log('开始 sync_id 迁移...');
    migrateTable(db, 'notes', log);
    migrateTable(db, 'todos', log);
    log('sync_id 迁移检查完成');
  } catch (error) {
    log('sync_id 迁移失败:', errorMessage(error), error instanceof Error ? error.stack : '');
  }
}

function migrateTable(db: Database, table: 'notes' | 'todos', log: Log): void {
  const hasSyncIds = hasColumn(db, table, 'sync_id');
  log(`${table} 表是否有 sync_id:`, hasSyncIds);
  if (hasUniqueSyncIds(db, table)) return;

  if (!hasSyncIds) log(`添加 sync_id 字段到 ${table} 表...`);
  const count = db.transaction(() => addSyncIds(db, table)).immediate();
  log(`✅ ${table} 表 sync_id 迁移完成（已更新 ${count} 条记录）`);
}

function addSyncIds(db: Database, table: string): number {
  // Another process may have done it while this one waited for the lock.
  if (hasUniqueSyncIds(db, table)) return 0;
  if (!hasColumn(db, table, 'sync_id')) db.exec(`ALTER TABLE ${table} ADD COLUMN sync_id TEXT`);
  const count = fillSyncIds(db, table);
  db.exec(`
    DROP INDEX IF EXISTS idx_${table}_sync_id;
    CREATE UNIQUE INDEX idx_${table}_sync_id ON ${table}(sync_id);
  `);
  return count;
}

/** The index is made last, so it tells finished work from a run of an earlier edition that was cut off. */
function hasUniqueSyncIds(db: Database, table: string): boolean {
  const uniqueColumns = db
    .prepare<[string], string>(`
      SELECT (SELECT group_concat(name) FROM pragma_index_info(list.name))
      FROM pragma_index_list(?) AS list
      WHERE list."unique" = 1 AND list.partial = 0
    `)
    .pluck()
    .all(table);
  return uniqueColumns.includes('sync_id');
}

function fillSyncIds(db: Database, table: string): number {
  const ids = db
    .prepare<[], number>(`SELECT id FROM ${table} WHERE sync_id IS NULL OR sync_id = ''`)
    .pluck()
    .all();
  const update = db.prepare(`UPDATE ${table} SET sync_id = ? WHERE id = ?`);
  for (const id of ids) update.run(randomUUID(), id);
  return ids.length;
}
