import type { Statement } from 'better-sqlite3';
import { type DatabaseManager, getInstance } from './DatabaseManager';
import { prepareOnce } from './prepareOnce';

/** What reads and writes tables. It asks for the connection each time, as there is another one after a repair. */
export class StoredTables {
  constructor(protected readonly manager: DatabaseManager = getInstance()) {}

  /** As `prepareOnce` does. */
  protected prepare<Row = unknown>(sql: string): Statement<unknown[], Row> {
    return prepareOnce<Row>(this.manager.getDatabase(), sql);
  }
}
