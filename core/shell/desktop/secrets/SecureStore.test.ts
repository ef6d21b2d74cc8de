/*
 * Checks that a text survives encryption, that altered or foreign bytes are refused, and that
 * nothing works without a key.
 */
import { randomBytes } from 'node:crypto';
import { expect, test } from 'vitest';
import { SecureStore } from './SecureStore';

const key = randomBytes(32);
const store = new SecureStore(key);

// The empty text gives 29 bytes with no ciphertext, the shortest value that is accepted.
test.each(['', 'sk-123', '密码 🔑'])('reads back %j, written differently each time', (text) => {
  const [first, second] = [store.encrypt(text), store.encrypt(text)];
  expect(Buffer.compare(first, second)).not.toBe(0);
  expect(new SecureStore(key).decrypt(first)).toBe(text);
  expect(store.decrypt(second)).toBe(text);
});

test('refuses what was damaged at any place, cut short or written under another key', () => {
  const bytes = store.encrypt('secret');
  // Flips one bit in each byte in turn, so version, nonce, tag and ciphertext are all covered.
  for (const place of bytes.keys()) {
    const damaged = Uint8Array.from(bytes);
    damaged[place] = (damaged[place] ?? 0) ^ 1;
    expect(() => store.decrypt(damaged)).toThrow();
  }
  // Lengths 0 to 34 of 35: below 29 the length check refuses, from there on the tag.
  for (const length of bytes.keys()) expect(() => store.decrypt(bytes.subarray(0, length))).toThrow();
  expect(() => new SecureStore(randomBytes(32)).decrypt(bytes)).toThrow();
});

test('does nothing without a key', () => {
  const locked = new SecureStore(undefined);
  expect(locked.isAvailable()).toBe(false);
  expect(() => locked.encrypt('secret')).toThrow('not available');
  expect(() => locked.decrypt(store.encrypt('secret'))).toThrow('not available');
});
