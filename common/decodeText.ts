/** As the user is told it. */
export type TextEncoding =
  | 'UTF-8'
  | 'UTF-8 (BOM)'
  | 'UTF-16 LE'
  | 'UTF-16 BE'
  | 'GB18030'
  | 'Big5'
  | 'Windows-1252'
  /** UTF-8 with bytes that mean nothing, or anything else where the system can't read GB18030. */
  | 'UTF-8 (有损)';

interface Decoded {
  readonly text: string;
  /**
   * False when some bytes mean nothing in this encoding, and the text holds replacement characters in their place. Also
   * when the encoding is most likely another one. Written back, such a text would destroy its file.
   */
  readonly isExact: boolean;
}

export interface DecodedText extends Decoded {
  readonly encoding: TextEncoding;
}

const HEAD_BYTES = 64 * 1024;

/** The encodings that announce themselves, with the bytes that such a file begins with. */
const MARKED_ENCODINGS = [
  { encoding: 'UTF-8 (BOM)', mark: [0xef, 0xbb, 0xbf], charset: 'utf-8' },
  { encoding: 'UTF-16 LE', mark: [0xff, 0xfe], charset: 'utf-16le' },
  { encoding: 'UTF-16 BE', mark: [0xfe, 0xff], charset: 'utf-16be' },
] as const;

/** Whether a file begins like text. Only that in UTF-16 holds zeros. */
export function beginsLikeText(bytes: Uint8Array): boolean {
  const isWide = (bytes[0] === 0xff && bytes[1] === 0xfe) || (bytes[0] === 0xfe && bytes[1] === 0xff);
  return isWide || !bytes.subarray(0, HEAD_BYTES).includes(0);
}

/** Fails with a sentence for the user. */
export function expectText(bytes: Uint8Array): void {
  if (!beginsLikeText(bytes)) throw new Error('这不是文本文件');
}

/** Text without a mark is UTF-8 when it can be; otherwise it is most likely Chinese text of an older Windows program. */
export function decodeText(bytes: Uint8Array): DecodedText {
  const marked = MARKED_ENCODINGS.find(({ mark }) => mark.every((byte, index) => bytes[index] === byte));
  if (marked) {
    return { encoding: marked.encoding, ...decode(bytes.subarray(marked.mark.length), marked.charset) };
  }
  const utf8 = decode(bytes, 'utf-8');
  if (utf8.isExact) return { encoding: 'UTF-8', ...utf8 };
  const wasUtf8 = isCutOff(bytes) || isMostlyRead(utf8.text);
  if (wasUtf8 || !canDecode('gb18030')) return { encoding: 'UTF-8 (有损)', ...utf8 };
  const { text, isExact } = decode(bytes, 'gb18030');
  if (looksChinese(bytes)) return { encoding: 'GB18030', text, isExact };
  // Only most likely, so never exact.
  if (looksTraditional(bytes) && canDecode('big5')) {
    return { encoding: 'Big5', text: decodeWith('big5', bytes), isExact: false };
  }
  if (looksWestern(bytes, isExact) && canDecode('windows-1252')) {
    return { encoding: 'Windows-1252', text: decodeWith('windows-1252', bytes), isExact: false };
  }
  return { encoding: 'GB18030', text, isExact: false };
}

/** Nothing is wrong but that the last character is incomplete. It may be the only one beyond ASCII. */
function isCutOff(bytes: Uint8Array): boolean {
  try {
    new TextDecoder('utf-8', { fatal: true }).decode(bytes, { stream: true });
    return true;
  } catch {
    return false;
  }
}

/** A text with stray bytes is still the text that it was. */
function isMostlyRead(text: string): boolean {
  let read = 0;
  let unread = 0;
  for (let index = 0; index < text.length; index++) {
    const code = text.charCodeAt(index);
    if (code === 0xfffd) unread++;
    else if (code >= 0x80) read++;
  }
  return read > 2 * unread;
}

