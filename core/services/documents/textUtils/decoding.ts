import { decodeText, decodeWith, type TextEncoding } from '../../../../common/decodeText';

const MARKED: readonly TextEncoding[] = ['UTF-8 (BOM)', 'UTF-16 LE', 'UTF-16 BE'];

/** The names of the code pages of Windows and of the Macintosh. */
export const CODEPAGES: ReadonlyMap<number, string> = new Map([
  [874, 'windows-874'],
  [932, 'shift_jis'],
  [936, 'gb18030'],
  [949, 'euc-kr'],
  [950, 'big5'],
  ...Array.from({ length: 9 }, (_page, index) => [1250 + index, `windows-${1250 + index}`] as const),
  [10000, 'macintosh'],
  [32768, 'macintosh'],
  [54936, 'gb18030'],
  [65001, 'utf-8'],
]);

/** Three bytes each in UTF-8. In any other encoding, hardly a text happens to be made of such threes. */
const LONG_IN_UTF8 = /[\u0800-\uffff]/;

/**
 * A byte-order mark counts most. What is declared is often a template's or a server's, so a declared UTF-8 has to be
 * borne out by the bytes, and these can also tell that it should have been declared.
 */
export function decodeBuffer(bytes: Uint8Array, declared?: string | null): string {
  const found = decodeText(bytes);
  const isSure =
    MARKED.includes(found.encoding) || (found.encoding === 'UTF-8' && LONG_IN_UTF8.test(found.text));
  const encoding = isSure ? undefined : findEncoding(declared ?? '');
  return encoding && encoding !== 'utf-8' ? decodeWith(encoding, bytes) : found.text;
}

function findEncoding(declared: string): string | undefined {
  try {
    const { encoding } = new TextDecoder(declared.trim().replace(/^["']|["']$/g, ''));
    return encoding === 'gbk' ? 'gb18030' : encoding;
  } catch {
    return undefined; // The label names no encoding.
  }
}
