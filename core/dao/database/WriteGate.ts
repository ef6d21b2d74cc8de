import type { Database } from 'better-sqlite3';
import { errorCode } from '../../utils/codedError';

const PATIENCE_MS = 30_000;
const PAUSE_MS = 50;
/** After that, people begin to wonder. */
export const LONG_MS = 1000;

interface Waiting {
  readonly since: number;
  readonly isWatched: boolean;
  goOn(isOpen: boolean): void;
}

/** `isTakeover` when it is the former edition's files that take long. */
export type HearLongWait = (isWaiting: boolean, isTakeover?: boolean) => void;

export interface PassOptions {
  /** The user waits for it. */
  readonly isWatched?: boolean;
}

/**
 * Lets what writes wait while another process holds the database. SQLite would wait on the core's only thread, where
 * everybody waits with it, and give up after five seconds. Who comes later goes later.
 */
export class WriteGate {
  /** Told when the user begins to wait for long, and when that is over. */
  onLongWait: HearLongWait = () => {};
  private readonly waiting: Waiting[] = [];
  private isLong = false;

  constructor(
    private readonly findDatabase: () => Database | null,
    private readonly patienceMs = PATIENCE_MS,
  ) {}

  /** Runs what writes, at once where it can. After half a minute it runs all the same, and is refused in its own way. */
  pass<Answer>(write: () => Answer, options: PassOptions = {}): Answer | Promise<Awaited<Answer>> {
    return this.waiting.length === 0 && this.isOpen() ? write() : this.passLater(write, options);
  }

  private async passLater<Answer>(
    write: () => Answer,
    { isWatched = false }: PassOptions,
  ): Promise<Awaited<Answer>> {
    const isOpen = await new Promise<boolean>((goOn) => {
      if (this.waiting.push({ since: performance.now(), isWatched, goOn }) === 1) this.lookLater();
    });
    const db = this.findDatabase();
    return await (isOpen || !db ? write() : withoutPatience(db, write));
  }

  private lookLater(): void {
    setTimeout(() => {
      const isOpen = this.isOpen();
      const now = performance.now();
      const stay = this.waiting.filter(({ since }) => !isOpen && now - since < this.patienceMs);
      for (const { goOn } of this.waiting.splice(0, this.waiting.length - stay.length)) goOn(isOpen);
      this.tell(stay.some(({ since, isWatched }) => isWatched && now - since >= LONG_MS));
      if (this.waiting.length > 0) this.lookLater();
    }, PAUSE_MS);
  }

  private tell(isLong: boolean): void {
    if (isLong === this.isLong) return;
    this.isLong = isLong;
    this.onLongWait(isLong);
  }

  isOpen(): boolean {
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
