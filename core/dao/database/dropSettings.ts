import Sqlite from 'better-sqlite3';

/** Takes settings out of a copy of the database. They stay readable in its free space until the copy is written anew. */
export function dropSettings(file: string, mayStay: (key: string, value: unknown) => boolean): void {
  const db = new Sqlite(file, { fileMustExist: true });
  try {
    db.pragma('journal_mode = DELETE');
    const read = db.prepare<[], { key: string; value: unknown }>('SELECT key, value FROM settings');
    const remove = db.prepare('DELETE FROM settings WHERE key = ?');
    db.transaction(() => {
      for (const { key, value } of read.all()) if (!mayStay(key, value)) remove.run(key);
    })();
  } finally {
    db.close();
  }
}
