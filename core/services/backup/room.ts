import { statfs } from 'node:fs/promises';
import path from 'node:path';
import { MB } from '../../../common/byteSizes';
import { errorCode } from '../../utils/codedError';

/** Fails unless so many bytes more fit on the disk of the folder. */
export async function expectRoom(folder: string, needed: number): Promise<void> {
  const { bavail, bsize } = await statfs(folder);
  const free = bavail * bsize;
  if (free >= needed) return;
  const [required, present] = [needed, free].map((bytes) => Math.ceil(bytes / MB));
  throw new Error(`磁盘空间不足：恢复需要 ${required} MB，只剩 ${present} MB。没有任何改动`);
}

/** The copy, the archive and the notes can each be on another one. */
export class FullDisk extends Error {
  constructor(folder: string, cause?: unknown) {
    super(`磁盘已满，没有创建备份。请在这个文件夹所在的磁盘上腾出空间：${folder}`, { cause });
  }
}

/** A stick can be pulled out while it is written. */
export class LostDisk extends Error {
  constructor(folder: string, cause?: unknown) {
    super(`磁盘已断开或不能写入，没有创建备份。请检查这个文件夹所在的磁盘，再试一次：${folder}`, { cause });
  }
}

/** What the system says of the archive's own file once its disk has gone. */
export function isLostDisk(error: unknown, folder: string): boolean {
  const code = errorCode(error) ?? '';
  if (/^(EIO|ENODEV|ENXIO|EROFS)$/.test(code)) return true;
  const isInFolder = error instanceof Error && 'path' in error && path.dirname(`${error.path}`) === folder;
  return code === 'ENOENT' && isInFolder;
}

export function isFullDisk(error: unknown): boolean {
  return /^(ENOSPC|EDQUOT)$/.test(errorCode(error) ?? '');
}
