import { asBuffer } from '../containers/bytes';
import { decodeBuffer } from '../textUtils';

const HEAD_BYTES = 4096;

export function decodeHtml(bytes: Uint8Array): string {
  return decodeBuffer(bytes, declaredCharset(bytes));
}

/** Both as an attribute of its own and inside the `content` of a content type. */
export function declaredCharset(bytes: Uint8Array): string | null {
  const head = asBuffer(bytes).toString('latin1', 0, HEAD_BYTES);
  return /<meta\s[^>]*?charset\s*=\s*["']?([\w-]+)/i.exec(head)?.[1] ?? null;
}
