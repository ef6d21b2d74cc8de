/*
 * Checks that secrets encrypted with the system keychain move to the local key on macOS, and that
 * nothing changes where this cannot be done. Each test starts with three rows: a secret of the
 * current keychain, one of another keychain and a plain text. The recording shell lets a test
 * switch the platform and the keychain's key.
 */
import { randomBytes } from 'node:crypto';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { SettingDAO } from '../../dao/SettingDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { installShell } from '../../shell';
import { createRecordingShell, type RecordingShell } from '../../shell/recording/RecordingShell';
import { decryptValue, encryptValue } from '../../utils/secrets/secureValue';
import { migrateLegacySettingSecrets } from './secretMigration';

const manager = useTestDatabase();
const settings = new SettingDAO(manager);
const keychain = randomBytes(32);
let folder: string;
let desktop: RecordingShell;

beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  folder = mkdtempSync(path.join(tmpdir(), 'zezar-secrets-'));
  desktop = createRecordingShell(folder);
  installShell(desktop.shell);

  settings.set('own', encryptWithKeychain(keychain, 'my key'), 'string', 'Key of a service');
  settings.set('foreign', encryptWithKeychain(randomBytes(32), 'lost'));
  settings.set('plain', 'stays');
  // The helper above left the platform at linux and the keychain on a random key. Both are set
  // here, so that 'own' can be read and 'foreign' cannot.
  desktop.shell.secureStorage.unlock(keychain);
  desktop.program.platform = 'darwin';
});

afterEach(() => {
  installShell();
  vi.restoreAllMocks();
  rmSync(folder, { recursive: true, force: true });
});

/**
 * On linux encryptValue uses the keychain instead of the local key. Platform and key stay changed
 * after the call.
 */
function encryptWithKeychain(key: Uint8Array, secret: string): string {
  desktop.program.platform = 'linux';
  desktop.shell.secureStorage.unlock(key);
  return encryptValue(secret);
}

function migrate() {
  return migrateLegacySettingSecrets(manager.getDatabase());
}

it('moves what the keychain can read and empties the rest, once', () => {
  expect(migrate()).toEqual({ migrated: 1, cleared: 1 });
  const own = settings.get('own');
  expect(own).toMatchObject({ value: expect.stringMatching(/^enc:v2:/), description: 'Key of a service' });
  expect(decryptValue(String(own?.value))).toBe('my key');
  expect(settings.get('foreign')?.value).toBe('');
  expect(settings.get('plain')?.value).toBe('stays');
  // The moved secret is now under the local key and the other is empty, so a second run finds
  // neither.
  expect(migrate()).toEqual({ migrated: 0, cleared: 0 });
});

it.each<[string, () => void]>([
  ['on other systems', () => (desktop.program.platform = 'linux')],
  ['while the keychain cannot be reached', () => desktop.shell.secureStorage.unlock(undefined)],
])('changes nothing %s', (_, arrange) => {
  arrange();
  const before = settings.getAll();
  expect(migrate()).toEqual({ migrated: 0, cleared: 0 });
  expect(settings.getAll()).toEqual(before);
});

it('keeps the old secret when the local key is damaged', () => {
  writeFileSync(path.join(folder, 'secret.key'), 'short');
  const before = settings.get('own');
  // The new text cannot be encrypted, and the error comes before the row is replaced.
  expect(migrate).toThrow('本机密钥文件已损坏');
  expect(settings.get('own')).toEqual(before);
});
