import { closeSync, copyFileSync, existsSync, fsyncSync, openSync, renameSync, statSync } from 'node:fs';
import path from 'node:path';
import { errorMessage } from '../../../common/errorMessage';
import { PARTIAL } from './copyDatabase';
import { removeCopy, removeJournals } from './databaseFiles';
import { dbLog } from './startupLog';

/** The main file comes last: once it has its name, the copy counts as the user's database. */
const SUFFIXES = ['-wal', '-shm', ''] as const;

/** Brings in the notes of the former edition when there is no database yet. Its own files stay as they are. */
export function takeOverFormerDatabase(target: string, env = process.env): void {
  const former = findFormerDatabase(env);
  if (!former) return;
  dbLog('发现旧版数据库，开始迁移:', former, '->', target);
  const partial = target + PARTIAL;
  try {
    removeJournals(target); // of a run that was killed
    copyUnchanged(former, partial);
    for (const suffix of SUFFIXES) {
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

/** Another process may be writing. Files from before and after one of its writes make no sound database. */
export function copyUnchanged(source: string, target: string): void {
  for (let attempt = 0; attempt < 20; attempt++) {
    removeCopy(target);
    const state = describeState(source);
    for (const suffix of SUFFIXES) {
      if (existsSync(source + suffix)) copyFlushed(source + suffix, target + suffix);
    }
    if (describeState(source) === state) return;
  }
  throw new Error('另一个程序正在写入数据库');
}

function describeState(file: string): string {
  const states = ['', '-wal'].map((suffix) =>
    statSync(file + suffix, { bigint: true, throwIfNoEntry: false }),
  );
  return states.map((state) => `${state?.size} ${state?.mtimeNs}`).join();
}

function copyFlushed(source: string, target: string): void {
  copyFileSync(source, target);
  const descriptor = openSync(target, 'r+');
  fsyncSync(descriptor);
  closeSync(descriptor);
}
