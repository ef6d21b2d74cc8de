/*
 * Carries edited text back into the form its file had: text reduced to line feeds gets the file's
 * line end, byte order mark and encoding again.
 */
import type { TextEncoding } from '../../../common/decodeText';

type LineEnding = '\r\n' | '\n';

const BYTE_ORDER_MARK = '\ufeff';

const MARKED_ENCODERS: Partial<Record<TextEncoding, (text: string) => Buffer>> = {
  'UTF-8 (BOM)': (text) => Buffer.from(text),
  'UTF-16 LE': (text) => Buffer.from(text, 'utf16le'),
  'UTF-16 BE': (text) => Buffer.from(text, 'utf16le').swap16(),
};

/** Expects line feeds. What can't be written in its former encoding becomes UTF-8. */
export function encodeText(
  text: string,
  encoding: TextEncoding,
  eol: LineEnding,
): { readonly bytes: Buffer; readonly encoding: TextEncoding } {
  // A text that still held \r\n would get \r\r\n here.
  const lines = eol === '\n' ? text : text.replaceAll('\n', eol);
  const encode = MARKED_ENCODERS[encoding];
  if (!encode) return { bytes: Buffer.from(lines), encoding: 'UTF-8' };
  return { bytes: encode(BYTE_ORDER_MARK + lines), encoding };
}

export function findLineEnding(text: string): LineEnding {
  // One \r\n decides for the whole text, so "a\r\nb\n" counts as \r\n.
  return text.includes('\r\n') ? '\r\n' : '\n';
}

export function toLineFeeds(text: string): string {
  return text.replace(/\r\n?/g, '\n');
}
