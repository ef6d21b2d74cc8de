import type { Statement } from 'better-sqlite3';
import { type DatabaseManager, getInstance } from './DatabaseManager';
import { prepareOnce, readCounts } from './prepareOnce';

/** What reads and writes tables. It asks for the connection each time, as there is another one after a repair. */
export class StoredTables {
  constructor(protected readonly manager: DatabaseManager = getInstance()) {}

  protected prepare<Row = unknown>(sql: string): Statement<unknown[], Row> {
    return prepareOnce<Row>(this.manager.getDatabase(), sql);
  }

  protected readCounts<Row>(sql: string, ...values: unknown[]): Row {
    return readCounts<Row>(this.manager.getDatabase(), sql, ...values);
  }
}
