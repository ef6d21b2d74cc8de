import { readdir, stat } from 'node:fs/promises';
import path from 'node:path';
import { errorCode } from '../../utils/codedError';
import type { ZipEntry } from '../exports/writeZip';
import { DATA_DIRS } from './archiveLayout';

/** Pictures, sound and most documents are packed already, so they are stored as they are. */
export async function listUserFiles(userDataPath: string): Promise<readonly ZipEntry[]> {
  const entries: ZipEntry[] = [];
  const add = async (file: string, name: string): Promise<void> => {
    const status = await stat(file).catch(passOverMissing);
    if (status?.isFile()) entries.push({ name, file, compress: false, mayBeGone: true });
    if (!status?.isDirectory()) return;
    for (const item of await readdir(file)) await add(path.join(file, item), `${name}/${item}`);
  };
  for (const { name } of DATA_DIRS) await add(path.join(userDataPath, name), name);
  return entries;
}

/** A folder that was never needed, a link that leads nowhere, or a file that has just gone. */
function passOverMissing(error: unknown): undefined {
  if (errorCode(error) !== 'ENOENT') throw error;
}
