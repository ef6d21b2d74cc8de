import { stat } from 'node:fs/promises';
import path from 'node:path';
import { getUserDataPath } from '../../utils/files/userDataPath';

interface StoredFile {
  readonly path: string;
  /** Bytes. */
  readonly size: number;
}

/** Finds the file that a reference such as `attachments/<file>` names. It may lie in the given folders only. */
export async function findStoredFile(reference: string, folders: readonly string[]): Promise<StoredFile> {
  const folder = folders.find((name) => reference.startsWith(`${name}/`));
  if (folder === undefined) throw new Error('非法的附件路径');
  const name = reference.slice(folder.length + 1);
  if (name === '' || name.includes('..') || /[\\/]/.test(name)) throw new Error('非法的附件文件名');

  const file = path.join(getUserDataPath(), folder, name);
  const status = await stat(file).catch(() => undefined);
  if (!status?.isFile()) throw new Error('附件不存在');
  return { path: file, size: status.size };
}
