import { once } from 'node:events';
import { existsSync, mkdirSync, readdirSync } from 'node:fs';
import path from 'node:path';
import type { Database } from 'better-sqlite3';
import { errorMessage } from '../../../common/errorMessage';
import { copyDatabase, PARTIAL } from './copyDatabase';
import { removeCopy } from './databaseFiles';
import { startScript } from './startScript';
import { dbLog } from './startupLog';

/**
 * Keeps the database as it was before the migrations: the first start of a day (UTC) makes the copy. Without one the
 * program starts all the same.
 */
export function copyBeforeMigration(db: Database, databaseFolder: string): Promise<void> {
  return keepDailyCopy(databaseFolder, (target) => copyDatabase(db, target));
}

/**
 * The same for a start whose migrations had nothing to do. It holds up nobody, and ends with the program. Copies that are
 * no longer needed go once this one is whole.
 */
export function copyInBackground(file: string, script: URL): Promise<void> {
  return keepDailyCopy(path.dirname(file), async (target) => {
    const [exitCode] = await once(startScript(script, [file, target]), 'exit');
    if (exitCode !== 0) throw new Error(`exit code ${exitCode}`);
  });
}

async function keepDailyCopy(databaseFolder: string, copy: (target: string) => Promise<void>): Promise<void> {
  try {
    const folder = path.join(databaseFolder, 'backups');
    mkdirSync(folder, { recursive: true });
    removePartialCopies(folder);
    const target = path.join(folder, `pre-migration-${new Date().toISOString().slice(0, 10)}.db`);
    if (existsSync(target)) {
      dbLog('今日迁移前备份已存在，跳过:', target);
      return;
    }
    await copy(target);
    dbLog('迁移前备份完成:', target);
  } catch (error) {
    dbLog('迁移前备份失败，继续启动:', errorMessage(error));
  }
}

/** Of earlier days, and of restores: runs that were killed left theirs under other names. */
function removePartialCopies(folder: string): void {
  for (const name of readdirSync(folder)) {
    if (name.endsWith(`.db${PARTIAL}`)) removeCopy(path.join(folder, name));
  }
}
