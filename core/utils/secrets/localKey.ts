import { randomBytes, randomUUID } from 'node:crypto';
import { closeSync, linkSync, mkdirSync, openSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { errorCode } from '../codedError';
import { getUserDataPath } from '../files/userDataPath';

const KEY_BYTES = 32;
const loaded = new Map<string, Buffer>();

/** The key of this computer and user, made at its first use. All processes on the same data share it. */
export function loadLocalKey(): Buffer {
  const file = path.join(getUserDataPath(), 'secret.key');
  const key = loaded.get(file) ?? readKey(file) ?? createKey(file);
  loaded.set(file, key);
  return key;
}

function readKey(file: string): Buffer | undefined {
  const key = unlessFailing('ENOENT', () => readFileSync(file));
  // It stays as it is: under a new key, no secret stored so far could be read again.
  if (key && key.length !== KEY_BYTES) throw new Error(`本机密钥文件已损坏：${file}`);
  return key;
}

/** Another process may make a key at the same moment. The first one to name its file wins, and both use that key. */
function createKey(file: string): Buffer {
  mkdirSync(path.dirname(file), { recursive: true });
  unlessFailing('EEXIST', () => placeFile(file, randomBytes(KEY_BYTES)));
  return readKey(file) ?? createKey(file);
}

/** The name comes last: a key file that a crash or another process caught without its bytes would count as damaged. */
function placeFile(file: string, bytes: Uint8Array): void {
  const temporary = path.join(path.dirname(file), `.${path.basename(file)}.${randomUUID()}.tmp`);
  try {
    writeNewFile(temporary, bytes);
    linkSync(temporary, file);
  } catch {
    // The name is taken, and this fails for the same reason; or the disk knows no hard links.
    writeNewFile(file, bytes);
  } finally {
    rmSync(temporary, { force: true });
  }
}

function writeNewFile(file: string, bytes: Uint8Array): void {
  closeSync(openSync(file, 'wx', 0o600));
  try {
    writeFileSync(file, bytes, { flush: true });
  } catch (error) {
    rmSync(file, { force: true });
    throw error;
  }
}

/** Nothing when the action fails with this code. */
function unlessFailing<Result>(code: string, action: () => Result): Result | undefined {
  try {
    return action();
  } catch (error) {
    if (errorCode(error) === code) return undefined;
    throw error;
  }
}
