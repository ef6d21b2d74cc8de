import { homedir } from 'node:os';
import path from 'node:path';
import type { Connect } from '../SessionBus';
import { getKeychainKey } from './macKeychain';
import { SecretService } from './SecretService';
import { getProtectedKey } from './windowsProtection';

/** The program's own key from the system's keyring. Nothing where there is none, or where it stays locked. */
export async function getKeyringKey(connect: Connect): Promise<Uint8Array | undefined> {
  try {
    switch (process.platform) {
      case 'win32':
        return await getProtectedKey(path.join(getLocalFolder(), 'Zezar'));
      case 'darwin':
        return await getKeychainKey();
      default: {
        const bus = await connect();
        return bus && (await new SecretService(bus).getKey());
      }
    }
  } catch (error) {
    console.warn('[Keyring] 系统密钥环不可用:', error instanceof Error ? error.message : error);
    return undefined;
  }
}

/** Windows: what belongs to this user on this computer alone, as such a key does. */
function getLocalFolder(): string {
  return process.env.LOCALAPPDATA ?? path.join(homedir(), 'AppData', 'Local');
}
