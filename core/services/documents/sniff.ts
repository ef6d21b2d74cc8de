/*
 * Tells a document's format from its bytes, and turns to the extension only where the bytes leave
 * a doubt. The first bytes pick one of three ways: ZIP archives and compound files are opened and
 * told apart by the parts inside, while anything else is judged as text by its beginning. Each way
 * ends in a kind or in an error with a message in Chinese.
 */
import { asBuffer } from './containers/bytes';
import { compoundFileOf } from './containers/compoundFile';
import { zipOf } from './containers/zip';
import { EXT_KIND } from './kinds';
import { ENCRYPTED } from './limits';
import { decodeBuffer } from './textUtils';

type ZipKind = 'docx' | 'xlsx' | 'pptx' | 'epub' | 'odt' | 'ods' | 'odp';
type CompoundKind = 'ole-word' | 'ole-sheet' | 'ole-ppt';
type TextKind = 'pdf' | 'rtf' | 'mht' | 'xml-sheet' | 'csv' | 'html';
export type SniffedKind = ZipKind | CompoundKind | TextKind;

const ZIP_MAGIC = Buffer.from('504b0304', 'hex');
const OLE_MAGIC = Buffer.from('d0cf11e0a1b11ae1', 'hex');
/**
 * A sign that comes later than this goes unseen, such as a page's first tag behind a long comment.
 */
const HEAD_BYTES = 1024;
/** Web systems send reports that are no more than a table, without a page around it. */
const PAGE_START =
  /^<(?:!doctype html|head|body|meta|title|style|table|div|p|span|font|center|h[1-6])[\s>]|<html/i;
const XML_SHEETS = /<(?:\w+:)?Workbook\s[^<>]*urn:schemas-microsoft-com:office:spreadsheet/;
const SHEET_KINDS = ['xls', 'xlsx', 'et'];
const COMMENTS = /<!--.*?-->\s*/gs;

/** What a document really is: programs save one format under the extension of another. */
export async function sniff(bytes: Uint8Array, ext: string): Promise<SniffedKind> {
  // A file shorter than the magic gives a shorter piece, which equals nothing, so an empty file
  // falls through to sniffHead and ends in its error.
  const startsWith = (magic: Buffer) => magic.equals(bytes.subarray(0, magic.length));
  if (startsWith(ZIP_MAGIC)) return sniffZip(bytes);
  if (startsWith(OLE_MAGIC)) return sniffCompoundFile(bytes);
  return sniffHead(asBuffer(bytes.subarray(0, HEAD_BYTES)), EXT_KIND.get(ext));
}

async function sniffZip(bytes: Uint8Array): Promise<ZipKind> {
  const zip = await zipOf(bytes);
  // Some online editors number it.
  if (Array.from(zip.sizes.keys()).some((name) => /^word\/document\d*\.xml$/.test(name))) return 'docx';
  if (zip.has('xl/workbook.xml')) return 'xlsx';
  if (zip.has('ppt/presentation.xml')) return 'pptx';
  // An archive without this entry gives '', which matches none of the kinds below and so ends in
  // the error.
  const mimetype = (await zip.text('mimetype'))?.trim() ?? '';
  if (mimetype === 'application/epub+zip') return 'epub';
  if (mimetype.includes('opendocument.text')) return 'odt';
  if (mimetype.includes('opendocument.spreadsheet')) return 'ods';
  if (mimetype.includes('opendocument.presentation')) return 'odp';
  throw new Error('无法识别这个压缩格式的文档');
}

async function sniffCompoundFile(bytes: Uint8Array): Promise<CompoundKind> {
  const file = await compoundFileOf(bytes);
  if (file.stream('WordDocument')) return 'ole-word';
  if (file.stream('Workbook') || file.stream('Book')) return 'ole-sheet';
  if (file.stream('PowerPoint Document')) return 'ole-ppt';
  // Asked only after the three plain kinds, so that a password-protected file gets its own message
  // instead of the general one.
  if (file.stream('EncryptedPackage')) throw new Error(ENCRYPTED);
  throw new Error('无法识别这个 Office 二进制文档');
}

function sniffHead(start: Buffer, namedKind: string | undefined): TextKind {
  // Latin-1 turns each byte into one character, so no byte fails to decode and a UTF-8 byte-order
  // mark shows as the three characters removed here.
  const head = start
    .toString('latin1')
    .replace(/^\xef\xbb\xbf/, '')
    .trimStart();
  // With its hyphen the sign may stand anywhere in the head, as some files have other bytes before
  // it.
  if (head.startsWith('%PDF') || head.includes('%PDF-')) return 'pdf';
  if (head.startsWith('{\\rtf')) return 'rtf';
  const isArchive = /^Content-Type:\s*multipart\/(?:related|mixed|alternative)/im.test(head);
  // Wikis export a web archive under the name of a Word file.
  if (isArchive && /^MIME-Version:/im.test(head)) return 'mht';
  // Under this extension one sign is enough, where any other name needs both the multipart type
  // and the MIME version.
  if (namedKind === 'mht' && (isArchive || /^(MIME-Version:|From:)/im.test(head))) return 'mht';
  if (XML_SHEETS.test(head)) return 'xml-sheet';
  // Comes before the test for HTML, so a CSV whose first cell begins with a tag stays a table.
  if (namedKind === 'csv') return 'csv';
  if (namedKind === 'html' || PAGE_START.test(head.replace(COMMENTS, ''))) return 'html';
  // Decoded anew, since UTF-16 read as Latin-1 has a zero byte beside each ASCII letter, which
  // isTabbed would refuse.
  if (SHEET_KINDS.includes(namedKind ?? '') && isTabbed(decodeBuffer(start))) return 'csv';
  throw new Error('无法识别文件格式');
}

function isTabbed(text: string): boolean {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: no text has them
  return /\t/.test(text) && /\n/.test(text) && !/[\0-\x08\x0e-\x1f]/.test(text);
}
