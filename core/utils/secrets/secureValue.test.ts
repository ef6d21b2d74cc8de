import { randomBytes } from 'node:crypto';
import { mkdtempSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { installShell } from '../../shell';
import { createRecordingShell, type RecordingShell } from '../../shell/recording/RecordingShell';
import { canEncrypt, decryptLegacy, decryptValue, encryptValue, needsMigration } from './secureValue';

const { beforeLink } = vi.hoisted(() => ({ beforeLink: vi.fn<(keyFile: string) => void>() }));

vi.mock('node:fs', async (importOriginal) => {
  const fs = await importOriginal<typeof import('node:fs')>();
  return {
    ...fs,
    linkSync(from: string, to: string) {
      beforeLink(to);
      fs.linkSync(from, to);
    },
  };
});

let folder: string;
let desktop: RecordingShell;

beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  beforeLink.mockReset();
  openDataFolder();
});

afterEach(() => {
  installShell();
  vi.restoreAllMocks();
  rmSync(folder, { recursive: true, force: true });
});

/** A key is kept for as long as the program runs, so another computer is another folder. */
function openDataFolder(platform: NodeJS.Platform = 'darwin'): void {
  folder = mkdtempSync(path.join(tmpdir(), 'zezar-secrets-'));
  desktop = createRecordingShell(folder);
  desktop.program.platform = platform;
  installShell(desktop.shell);
}

const keyFile = () => path.join(folder, 'secret.key');

describe('with the local key', () => {
  it('reads back what it encrypted, each time differently, under a key that only its owner can read', () => {
    const first = encryptValue('密码 pass');
    const second = encryptValue('密码 pass');
    expect(first).toMatch(/^enc:v2:[A-Za-z0-9+/]+=*$/);
    expect(second).not.toBe(first);
    expect([first, second].map(decryptValue)).toEqual(['密码 pass', '密码 pass']);

    expect(readdirSync(folder)).toEqual(['secret.key']);
    expect(statSync(keyFile()).size).toBe(32);
    if (process.platform !== 'win32') expect(statSync(keyFile()).mode & 0o777).toBe(0o600);
  });

  it('makes no key for an empty secret', () => {
    expect(encryptValue('')).toBe('');
    expect(encryptValue(undefined)).toBe('');
    expect(readdirSync(folder)).toEqual([]);
  });

  it('reads a damaged value, and one of another computer, as empty', () => {
    const value = encryptValue('secret');
    const damaged = value.replace(
      /^(enc:v2:.{20})(.)/,
      (_, start, char) => start + (char === 'A' ? 'B' : 'A'),
    );
    expect(decryptValue(damaged)).toBe('');
    expect(decryptValue(value.slice(0, 30))).toBe('');
    expect(console.warn).toHaveBeenCalledTimes(2);

    rmSync(folder, { recursive: true });
    openDataFolder();
    expect(decryptValue(value)).toBe('');
  });

  it('never replaces a damaged key file', () => {
    const value = encryptValue('secret');
    rmSync(folder, { recursive: true });
    openDataFolder();
    writeFileSync(keyFile(), randomBytes(31));

    expect(() => encryptValue('secret')).toThrow(`本机密钥文件已损坏：${keyFile()}`);
    expect(decryptValue(value)).toBe('');
    expect(canEncrypt()).toBe(false);
    expect(statSync(keyFile()).size).toBe(31);
  });

  it('shares the key of a process that was a moment faster', () => {
    const theirs = randomBytes(32);
    beforeLink.mockImplementation((file) => writeFileSync(file, theirs));
    const value = encryptValue('secret');
    expect(readFileSync(keyFile())).toEqual(theirs);
    expect(decryptValue(value)).toBe('secret');
    expect(readdirSync(folder)).toEqual(['secret.key']);
  });

  it('makes a key on a disk without hard links', () => {
    beforeLink.mockImplementation(() => {
      throw Object.assign(new Error('operation not permitted'), { code: 'EPERM' });
    });
    expect(decryptValue(encryptValue('secret'))).toBe('secret');
    expect(readdirSync(folder)).toEqual(['secret.key']);
  });
});

describe("with the system's secure storage", () => {
  beforeEach(() => {
    desktop.program.platform = 'linux';
  });

  it('is used while it is there; the local key stands in without it', () => {
    const withoutKeyring = encryptValue('one');
    expect(withoutKeyring).toMatch(/^enc:v2:/);

    desktop.shell.secureStorage.unlock(randomBytes(32));
    const withKeyring = encryptValue('two');
    expect(withKeyring).toMatch(/^enc:v1:/);
    expect(canEncrypt()).toBe(true);
    expect([withoutKeyring, withKeyring].map(decryptValue)).toEqual(['one', 'two']);
    expect(decryptLegacy(withKeyring.slice('enc:v1:'.length))).toBe('two');

    desktop.shell.secureStorage.unlock(randomBytes(32));
    expect(decryptValue(withKeyring)).toBe('');
    desktop.shell.secureStorage.unlock(undefined);
    expect(decryptValue(withKeyring)).toBe('');
  });

  it('is left for the local key on macOS', () => {
    desktop.shell.secureStorage.unlock(randomBytes(32));
    const old = encryptValue('secret');
    expect(needsMigration(old)).toBe(false);

    desktop.program.platform = 'darwin';
    expect(needsMigration(old)).toBe(true);
    expect(needsMigration(encryptValue('secret'))).toBe(false);
    expect(decryptValue(old)).toBe('secret');
  });
});

it.each([
  ['plain text of old', 'plain text of old'],
  ['enc:v9:abcd', ''],
  ['enc:vx:abcd', 'enc:vx:abcd'],
  [null, ''],
])('reads %j as %j', (stored, secret) => {
  expect(decryptValue(stored)).toBe(secret);
});
