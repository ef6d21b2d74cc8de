/** A shorter key is a stand-in for a local server, and could be any word of a text. */
const MIN_SECRET_CHARS = 8;

/** Servers quote a key that they refuse, and so does `fetch`. The blanks around a pasted key never reach them. */
export function withoutSecret(text: string, key: string): string {
  const secret = key.trim();
  return secret.length < MIN_SECRET_CHARS ? text : text.replaceAll(secret, '***');
}
