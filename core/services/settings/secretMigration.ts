import type { Database } from 'better-sqlite3';
import { findKeyringSecrets, replaceSecret } from '../../dao/keyringSecrets';
import { getShell } from '../../shell';
import { decryptValue, encryptValue, usesLocalKey } from '../../utils/secrets/secureValue';

interface SecretMigration {
  readonly migrated: number;
  /** Secrets that the keychain doesn't give away. They are emptied, or it would ask for them at every start. */
  readonly cleared: number;
}

/** macOS: moves the secrets that settings still keep under the keychain to the local key. */
export function migrateLegacySettingSecrets(db: Database): SecretMigration {
  // While the keychain cannot be reached, every secret reads as empty: none of them may be touched.
  if (!usesLocalKey() || !getShell().secureStorage.isAvailable()) return { migrated: 0, cleared: 0 };

  const secrets = findKeyringSecrets(db);
  let migrated = 0;
  for (const secret of secrets) {
    const text = decryptValue(secret.value);
    replaceSecret(db, secret, encryptValue(text));
    if (text) migrated++;
  }
  const cleared = secrets.length - migrated;
  if (secrets.length > 0) {
    console.log(`[SecretMigration] 已迁移 ${migrated} 项本机机密，清空无法解密的 ${cleared} 项`);
  }
  return { migrated, cleared };
}
