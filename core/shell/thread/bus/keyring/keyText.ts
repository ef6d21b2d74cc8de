const KEY_TEXT = /^[0-9a-f]{64}$/;

/** The key's 32 bytes as keyrings keep them: some take nothing but text. */
export function writeKey(key: Uint8Array): string {
  return Buffer.from(key).toString('hex');
}

/** Throws when the text is no key: a new one in its place would make everything encrypted so far unreadable. */
export function readKey(text: string): Uint8Array {
  if (!KEY_TEXT.test(text)) throw new Error('What the keyring holds for Zezar is not its key');
  return Uint8Array.from(Buffer.from(text, 'hex'));
}
