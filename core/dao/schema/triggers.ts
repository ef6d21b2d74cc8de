import type { Database } from 'better-sqlite3';

/** The definition of each trigger by its name. */
type Triggers = Readonly<Record<string, string>>;

/**
 * Makes the given definitions the ones that apply. Nothing is written when they already do; otherwise all are replaced
 * in one transaction, as no write of another process may slip through between two of them.
 */
export function ensureTriggers(db: Database, triggers: Triggers): void {
  const installed = db
    .prepare<[], string>("SELECT sql FROM sqlite_master WHERE type = 'trigger'")
    .pluck()
    .all();
  if (Object.values(triggers).every((sql) => installed.includes(sql))) return;
  db.transaction(() => {
    for (const [name, sql] of Object.entries(triggers)) {
      db.exec(`DROP TRIGGER IF EXISTS ${name}`);
      db.exec(sql);
    }
  }).immediate();
}
