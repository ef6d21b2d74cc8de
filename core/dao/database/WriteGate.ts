import type { Database } from 'better-sqlite3';
import { errorCode } from '../../utils/codedError';

const PATIENCE_MS = 30_000;
const PAUSE_MS = 50;

interface Waiting {
  readonly until: number;
  goOn(isOpen: boolean): void;
}

/**
 * Lets what writes wait while another process holds the database. SQLite would wait on the core's only thread, where
 * everybody waits with it, and give up after five seconds. Who comes later goes later.
 */
export class WriteGate {
  private readonly waiting: Waiting[] = [];

  constructor(
    private readonly findDatabase: () => Database | null,
    private readonly patienceMs = PATIENCE_MS,
  ) {}

  /** Runs what writes, at once where it can. After half a minute it runs all the same, and is refused in its own way. */
  pass<Answer>(write: () => Answer): Answer | Promise<Awaited<Answer>> {
    return this.waiting.length === 0 && this.isOpen() ? write() : this.passLater(write);
  }

  private async passLater<Answer>(write: () => Answer): Promise<Awaited<Answer>> {
    const isOpen = await new Promise<boolean>((goOn) => {
      const until = performance.now() + this.patienceMs;
      if (this.waiting.push({ until, goOn }) === 1) this.lookLater();
    });
    const db = this.findDatabase();
    return await (isOpen || !db ? write() : withoutPatience(db, write));
  }

  private lookLater(): void {
    setTimeout(() => {
      const isOpen = this.isOpen();
      const stay = this.waiting.filter(({ until }) => !isOpen && until > performance.now());
      for (const { goOn } of this.waiting.splice(0, this.waiting.length - stay.length)) goOn(isOpen);
      if (this.waiting.length > 0) this.lookLater();
    }, PAUSE_MS);
  }

  private isOpen(): boolean {
    const db = this.findDatabase();
    if (!db?.open || db.inTransaction) return true;
    return withoutPatience(db, () => {
      try {
        db.exec('BEGIN IMMEDIATE; ROLLBACK');
        return true;
      } catch (error) {
        return !isHeld(error); // Any other fault is for the write to tell.
      }
    });
  }
}

/** Whether another connection has the database. */
function isHeld(error: unknown): boolean {
  return errorCode(error)?.startsWith('SQLITE_BUSY') ?? false;
}

/** Whoever holds the database makes the work fail at once. */
export function withoutPatience<Answer>(db: Database, work: () => Answer): Answer {
  const patience = db.pragma('busy_timeout', { simple: true });
  db.pragma('busy_timeout = 0');
  try {
    return work();
  } finally {
    if (db.open) db.pragma(`busy_timeout = ${patience}`);
  }
}
