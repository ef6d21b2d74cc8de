import { isUtf8 } from 'node:buffer';
import { readFile, stat } from 'node:fs/promises';
import { decodeText } from '../../../common/decodeText';

/** UTF-8 is taken as it is, with its byte-order mark. Anything else would become replacement characters that way. */
export async function readTextFile(file: string): Promise<string> {
  // Reading a named pipe would never end.
  if (!(await stat(file)).isFile()) throw new Error('不是普通文件，无法读取');
  const bytes = await readFile(file);
  return isUtf8(bytes) ? bytes.toString('utf8') : decodeText(bytes).text;
}
