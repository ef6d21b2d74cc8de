import type { Database, Statement } from 'better-sqlite3';
import { type DatabaseManager, getInstance } from './DatabaseManager';
import { prepareOnce, readCounts } from './prepareOnce';

/** What reads and writes tables. It asks for the connection each time, as there is another one after a repair. */
export class StoredTables {
  constructor(protected readonly manager: DatabaseManager = getInstance()) {}

  /** For statements of the caller's own. */
  getDB(): Database {
    return this.manager.getDatabase();
  }

  /** All of the writes or none. */
  inTransaction<Result>(work: () => Result): Result {
    return this.manager.transaction(work)();
  }

  protected prepare<Row = unknown>(sql: string): Statement<unknown[], Row> {
    return prepareOnce<Row>(this.getDB(), sql);
  }

  protected readCounts<Row>(sql: string, ...values: unknown[]): Row {
    return readCounts<Row>(this.getDB(), sql, ...values);
  }
}
