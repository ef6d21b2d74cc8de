import { decodeText, type TextEncoding } from '../../../../common/decodeText';

const MARKED: readonly TextEncoding[] = ['UTF-8 (BOM)', 'UTF-16 LE', 'UTF-16 BE'];

/** A byte-order mark counts most. A declared UTF-8 is often a template's, so the bytes have to bear it out. */
export function decodeBuffer(bytes: Uint8Array, declared?: string | null): string {
  const found = decodeText(bytes);
  const encoding = MARKED.includes(found.encoding) ? undefined : findEncoding(declared ?? '');
  return encoding && encoding !== 'utf-8' ? decodeWith(encoding, bytes) : found.text;
}

/** Bytes that mean nothing become U+FFFD. */
export function decodeWith(encoding: string, bytes: Uint8Array): string {
  const decoder = new TextDecoder(encoding, { ignoreBOM: true });
  // In one go, Node.js 20 reads Windows-1252 as Latin-1, with control characters for its quotation marks.
  return decoder.decode(bytes, { stream: true }) + decoder.decode();
}

function findEncoding(declared: string): string | undefined {
  try {
    const { encoding } = new TextDecoder(declared.trim().replace(/^["']|["']$/g, ''));
    return encoding === 'gbk' ? 'gb18030' : encoding;
  } catch {
    return undefined; // The label names no encoding.
  }
}
