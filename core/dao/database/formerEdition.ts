import { constants, existsSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { copyFile, mkdir, readdir, rename, stat } from 'node:fs/promises';
import path from 'node:path';
import { errorMessage } from '../../../common/errorMessage';
import { PARTIAL } from './copyDatabase';
import { copyUnchanged, FILE_SUFFIXES } from './copyUnchanged';
import { removeCopy, removeJournals } from './databaseFiles';
import { dbLog } from './startupLog';

/** What notes and settings name by its place in the data folder. */
const FOLDERS: readonly string[] = ['images', 'audio', 'attachments', 'wallpaper'];

/** Brings in the notes of the former edition when there is no database yet. Its own files stay as they are. */
export async function takeOverFormerDatabase(target: string, env = process.env): Promise<void> {
  const former = findFormerDatabase(env);
  if (!former) return;
  dbLog('发现旧版数据库，开始迁移:', former, '->', target);
  const partial = target + PARTIAL;
  const source = dataFolderOf(former);
  try {
    removeJournals(target); // of a run that was killed
    copyUnchanged(former, partial);
    // Once the database has its name, no start comes back here.
    const folders = (await readdir(source)).filter((name) => FOLDERS.includes(name));
    noteLeftBehind(target, await copyEach(folders, source, dataFolderOf(target)));
    for (const suffix of FILE_SUFFIXES) {
      if (existsSync(partial + suffix)) renameSync(partial + suffix, target + suffix);
    }
    dbLog('旧版数据库迁移成功');
  } catch (error) {
    removeCopy(partial);
    removeJournals(target);
    dbLog('旧版数据库迁移失败:', errorMessage(error));
    noteLeftBehind(target, [source]);
  }
}

/** Beside the database `file`. Names what of the former edition didn't come along, until the user has read of it. */
export function noteOfLeftBehind(file: string): string {
  return path.join(path.dirname(file), 'left-behind.txt');
}

function noteLeftBehind(target: string, places: readonly string[]): void {
  const note = noteOfLeftBehind(target);
  try {
    if (places.length > 0) writeFileSync(note, places.join('\n'));
    else rmSync(note, { force: true }); // of a run that was killed
  } catch (error) {
    dbLog('记录未迁移的文件失败:', errorMessage(error)); // a full disk must not keep the notes from coming
  }
}

function dataFolderOf(database: string): string {
  return path.dirname(path.dirname(database));
}

/** Answers what can't be copied. It doesn't hold up the rest: notes without a picture are better than none. */
async function copyEach(names: readonly string[], source: string, target: string): Promise<string[]> {
  const leftBehind: string[] = [];
  for (const name of names) {
    const place = path.join(source, name);
    try {
      leftBehind.push(...(await copyPlace(place, path.join(target, name))));
    } catch (error) {
      dbLog('旧版文件迁移失败:', place, errorMessage(error));
      leftBehind.push(place);
    }
  }
  return leftBehind;
}

async function copyPlace(source: string, target: string): Promise<readonly string[]> {
  const place = await stat(source);
  if (place.isDirectory()) {
    await mkdir(target, { recursive: true });
    return copyEach(await readdir(source), source, target);
  }
  if (place.isFile() && !existsSync(target)) {
    // Half a file of a run that was killed has no name yet.
    await copyFile(source, target + PARTIAL, constants.COPYFILE_FICLONE);
    await rename(target + PARTIAL, target);
  }
  return [];
}

/** On every system the same places, in this order. */
function findFormerDatabase({ APPDATA, HOME }: NodeJS.ProcessEnv): string | undefined {
  const folders = [
    ...(APPDATA ? [APPDATA] : []),
    ...(HOME ? [path.join(HOME, 'Library', 'Application Support'), path.join(HOME, '.config')] : []),
  ];
  return folders.map((folder) => path.join(folder, 'Tesmar', 'database', 'tesmar.db')).find(existsSync);
}
