import { CODEPAGES, decodeWith } from '../../textUtils';
import type { Sheet } from './workbookToMarkdown';

/** The head of the record that names the code page, which stands among the first. */
const CODE_PAGE = Buffer.from([0x42, 0, 2, 0]);
const SEARCHED_BYTES = 1000;

/**
 * Excel 95 and what writes its format, as accounting systems do, store texts, names and formats as bytes of a code page.
 * The library makes a letter of each byte.
 */
export function inCodePage(sheets: readonly Sheet[], book: Buffer): Sheet[] {
  const place = book.subarray(0, SEARCHED_BYTES).indexOf(CODE_PAGE);
  const page = place < 0 ? 0 : book.readUInt16LE(place + CODE_PAGE.length);
  const encoding = CODEPAGES.get(page) ?? 'windows-1252';
  const decode = (text: string) =>
    text.replace(/[\x80-\xff][\0-\xff]*/g, (bytes) => decodeWith(encoding, Buffer.from(bytes, 'latin1')));
  return sheets.map((sheet) => ({
    ...sheet,
    name: decode(sheet.name),
    rows: sheet.rows.map((row) => row.map(decode)),
  }));
}