/**
 * Bytes of other old encodings often mean something in GB18030 too. But Chinese keeps mostly to the first, small set of
 * its characters (GB 2312), while Western texts, Big5 and Shift JIS leave it. Korean stays within the first third of the
 * set, which is in the order of the Chinese sounds.
 */
function looksChinese(bytes: Uint8Array): boolean {
  let [early, late, outside] = [0, 0, 0];
  for (let index = 0; index < bytes.length; index++) {
    const lead = bytes[index] ?? 0;
    if (lead < 0x80) continue;
    index++;
    if ((bytes[index] ?? 0) < 0xa1 || lead < 0xa1 || lead > 0xf7) outside++;
    else if (lead > 0xc8) late++;
    else if (lead >= 0xb0) early++;
  }
  return outside <= early + late && early <= 10 * late + 10;
}

/**
 * In Big5, the frequent characters begin with 0xA4 to 0xC6, and signs with the three before. Four of ten end in ASCII. In
 * GB18030 those that do are rare, and most of them begin below 0xA1.
 */
function looksTraditional(bytes: Uint8Array): boolean {
  let [frequent, signs, others, endInAscii] = [0, 0, 0, 0];
  for (let index = 0; index < bytes.length; index++) {
    const lead = bytes[index] ?? 0;
    if (lead < 0x80) continue;
    const second = bytes[++index] ?? 0;
    if (lead < 0xa1 || lead > 0xf9 || second < 0x40 || (second > 0x7e && second < 0xa1)) others += 5;
    else if (lead > 0xc6) others++;
    else if (lead < 0xa4) signs++;
    else {
      frequent++;
      if (second < 0x7f) endInAscii++;
    }
  }
  return frequent >= 4 && frequent + signs > 15 * others && endInAscii * 5 > frequent;
}

/**
 * Accents and curly quotes stand alone among ASCII, and a blank behind one means nothing in GB18030. Where all bytes do
 * mean something there, only those within words are a sign, as in "don’t".
 */
function looksWestern(bytes: Uint8Array, isGb18030: boolean): boolean {
  let [inWords, alone, others] = [0, 0, 0];
  for (let index = 0; index < bytes.length; index++) {
    const byte = bytes[index] ?? 0;
    if (byte < 0x80) continue;
    const [before = 0, after = 0] = [bytes[index - 1], bytes[index + 1]];
    if (before >= 0x80 || after >= 0x80) others++;
    else if (isLetter(before) && (isQuoteOrDash(byte) ? isLetter(after) : byte >= 0xc0 && after > 0x60))
      inWords++;
    else alone++;
  }
  return isGb18030 ? alone + others === 0 : alone + inWords > others;
}

function isLetter(byte: number): boolean {
  return /[a-z]/i.test(String.fromCharCode(byte));
}

function isQuoteOrDash(byte: number): boolean {
  return byte >= 0x91 && byte <= 0x97;
}

function decode(bytes: Uint8Array, charset: string): Decoded {
  try {
    // The mark is cut off already; another one behind it belongs to the text.
    const decoder = new TextDecoder(charset, { ignoreBOM: true, fatal: true });
    return { text: decoder.decode(bytes), isExact: true };
  } catch {
    return { text: decodeWith(charset, bytes), isExact: false };
  }
}

/** Bytes that mean nothing become U+FFFD. */
export function decodeWith(charset: string, bytes: Uint8Array): string {
  const decoder = new TextDecoder(charset, { ignoreBOM: true });
  // In one go, Node.js 20 reads Windows-1252 as Latin-1, with control characters for its quotation marks.
  return decoder.decode(bytes, { stream: true }) + decoder.decode();
}

/** Node.js can be built with a few character sets only. */
function canDecode(charset: string): boolean {
  try {
    return Boolean(new TextDecoder(charset));
  } catch {
    return false;
  }
}
