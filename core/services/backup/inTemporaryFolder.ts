import { rm } from 'node:fs/promises';
import { errorMessage } from '../../../common/errorMessage';
import { getShell } from '../../shell';

/** The folder goes when the work ends. One that cannot be removed doesn't change the outcome. */
export async function inTemporaryFolder<Result>(
  prefix: string,
  work: (folder: string) => Promise<Result>,
): Promise<Result> {
  const folder = await getShell().program.makeTemporaryFolder(prefix);
  try {
    return await work(folder);
  } finally {
    await rm(folder, { recursive: true, force: true }).catch((error: unknown) => {
      console.warn('清理临时文件夹失败:', errorMessage(error));
    });
  }
}
