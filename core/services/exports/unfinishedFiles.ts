import { randomUUID } from 'node:crypto';
import { readFile, rename, rm, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { errorMessage } from '../../../common/errorMessage';
import { flushFolderSync } from '../../utils/files/atomicFile';
import { getUserDataPath } from '../../utils/files/userDataPath';

const notePath = () => path.join(getUserDataPath(), 'unfinished-files.txt');

/** Those of this run. */
const growing = new Set<string>();

/**
 * For a file that takes a while: it gets its name once it is complete. Where it grows is remembered, as that can be any folder,
 * and a process that ends meanwhile would leave gigabytes there.
 */
export async function growBeside(target: string, write: (temporary: string) => Promise<void>): Promise<void> {
  const temporary = path.join(path.dirname(target), `.${randomUUID()}.tmp`);
  growing.add(temporary);
  await writeNote();
  try {
    await write(temporary);
    await rename(temporary, target);
    flushFolderSync(path.dirname(target));
  } finally {
    // The disk can have gone, which the caller learns from the first failure.
    await rm(temporary, { force: true }).catch((error) => console.warn(errorMessage(error)));
    growing.delete(temporary);
    await writeNote();
  }
}

/** For the start, and for an end that nothing holds back any more. */
export async function removeUnfinishedFiles(): Promise<void> {
  const noted = await readFile(notePath(), 'utf8').catch(() => '');
  for (const file of new Set([...growing, ...noted.split('\n')])) {
    if (/^\.[\da-f-]{36}\.tmp$/.test(path.basename(file))) await rm(file, { force: true });
  }
  await rm(notePath(), { force: true });
}

async function writeNote(): Promise<void> {
  try {
    if (growing.size > 0) await writeFile(notePath(), [...growing].join('\n'));
    else await rm(notePath(), { force: true });
  } catch (error) {
    // On a full disk, a backup to another one is what helps.
    console.warn('记录未完成的文件失败:', errorMessage(error));
  }
}
