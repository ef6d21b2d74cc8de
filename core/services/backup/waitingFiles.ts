import { existsSync } from 'node:fs';
import { readdir, rm } from 'node:fs/promises';
import path from 'node:path';
import { errorMessage } from '../../../common/errorMessage';
import type { DatabaseManager } from '../../dao/DatabaseManager';
import { readMark, writeMark } from '../../dao/database/stagedDatabase';
import { moveFile } from '../../utils/files/atomicFile';
import { getUserDataPath } from '../../utils/files/userDataPath';

const inWaiting = (...names: readonly string[]) => path.join(getUserDataPath(), 'restored-files', ...names);

/** Where the files of a backup wait until its notes are in the database, which then bears the mark too. */
export function waitingFolder(mark: number): string {
  return inWaiting(String(mark));
}

/** Moves them to their places, which needs no room. Answers what failed. */
export async function placeWaitingFiles(mark: number): Promise<readonly unknown[]> {
  const folder = waitingFolder(mark);
  if (!existsSync(folder)) return [];
  const failures: unknown[] = [];
  for (const entry of await readdir(folder, { recursive: true, withFileTypes: true })) {
    if (!entry.isFile()) continue;
    const file = path.join(entry.parentPath, entry.name);
    const place = path.join(getUserDataPath(), path.relative(folder, file));
    await moveFile(file, place).catch((error: unknown) => failures.push(error));
  }
  return failures;
}

/** What cannot be removed now goes at the next start, and changes no outcome. */
export async function dropWaitingFiles(): Promise<void> {
  await rm(inWaiting(), { recursive: true, force: true }).catch((error: unknown) => {
    console.warn('清理恢复的临时文件失败:', errorMessage(error));
  });
}

/** For the start: a restore that was killed has either happened by now or left nothing behind. */
export async function finishRestore(manager: DatabaseManager): Promise<void> {
  const db = manager.getDatabase();
  const mark = readMark(db);
  if (mark !== 0) await placeWaitingFiles(mark);
  await dropWaitingFiles();
  if (mark !== 0) writeMark(db, 0);
}
