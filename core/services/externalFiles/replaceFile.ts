import { readFileSync, realpathSync, statSync } from 'node:fs';
import path from 'node:path';
import type { ExternalFileWritten } from '../../../common/types/files/externalFile';
import { flushFolderSync, writeFileAtomicSync } from '../../utils/files/atomicFile';
import { getRevision } from './readFile';

/** A file on the disk, whatever its name is now. */
interface Identity {
  readonly dev: bigint;
  readonly ino: bigint;
}

/**
 * Puts new bytes in the place of `previous`, all or nothing: when another program was there since they were read, its
 * work stays and this fails. Links to the file stay links.
 */
export function replaceFile(file: string, previous: Buffer, bytes: Buffer): ExternalFileWritten {
  const target = realpathSync(file);
  const { dev, ino, mode, nlink, uid, gid } = statSync(target, { bigint: true });
  if (nlink > 1n) throw new Error('文件有多个硬链接，无法安全替换；请另存为独立文件后编辑');

  writeFileAtomicSync(target, bytes, {
    owner: { uid: Number(uid), gid: Number(gid) },
    mode: Number(mode & 0o777n),
    beforeCommit() {
      if (isUntouched(file, target, { dev, ino }, previous)) return;
      throw new Error('文件在保存期间被其他程序修改，请重新载入或重试');
    },
  });
  flushFolderSync(path.dirname(target));
  const { mtimeMs, size } = statSync(target);
  return { modifiedAt: mtimeMs, size, revision: getRevision(bytes) };
}

function isUntouched(file: string, target: string, { dev, ino }: Identity, previous: Buffer): boolean {
  try {
    const now = statSync(target, { bigint: true });
    return (
      realpathSync(file) === target &&
      now.dev === dev &&
      now.ino === ino &&
      readFileSync(target).equals(previous)
    );
  } catch {
    return false; // Moved or deleted.
  }
}
