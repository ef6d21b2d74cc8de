import { constants, copyFileSync, existsSync, mkdirSync, readdirSync, renameSync, statSync } from 'node:fs';
import path from 'node:path';
import { errorMessage } from '../../../common/errorMessage';
import { PARTIAL } from './copyDatabase';
import { copyUnchanged, FILE_SUFFIXES } from './copyUnchanged';
import { removeCopy, removeJournals } from './databaseFiles';
import { dbLog } from './startupLog';

/** What notes and settings name by its place in the data folder. */
const FOLDERS = ['images', 'audio', 'attachments', 'wallpaper'] as const;

/** Brings in the notes of the former edition when there is no database yet. Its own files stay as they are. */
export function takeOverFormerDatabase(target: string, env = process.env): void {
  const former = findFormerDatabase(env);
  if (!former) return;
  dbLog('发现旧版数据库，开始迁移:', former, '->', target);
  const partial = target + PARTIAL;
  try {
    removeJournals(target); // of a run that was killed
    copyUnchanged(former, partial);
    // Once the database has its name, no start comes back here.
    for (const folder of FOLDERS) {
      copyPlace(path.join(dataFolderOf(former), folder), path.join(dataFolderOf(target), folder));
    }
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

function dataFolderOf(database: string): string {
  return path.dirname(path.dirname(database));
}

/** What can't be read doesn't hold up the rest: notes without a picture are better than none. */
function copyPlace(source: string, target: string): void {
  try {
    const place = statSync(source, { throwIfNoEntry: false });
    if (place?.isDirectory()) {
      mkdirSync(target, { recursive: true });
      for (const name of readdirSync(source)) copyPlace(path.join(source, name), path.join(target, name));
    } else if (place?.isFile() && !existsSync(target)) {
      // Half a file of a run that was killed has no name yet.
      copyFileSync(source, target + PARTIAL, constants.COPYFILE_FICLONE);
      renameSync(target + PARTIAL, target);
    }
  } catch (error) {
    dbLog('旧版文件迁移失败:', source, errorMessage(error));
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
