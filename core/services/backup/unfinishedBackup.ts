import { readFile, rm, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { errorMessage } from '../../../common/errorMessage';
import { getUserDataPath } from '../../utils/files/userDataPath';

const notePath = () => path.join(getUserDataPath(), 'unfinished-backup.txt');

/** Remembers where a backup grows: that can be any folder, and a killed process leaves gigabytes there. */
export async function whileNoted<Result>(temporary: string, work: () => Promise<Result>): Promise<Result> {
  await writeFile(notePath(), temporary).catch((error: unknown) => {
    // On a full disk, a backup to another one is what helps.
    console.warn('记录未完成的备份失败:', errorMessage(error));
  });
  try {
    return await work();
  } finally {
    await rm(notePath(), { force: true });
  }
}

/** For the start. */
export async function removeUnfinishedBackup(): Promise<void> {
  const temporary = await readFile(notePath(), 'utf8').catch(() => '');
  if (/^\.[\da-f-]{36}\.tmp$/.test(path.basename(temporary))) await rm(temporary, { force: true });
  await rm(notePath(), { force: true });
}
