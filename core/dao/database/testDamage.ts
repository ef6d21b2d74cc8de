import Sqlite from 'better-sqlite3';

/** Damages the full-text index as a fault of the disk would. Notes can be read then, but not changed. */
export function damageFullText(file: string): void {
  const db = new Sqlite(file);
  db.unsafeMode();
  db.exec('DELETE FROM notes_fts_data');
  db.close();
}
