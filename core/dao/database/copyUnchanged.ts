import { closeSync, copyFileSync, existsSync, fsyncSync, openSync } from 'node:fs';
import { describeState, removeCopy } from './databaseFiles';

/** Of a database. The main file comes last: once it has its name, a copy counts as whole. */
export const FILE_SUFFIXES = ['-wal', '-shm', ''] as const;

/**
 * Copies the files of a database that this process doesn't have open. Another one may be writing, and files from before and
 * after one of its writes make no sound database.
 */
export function copyUnchanged(source: string, target: string): void {
  const describeBoth = () => describeState(source) + describeState(`${source}-wal`);
  for (let attempt = 0; attempt < 20; attempt++) {
    removeCopy(target);
    const state = describeBoth();
    for (const suffix of FILE_SUFFIXES) {
      if (existsSync(source + suffix)) copyFlushed(source + suffix, target + suffix);
    }
    if (describeBoth() === state) return;
  }
  throw new Error('另一个程序正在写入数据库');
}

function copyFlushed(source: string, target: string): void {
  copyFileSync(source, target);
  const descriptor = openSync(target, 'r+');
  fsyncSync(descriptor);
  closeSync(descriptor);
}
