import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import { errorMessage } from '../../../common/errorMessage';
import { getShell } from '../../shell';
import { loadLocalKey } from './localKey';

// Secrets are stored as texts whose prefix names the scheme. A secret that cannot be read reads as empty, and nothing else
// fails. It stays, because the keyring may be open at the next start.

/** Why what needs the secret doesn't work. */
export const UNREADABLE_SECRET =
  '已保存的密码或令牌现在无法读取：系统密钥环没有解锁，或已更换。它仍然保留着：请解锁后重新启动 Zezar，或重新输入';

const KEYRING_PREFIX = 'enc:v1:';
const LOCAL_KEY_PREFIX = 'enc:v2:';

const CIPHER = 'aes-256-gcm';
const VECTOR_BYTES = 12;
const TAG_BYTES = 16;

/** Fails when nothing can encrypt: a secret is never stored as it is. */
export function encryptValue(secret: string | null | undefined): string {
  if (!secret) return '';
  const { secureStorage } = getShell();
  if (usesLocalKey() || !secureStorage.isAvailable()) return LOCAL_KEY_PREFIX + encryptWithLocalKey(secret);
  return KEYRING_PREFIX + toBase64(secureStorage.encrypt(secret));
}

/** For what a form sends back: there, a secret that can't be read is empty, and it stays until another one is entered. */
export function encryptOrKeep(entered: string | null | undefined, stored: string): string {
  return !entered && isUnreadable(stored) ? stored : encryptValue(entered);
}

export function isUnreadable(stored: string): boolean {
  return isEncryptedValue(stored) && decryptValue(stored) === '';
}

/** A value without a scheme is a plain text of old. */
export function decryptValue(stored: string | null | undefined): string {
  if (!stored) return '';
  if (!isEncryptedValue(stored)) return stored;
  if (stored.startsWith(KEYRING_PREFIX)) return decryptLegacy(stored.slice(KEYRING_PREFIX.length));
  if (!stored.startsWith(LOCAL_KEY_PREFIX)) return '';
  return emptyOnFailure(() => decryptWithLocalKey(stored.slice(LOCAL_KEY_PREFIX.length)));
}

/** Reads what the system's secure storage has encrypted, as Base64 without a prefix. */
export function decryptLegacy(base64: string): string {
  const { secureStorage } = getShell();
  if (!secureStorage.isAvailable()) return '';
  return emptyOnFailure(() => secureStorage.decrypt(Buffer.from(base64, 'base64')));
}

export function isEncryptedValue(value: unknown): value is string {
  return typeof value === 'string' && /^enc:v\d+:/.test(value);
}

export function needsMigration(value: unknown): value is string {
  return usesLocalKey() && typeof value === 'string' && value.startsWith(KEYRING_PREFIX);
}

/** The keychain of macOS asks for the user's password after every update of a program that isn't signed. */
export function usesLocalKey(): boolean {
  return getShell().program.platform === 'darwin';
}

export function canEncrypt(): boolean {
  if (!usesLocalKey() && getShell().secureStorage.isAvailable()) return true;
  try {
    loadLocalKey();
    return true;
  } catch (error) {
    console.warn('[secureValue] 本机密钥不可用:', errorMessage(error));
    return false;
  }
}

/** Base64 of the vector, the tag and the ciphertext. */
function encryptWithLocalKey(secret: string): string {
  const vector = randomBytes(VECTOR_BYTES);
  const cipher = createCipheriv(CIPHER, loadLocalKey(), vector);
  const ciphertext = Buffer.concat([cipher.update(secret, 'utf8'), cipher.final()]);
  return toBase64(Buffer.concat([vector, cipher.getAuthTag(), ciphertext]));
}

function decryptWithLocalKey(base64: string): string {
  const bytes = Buffer.from(base64, 'base64');
  const ciphertextStart = VECTOR_BYTES + TAG_BYTES;
  const decipher = createDecipheriv(CIPHER, loadLocalKey(), bytes.subarray(0, VECTOR_BYTES), {
    authTagLength: TAG_BYTES, // Without it, a cut-off tag would do.
  });
  decipher.setAuthTag(bytes.subarray(VECTOR_BYTES, ciphertextStart));
  return decipher.update(bytes.subarray(ciphertextStart), undefined, 'utf8') + decipher.final('utf8');
}

function toBase64(bytes: Uint8Array): string {
  return Buffer.from(bytes).toString('base64');
}

function emptyOnFailure(decrypt: () => string): string {
  try {
    return decrypt();
  } catch (error) {
    console.warn('[secureValue] 无法解密本机密文，已忽略该值:', errorMessage(error));
    return '';
  }
}
