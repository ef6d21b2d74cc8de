import { setImmediate as giveWay } from 'node:timers/promises';
import type { Database } from 'better-sqlite3';
import { errorMessage } from '../../../common/errorMessage';
import type { DatabaseRepair } from '../../../common/types/system/database';
import { rebuildNotesFts } from '../schema';
import { checkIntegrity } from './checkIntegrity';
import { dbLog } from './startupLog';

/** Writes anew what can be derived or copied. Whether the file is sound afterwards is for `afterCheck` to say. */
export async function repairDatabase(db: Database): Promise<DatabaseRepair> {
  const beforeCheck = checkIntegrity(db, 'quick_check');
  const walCheckpoint = await attempt('WAL checkpoint 失败:', () => emptyJournal(db));
  const ftsRebuild = await attempt('FTS5 重建失败:', () => rebuildNotesFts(db, 'repairDatabase', dbLog));
  const vacuum = await attempt('VACUUM 失败:', () => db.exec('VACUUM'));
  const analyze = await attempt('ANALYZE 失败:', () => db.exec('ANALYZE'));
  return {
    beforeCheck,
    walCheckpoint,
    ftsRebuild,
    ftsUsable: ftsRebuild,
    vacuum,
    analyze,
    afterCheck: checkIntegrity(db, 'quick_check'),
  };
}

/** Each step takes seconds on a large file, so whoever waits has a turn between two of them. */
async function attempt(complaint: string, step: () => void): Promise<boolean> {
  await giveWay();
  try {
    step();
    return true;
  } catch (error) {
    console.error(complaint, errorMessage(error));
    return false;
  }
}

function emptyJournal(db: Database): void {
  // It answers that somebody is in the way instead of failing.
  const isBusy = db.pragma('wal_checkpoint(TRUNCATE)', { simple: true });
  if (isBusy) throw new Error('另一个连接正在使用数据库');
}
