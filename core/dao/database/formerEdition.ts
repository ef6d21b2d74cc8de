import { existsSync, renameSync } from 'node:fs';
import path from 'node:path';
import { errorMessage } from '../../../common/errorMessage';
import { PARTIAL } from './copyDatabase';
import { copyUnchanged, FILE_SUFFIXES } from './copyUnchanged';
import { removeCopy, removeJournals } from './databaseFiles';
import { dbLog } from './startupLog';

/** Brings in the notes of the former edition when there is no database yet. Its own files stay as they are. */
export function takeOverFormerDatabase(target: string, env = process.env): void {
  const former = findFormerDatabase(env);
  if (!former) return;
  dbLog('发现旧版数据库，开始迁移:', former, '->', target);
  const partial = target + PARTIAL;
  try {
    removeJournals(target); // of a run that was killed
    copyUnchanged(former, partial);
    for (const suffix of FILE_SUFFIXES) {
      if (existsSync(partial + suffix)) renameSync(partial + suffix, target + suffix);
    }
    dbLog('旧版数据库迁移成功');
  } catch (error) {
    removeCopy(partial);
    removeJournals(target);
    dbLog('旧版数据库迁移失败:', errorMessage(error));
  }
}

/** On every system the same places, in this order. */
function findFormerDatabase({ APPDATA, HOME }: NodeJS.ProcessEnv): string | undefined {
  const folders = [
    ...(APPDATA ? [APPDATA] : []),
    ...(HOME ? [path.join(HOME, 'Library', 'Application Support'), path.join(HOME, '.config')] : []),
  ];
  return folders.map((folder) => path.join(folder, 'Tesmar', 'database', 'tesmar.db')).find(existsSync);
}
