/*
 * Runs the macOS and Windows ways of getting the key against played commands that answer through
 * the `run` parameter. The macOS player keeps its secret in memory, while the Windows one only
 * transforms bytes, so real files in a temporary folder hold the key there. Both halves check that
 * a key is made once, that it doesn't show where others could read it, and that a refusal never
 * leads to a new key.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, describe, expect, test } from 'vitest';
import type { RunCommand } from '../../../desktop/program/runCommand';
import { getKeychainKey } from './macKeychain';
import { getProtectedKey } from './windowsProtection';

const toHex = (bytes: Uint8Array) => Buffer.from(bytes).toString('hex');

describe('on macOS', () => {
  /** Plays the keychain's tool. */
  class Keychain {
    secret?: string;
    isRefusing = false;
    readonly commandLines: string[] = [];

    readonly run: RunCommand = async (_tool, args, { input = '' } = {}) => {
      this.commandLines.push(args.join(' '));
      // Like the real tool, it keeps an entry that exists: `??=` skips the match once a secret is
      // set. A search sends no input, so it can't set one.
      this.secret ??= /^add-generic-password .*-w (\S+)\n$/.exec(input)?.[1];
      // 44 is the code that `findKey` takes for a missing entry; 128 stands for any other failure,
      // which must throw.
      const exitCode = this.isRefusing ? 128 : this.secret ? 0 : 44;
      return { exitCode, output: exitCode === 0 ? `${this.secret}\n` : '', errors: '' };
    };
  }

  test('makes a key once and shows it on no command line', async () => {
    const keychain = new Keychain();
    const key = toHex(await getKeychainKey(keychain.run));
    expect(key).toMatch(/^[0-9a-f]{64}$/);
    expect(toHex(await getKeychainKey(keychain.run))).toBe(key);
    expect(keychain.commandLines.join()).not.toContain(key);
  });

  test('makes no second key when the keychain stays closed', async () => {
    const keychain = new Keychain();
    keychain.isRefusing = true;
    await expect(getKeychainKey(keychain.run)).rejects.toThrow('refuses');
    expect(keychain.secret).toBeUndefined();
  });
});

describe('on Windows', () => {
  let folder: string;
  beforeEach(() => {
    folder = mkdtempSync(path.join(tmpdir(), 'keyring-'));
  });
  afterEach(() => rmSync(folder, { recursive: true }));

  /** Plays PowerShell; its encryption turns the bytes around. */
  const run: RunCommand = async (_program, args, { input = '' } = {}) => {
    // Runs inside the call under test, so a mismatch rejects `getProtectedKey`.
    expect(args.join(' ')).toMatch(/::(Protect|Unprotect)\(/);
    // Reversing twice gives the first bytes back, so one answer serves both Protect and Unprotect.
    // Decoding base64 skips the line end.
    return {
      exitCode: 0,
      output: `${Buffer.from(input, 'base64').reverse().toString('base64')}\r\n`,
      errors: '',
    };
  };

  test('makes a key once, and only its encrypted form reaches the disk', async () => {
    const data = path.join(folder, 'new', 'Zezar');
    // Both calls find no file before either has written one, so each makes a key of its own. One
    // link wins, and the loser must return the winner's key.
    const keys = await Promise.all([getProtectedKey(data, run), getProtectedKey(data, run)]);
    const [first, second] = keys.map(toHex);
    expect(first).toMatch(/^[0-9a-f]{64}$/);
    expect(second).toBe(first);
    expect(toHex(await getProtectedKey(data, run))).toBe(first);

    const files = readdirSync(data);
    // A second file would be a draft left behind.
    expect(files).toHaveLength(1);
    expect(toHex(readFileSync(path.join(data, files[0] ?? '')).reverse())).toBe(first);
  });

  test('keeps a key that Windows does not decrypt', async () => {
    await getProtectedKey(folder, run);
    const file = path.join(folder, readdirSync(folder)[0] ?? '');
    const before = readFileSync(file);
    // The file exists by now, so the call goes straight to decrypting and fails there with code 1.
    const refuse: RunCommand = async () => ({ exitCode: 1, output: '', errors: '' });
    await expect(getProtectedKey(folder, refuse)).rejects.toThrow('refuses');
    expect(readFileSync(file)).toEqual(before);
  });
});
