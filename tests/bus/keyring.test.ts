/*
 * Tests how the program gets its key from the desktop's keyring, which startKeyring plays on the
 * session bus. Each getKey call makes new desktop services, so two calls can agree only through
 * what the keyring holds. Services and keyrings are put on `closing`, which is emptied after each
 * test, so that the next one starts with no keyring on the bus.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { createDesktopServices } from '../../core/shell/thread/bus';
import { type KeyringOptions, startKeyring } from './support/keyring';

/**
 * Sixteen digits four times over: 64 hex digits, or 32 bytes.
 */
const KEY = '0123456789abcdef'.repeat(4);

const closing: (() => unknown)[] = [];
afterEach(async () => {
  // splice(0) empties the list as it hands it over, so nothing is closed a second time after the
  // next test.
  for (const close of closing.splice(0)) await close();
});

async function play(options: KeyringOptions) {
  const keyring = await startKeyring(options);
  closing.push(keyring.close);
  return keyring;
}

async function getKey(): Promise<string | undefined> {
  const services = createDesktopServices(vi.fn());
  closing.push(services.close);
  const key = await services.getKeyringKey();
  return key && Buffer.from(key).toString('hex');
}

test('makes a key once, and programs that start at the same time agree on it', async () => {
  await play({});
  // Both look for a key before either has stored one; the later call then finds the one they
  // settled on.
  const [first, second] = await Promise.all([getKey(), getKey()]);
  expect(first).toMatch(/^[0-9a-f]{64}$/);
  expect(second).toBe(first);
  expect(await getKey()).toBe(first);
});

test.each([
  ['open', {}],
  ['locked', { isLocked: true, userAgrees: true }],
  ['locked and silent', { isLocked: true, hidesLocked: true, userAgrees: true }],
])('finds its key in a keyring that is %s', async (_state, options) => {
  const { secrets } = await play({ secrets: [KEY], ...options });
  expect(await getKey()).toBe(KEY);
  expect(secrets).toEqual([KEY]);
});

test.each([
  ['the user leaves the keyring locked', [KEY], { isLocked: true }],
  ['a locked keyring may hide a key', [KEY], { isLocked: true, hidesLocked: true }],
  ['the key is damaged', ['damaged'], {}],
])('makes no second key when %s', async (_reason, secrets, options) => {
  const keyring = await play({ secrets, ...options });
  expect(await getKey()).toBeUndefined();
  // An unchanged list shows that nothing was stored beside the key that could not be read.
  expect(keyring.secrets).toEqual(secrets);
});

test('has no key without a keyring or without a bus', async () => {
  expect(await getKey()).toBeUndefined();
  vi.stubEnv('DBUS_SESSION_BUS_ADDRESS', 'unix:path=/nowhere');
  expect(await getKey()).toBeUndefined();
  vi.unstubAllEnvs();
});
