import type { Database } from 'better-sqlite3';
import { errorMessage } from '../../common/errorMessage';
import { jsonOrNothing } from '../utils/jsonOrNothing';
import { MemoryLookups } from './memories/MemoryLookups';
import { MemoryUpkeep } from './memories/MemoryUpkeep';
import { MemoryWriter } from './memories/MemoryWriter';
import { ensureMemorySchema } from './memories/memorySchema';
import { RecentItems } from './memories/RecentItems';
import { prepareOnce } from './prepareOnce';

/** The assistant's memories and their settings, on a connection of their own. */
export class MemoryDAO {
  readonly find: MemoryLookups;
  readonly write: MemoryWriter;
  readonly upkeep: MemoryUpkeep;
  readonly items: RecentItems;

  /** Takes the connection over, and brings the tables up to date. */
  constructor(private readonly db: Database) {
    try {
      ensureMemorySchema(db);
    } catch (error) {
      db.close();
      throw error;
    }
    this.find = new MemoryLookups(db);
    this.write = new MemoryWriter(db);
    this.upkeep = new MemoryUpkeep(db);
    this.items = new RecentItems(db);
  }

  /** The database manager may close the connection from outside. */
  get isOpen(): boolean {
    return this.db.open;
  }

  transact<Result>(work: () => Result): Result {
    return this.db.transaction(work).immediate();
  }

  /** Nothing when there is none, or none that can be read. */
  readSetting(key: string): unknown {
    try {
      const text = prepareOnce<string>(this.db, 'SELECT value FROM mem0_meta WHERE key = ?').pluck().get(key);
      return jsonOrNothing(text ?? '');
    } catch (error) {
      console.warn('[Mem0] Setting warning:', key, errorMessage(error));
      return undefined;
    }
  }

  writeSetting(key: string, value: unknown): void {
    const sql = 'INSERT OR REPLACE INTO mem0_meta (key, value) VALUES (?, ?)';
    prepareOnce(this.db, sql).run(key, JSON.stringify(value) ?? null);
  }

  close(): void {
    this.db.close();
  }
}
