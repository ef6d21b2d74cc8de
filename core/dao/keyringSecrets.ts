import type { Database } from 'better-sqlite3';

interface KeyringSecret {
  readonly key: string;
  readonly value: string;
}

/** The settings that hold a secret of the system's keyring. */
export function findKeyringSecrets(db: Database): readonly KeyringSecret[] {
  return db.prepare<[], KeyringSecret>(`SELECT key, value FROM settings WHERE value GLOB 'enc:v1:*'`).all();
}

/** Changes the value alone, and only while nobody has written another one. */
export function replaceSecret(db: Database, { key, value }: KeyringSecret, newValue: string): void {
  db.prepare('UPDATE settings SET value = ? WHERE key = ? AND value = ?').run(newValue, key, value);
}
