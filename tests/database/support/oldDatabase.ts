/*
 * Writes a database file with an old set of tables, fills it with notes and one 'create' change
 * for each, and adds a table of 50,000,000 random bytes for sheer size. The connection is closed
 * at the end, so that another process can take the file over.
 */
import Sqlite from 'better-sqlite3';

export const OLD_NOTES = 1000;

/** A database of an early edition, so large that its first start today can be cut off anywhere. */
export function writeOldDatabase(file: string): void {
  const db = new Sqlite(file);
  db.pragma('journal_mode = WAL');
  db.exec(`
    CREATE TABLE notes (
      id INTEGER PRIMARY KEY AUTOINCREMENT, content TEXT NOT NULL DEFAULT '', tags TEXT DEFAULT '',
      category TEXT DEFAULT 'default', is_pinned INTEGER DEFAULT 0, is_deleted INTEGER DEFAULT 0,
      created_at DATETIME DEFAULT CURRENT_TIMESTAMP, updated_at DATETIME DEFAULT CURRENT_TIMESTAMP,
      deleted_at DATETIME
    );
    CREATE TABLE changes (
      id INTEGER PRIMARY KEY AUTOINCREMENT, entity_type TEXT NOT NULL, entity_id INTEGER NOT NULL,
      operation TEXT NOT NULL, change_data TEXT, created_at DATETIME DEFAULT CURRENT_TIMESTAMP,
      synced INTEGER DEFAULT 0, synced_at DATETIME
    );
    CREATE TABLE ballast AS SELECT randomblob(50000000) AS bytes;
  `);
  const insert = db.prepare('INSERT INTO notes (content) VALUES (?)');
  const insertChange = db.prepare(
    "INSERT INTO changes (entity_type, entity_id, operation) VALUES ('note', ?, 'create')",
  );
  // One transaction for all rows spares a commit for each insert.
  db.transaction(() => {
    for (let note = 1; note <= OLD_NOTES; note++) {
      insert.run(`笔记 ${note} 的内容 `.repeat(100));
      // The loop number serves as the note's id: in a new table AUTOINCREMENT counts from 1, so
      // the first note gets 1 and the last `OLD_NOTES`.
      insertChange.run(note);
    }
  })();
  db.close();
}
