import type { Database } from 'better-sqlite3';
import { prepareOnce } from '../prepareOnce';

interface AgreedTodo {
  readonly sync_id: string;
  /** As the server's list held it. Null for a todo that was only sent. */
  readonly todo: string | null;
  /** Another form of it that was sent since, while nobody knows whether it arrived. */
  readonly sent: string | null;
}

const prepared = new WeakSet<Database>();

/** Comes before every use: only databases that are synchronised get the table. */
export function ensureAgreedTodoTable(db: Database): void {
  if (prepared.has(db)) return;
  db.exec('CREATE TABLE IF NOT EXISTS sync_agreed_todos (sync_id TEXT PRIMARY KEY, todo TEXT, sent TEXT)');
  prepared.add(db);
}

/**
 * The server's list of todos as it last came into this database. It stands beside the todos, as both have to change in one
 * step: what the server has counts as known here from the moment on at which it is here.
 */
export class AgreedTodoTable {
  /** A pass asks several times for thousands, and nobody else writes here. */
  private known?: readonly AgreedTodo[];

  constructor(private readonly getDatabase: () => Database) {}

  list(): readonly AgreedTodo[] {
    this.known ??= this.prepare<AgreedTodo>('SELECT * FROM sync_agreed_todos').all();
    return this.known;
  }

  isEmpty(): boolean {
    return this.list().length === 0;
  }

  setSent(syncId: string, sent: string): void {
    this.write(
      `INSERT INTO sync_agreed_todos (sync_id, sent) VALUES (@syncId, @sent)
       ON CONFLICT (sync_id) DO UPDATE SET sent = @sent`,
      { syncId, sent },
    );
  }

  /** What was sent counts from now on. */
  confirmSent(): void {
    this.write('UPDATE sync_agreed_todos SET todo = sent, sent = NULL WHERE sent IS NOT NULL');
  }

  forgetSent(): void {
    this.write('DELETE FROM sync_agreed_todos WHERE todo IS NULL');
    this.write('UPDATE sync_agreed_todos SET sent = NULL WHERE sent IS NOT NULL');
  }

  set(syncId: string, todo: string): void {
    this.write('REPLACE INTO sync_agreed_todos (sync_id, todo) VALUES (?, ?)', syncId, todo);
  }

  delete(syncId: string): void {
    this.write('DELETE FROM sync_agreed_todos WHERE sync_id = ?', syncId);
  }

  /** Answers what was there. */
  clear(): readonly AgreedTodo[] {
    this.known = undefined; // They may be those of a database that was replaced.
    return this.prepare<AgreedTodo>('DELETE FROM sync_agreed_todos RETURNING *').all();
  }

  private write(sql: string, ...values: unknown[]): void {
    if (this.prepare(sql).run(...values).changes > 0) this.known = undefined;
  }

  private prepare<Row>(sql: string) {
    const db = this.getDatabase();
    ensureAgreedTodoTable(db);
    return prepareOnce<Row>(db, sql);
  }
}
