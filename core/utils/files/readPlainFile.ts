import { readFile, stat } from 'node:fs/promises';

/** For files that come from elsewhere. Reading a named pipe or a device would never end. */
export async function readPlainFile(file: string): Promise<Buffer> {
  if (!(await stat(file)).isFile()) throw new Error('不是普通文件，无法读取');
  return readFile(file);
}
