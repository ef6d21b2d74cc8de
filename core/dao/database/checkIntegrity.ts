import type { Database } from 'better-sqlite3';
import { errorMessage } from '../../../common/errorMessage';
import type { IntegrityResult } from '../../../common/types/system/database';

/** The quick one leaves out whether the indexes agree with their tables. */
export type IntegrityMode = 'quick_check' | 'integrity_check';

const MODES: readonly string[] = ['quick_check', 'integrity_check'] satisfies IntegrityMode[];

/** Lets SQLite look for damage. Damage so bad that it cannot look is a result too. */
export function checkIntegrity(db: Database, mode: IntegrityMode): IntegrityResult {
  try {
    if (!MODES.includes(mode)) throw new Error(`未知的检查方式: ${mode}`);
    db.pragma('ignore_check_constraints = ON'); // a stranger's rules can take hours
    const details = db.prepare<[], string | null>(`PRAGMA ${mode}`).pluck().all().filter(isText);
    return { ok: details.length === 1 && details[0] === 'ok', details };
  } catch (error) {
    return { ok: false, error: errorMessage(error) };
  }
}

const isText = (value: string | null): value is string => Boolean(value);
