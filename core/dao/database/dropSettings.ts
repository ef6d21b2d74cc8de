import Sqlite from 'better-sqlite3';

/** Takes settings out of a copy of the database, so that nothing of them stays readable in its free space. */
export function dropSettings(file: string, mayStay: (key: string, value: unknown) => boolean): void {
  const db = new Sqlite(file, { fileMustExist: true });
  try {
    db.pragma('journal_mode = MEMORY');
    db.pragma('temp_store = MEMORY');
    db.pragma('secure_delete = ON');
    const settings = db.prepare<[], { key: string; value: unknown }>('SELECT key, value FROM settings').all();
    const kept = settings.filter(({ key, value }) => mayStay(key, value)).map(({ key }) => key);
    db.transaction(() => {
      db.exec('CREATE TEMP TABLE former AS SELECT * FROM settings');
      // All at once: after the deletion of single rows, others move to another page and leave a trace where they were.
      db.exec('DELETE FROM settings');
      db.prepare(
        'INSERT INTO settings SELECT * FROM former WHERE key IN (SELECT value FROM json_each(?))',
      ).run(JSON.stringify(kept));
    })();
  } finally {
    db.close();
  }
}
