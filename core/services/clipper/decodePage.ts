const BYTE_ORDER_MARKS = { efbbbf: 'utf-8', fffe: 'utf-16le', feff: 'utf-16be' };
const HEAD_BYTES = 16 * 1024;

/** By byte-order mark, header or `meta` element, in this order; else as UTF-8. */
export function decodePage(bytes: Buffer, contentType: string): string {
  const start = bytes.toString('hex', 0, 3);
  const marked = Object.entries(BYTE_ORDER_MARKS).find(([mark]) => start.startsWith(mark))?.[1];
  const encoding = marked ?? findCharset(contentType) ?? findDeclared(bytes) ?? 'utf-8';
  // Like browsers: pages that say GBK or GB2312 use the letters of its successor.
  const decoder = new TextDecoder(encoding === 'gbk' ? 'gb18030' : encoding);
  // Decoding in one go, Node.js takes Windows-1252 for Latin-1 and loses the curly quotes.
  return decoder.decode(bytes, { stream: true }) + decoder.decode();
}

function findDeclared(bytes: Buffer): string | undefined {
  const head = bytes.toString('latin1', 0, HEAD_BYTES).replace(/<!--.*?-->/gs, '');
  const declared = head
    .match(/<meta\s[^<>]*>/gi)
    ?.map(findCharset)
    .find(Boolean);
  // It could not have been read if that were true.
  return declared?.startsWith('utf-16') ? undefined : declared;
}

function findCharset(text: string): string | undefined {
  const label = /charset\s*=\s*["']?\s*([\w:.-]+)/i.exec(text)?.[1];
  try {
    return label && new TextDecoder(label).encoding;
  } catch {
    return undefined; // a name that nobody knows
  }
}
