import Sqlite from 'better-sqlite3';

/** Takes settings out of a copy of the database without a trace, and leaves it as one self-contained file. */
export function dropSettings(file: string, mayStay: (key: string, value: unknown) => boolean): void {
  const db = new Sqlite(file, { fileMustExist: true });
  try {
    db.pragma('journal_mode = DELETE');
    const read = db.prepare<[], { key: string; value: unknown }>('SELECT key, value FROM settings');
    const remove = db.prepare('DELETE FROM settings WHERE key = ?');
    db.transaction(() => {
      for (const { key, value } of read.all()) if (!mayStay(key, value)) remove.run(key);
    })();
    // Deleted rows stay readable in the free space of the file.
    db.exec('VACUUM');
  } finally {
    db.close();
  }
}
