import { isUtf8 } from 'node:buffer';
import { decodeText, expectText } from '../../../common/decodeText';
import { readPlainFile } from '../../utils/files/readPlainFile';

/** UTF-8 is taken as it is, with its byte-order mark. Anything else would become replacement characters that way. */
export async function readTextFile(file: string): Promise<string> {
  const bytes = await readPlainFile(file);
  expectText(bytes);
  return isUtf8(bytes) ? bytes.toString('utf8') : decodeText(bytes).text;
}
