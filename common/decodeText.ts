/** As the user is told it. */
export type TextEncoding =
  | 'UTF-8'
  | 'UTF-8 (BOM)'
  | 'UTF-16 LE'
  | 'UTF-16 BE'
  | 'GB18030'
  /** Only where the system can't read GB18030. */
  | 'UTF-8 (有损)';

interface Decoded {
  readonly text: string;
  /** False when some bytes mean nothing in this encoding: the text holds replacement characters in their place. */
  readonly isExact: boolean;
}

export interface DecodedText extends Decoded {
  readonly encoding: TextEncoding;
}

/** The encodings that announce themselves, with the bytes that such a file begins with. */
const MARKED_ENCODINGS = [
  { encoding: 'UTF-8 (BOM)', mark: [0xef, 0xbb, 0xbf], charset: 'utf-8' },
  { encoding: 'UTF-16 LE', mark: [0xff, 0xfe], charset: 'utf-16le' },
  { encoding: 'UTF-16 BE', mark: [0xfe, 0xff], charset: 'utf-16be' },
] as const;

/** Text without a mark is UTF-8 when it can be; otherwise it is most likely Chinese text of an older Windows program. */
export function decodeText(bytes: Uint8Array): DecodedText {
  const marked = MARKED_ENCODINGS.find(({ mark }) => mark.every((byte, index) => bytes[index] === byte));
  if (marked) {
    return { encoding: marked.encoding, ...decode(bytes.subarray(marked.mark.length), marked.charset) };
  }
  const utf8 = decode(bytes, 'utf-8');
  if (utf8.isExact) return { encoding: 'UTF-8', ...utf8 };
  if (!canDecode('gb18030')) return { encoding: 'UTF-8 (有损)', ...utf8 };
  return { encoding: 'GB18030', ...decode(bytes, 'gb18030') };
}

function decode(bytes: Uint8Array, charset: string): Decoded {
  // The mark is cut off already; another one behind it belongs to the text.
  const options = { ignoreBOM: true };
  try {
    return { text: new TextDecoder(charset, { ...options, fatal: true }).decode(bytes), isExact: true };
  } catch {
    return { text: new TextDecoder(charset, options).decode(bytes), isExact: false };
  }
}

/** Node.js can be built with a few character sets only. */
function canDecode(charset: string): boolean {
  try {
    return Boolean(new TextDecoder(charset));
  } catch {
    return false;
  }
}
