/*
 * Turns texts into self-contained encrypted values and back with AES-256-GCM. Encrypting and
 * decrypting share the offsets below, so a change of layout has to reach both and needs another
 * version number.
 */
import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import type { SecureStorage } from '../../types';

const CIPHER = 'aes-256-gcm';
const VERSION = 1;
/**
 * Offsets, not lengths: the version is byte 0, the nonce 1 to 12, the tag 13 to 28, and the
 * ciphertext starts at 29.
 */
const NONCE_END = 1 + 12;
const TAG_END = NONCE_END + 16;

/**
 * Encrypts texts under one key; without a key it is not available. What it writes: a version byte, the nonce, the tag
 * and the ciphertext.
 */
export class SecureStore implements SecureStorage {
  constructor(private readonly key: Uint8Array | undefined) {}

  isAvailable(): boolean {
    return this.key !== undefined;
  }

  encrypt(text: string): Uint8Array {
    // Fresh for each value, because GCM loses its protection when a nonce repeats under one key.
    const nonce = randomBytes(NONCE_END - 1);
    const cipher = createCipheriv(CIPHER, this.getKey(), nonce);
    const ciphertext = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()]);
    // The tag exists only after `final()`.
    return Buffer.concat([Buffer.of(VERSION), nonce, cipher.getAuthTag(), ciphertext]);
  }

  decrypt(bytes: Uint8Array): string {
    const key = this.getKey();
    if (bytes[0] !== VERSION || bytes.length < TAG_END) throw new Error('Not a value of the secure storage');

    const decipher = createDecipheriv(CIPHER, key, bytes.subarray(1, NONCE_END));
    decipher.setAuthTag(bytes.subarray(NONCE_END, TAG_END));
    // `final()` throws when the tag does not match, so altered text is not returned.
    const text = Buffer.concat([decipher.update(bytes.subarray(TAG_END)), decipher.final()]);
    return text.toString('utf8');
  }

  private getKey(): Uint8Array {
    if (!this.key) throw new Error('The secure storage is not available');
    return this.key;
  }
}
