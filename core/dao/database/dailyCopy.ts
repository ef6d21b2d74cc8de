import { existsSync, mkdirSync, readdirSync } from 'node:fs';
import path from 'node:path';
import type { Database } from 'better-sqlite3';
import { errorMessage } from '../../../common/errorMessage';
import { copyDatabase, PARTIAL } from './copyDatabase';
import { removeCopy } from './databaseFiles';
import { dbLog } from './startupLog';

/**
 * Keeps the database as it was before the migrations: the first start of a day (UTC) makes the copy. Without one the
 * program starts all the same.
 */
export async function copyBeforeMigration(db: Database, databaseFolder: string): Promise<void> {
  try {
    const folder = path.join(databaseFolder, 'backups');
    mkdirSync(folder, { recursive: true });
    const target = path.join(folder, `pre-migration-${new Date().toISOString().slice(0, 10)}.db`);
    if (existsSync(target)) {
      dbLog('今日迁移前备份已存在，跳过:', target);
      return;
    }
    removePartialCopies(folder);
    await copyDatabase(db, target);
    dbLog('迁移前备份完成:', target);
  } catch (error) {
    dbLog('迁移前备份失败，继续启动:', errorMessage(error));
  }
}

/** Runs that were killed on earlier days left theirs under other names. */
function removePartialCopies(folder: string): void {
  for (const name of readdirSync(folder)) {
    if (name.endsWith(`.db${PARTIAL}`)) removeCopy(path.join(folder, name));
  }
}
