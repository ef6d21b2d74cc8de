/*
 * Splits a data URL into its MIME type and its bytes, which are read as base64 when one of the
 * parameters says so and as UTF-8 text otherwise.
 */
import { DATA_URL_PATTERN } from '../../text/pastedText';

interface DecodedData {
  readonly buffer: Uint8Array;
  readonly mime: string;
}

/** Null for what can't be decoded. */
export function decodeDataUrl(url: string): DecodedData | null {
  const [, mime, parameters = '', data = ''] = DATA_URL_PATTERN.exec(url) ?? [];
  if (!mime) return null;
  const isBase64 = parameters.split(';').some((parameter) => parameter.trim().toLowerCase() === 'base64');
  try {
    // Percent signs are resolved first, for base64 too, where `=` may come as `%3D`. Malformed
    // ones such as `%%` throw, as `atob` does on bad letters, and both end as null.
    const text = decodeURIComponent(data);
    return { buffer: isBase64 ? decodeBase64(text) : new TextEncoder().encode(text), mime };
  } catch {
    return null;
  }
}

function decodeBase64(text: string): Uint8Array {
  // `atob` gives one character per byte, with codes from 0 to 255, so each fits its place in the
  // array.
  const letters = atob(text);
  const bytes = new Uint8Array(letters.length);
  for (let at = 0; at < bytes.length; at += 1) bytes[at] = letters.charCodeAt(at);
  return bytes;
}
