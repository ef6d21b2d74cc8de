import { asBuffer } from '../../containers/bytes';
import { compoundFileOf } from '../../containers/compoundFile';
import { ENCRYPTED } from '../../limits';
import { textToMarkdown } from '../../textUtils';
import type { Converted } from '../../types';
import { extractBinaryWord } from './extractBinaryWord';

/** In the header of the main stream ([MS-DOC] FibBase). */
const ENCRYPTED_FLAG = { offset: 11, mask: 0x01 } as const;

const WORD_97 = Buffer.from('eca5', 'hex');

/** Word 97-2003 and WPS: the text of the body, without its looks. */
export async function binaryWordToMarkdown(bytes: Uint8Array): Promise<Converted> {
  const header = (await compoundFileOf(bytes)).stream('WordDocument');
  // The extractor does not look at this, and would read the cipher as text.
  if ((header?.[ENCRYPTED_FLAG.offset] ?? 0) & ENCRYPTED_FLAG.mask) throw new Error(ENCRYPTED);
  if (header?.indexOf(WORD_97) !== 0) throw new Error('不支持 Word 95 及更早的文档，请先另存为较新的格式');

  const text = await extractBinaryWord(asBuffer(bytes));
  if (!text.trim()) throw new Error('没有读到文字内容');
  return { markdown: textToMarkdown(text.replaceAll('\t', '    ')) };
}
