import { closeSync, openSync, writeSync } from 'node:fs';
import Sqlite from 'better-sqlite3';

/** Damages the full-text index as a fault of the disk would. Notes can be read then, but not changed. */
export function damageFullText(file: string): void {
  const db = new Sqlite(file);
  db.unsafeMode();
  db.exec('DELETE FROM notes_fts_data');
  db.close();
}

/** Destroys one page in the middle of a table or an index. Nobody may have the file open. */
export function damagePage(file: string, name: string): void {
  const db = new Sqlite(file);
  db.pragma('wal_checkpoint(TRUNCATE)');
  const pages = db
    .prepare<[string], number>("SELECT pageno FROM dbstat WHERE name = ? AND pagetype = 'leaf' ORDER BY path")
    .pluck()
    .all(name);
  const size = Number(db.pragma('page_size', { simple: true }));
  db.close();
  const descriptor = openSync(file, 'r+');
  writeSync(descriptor, Buffer.alloc(size, 7), 0, size, ((pages[pages.length >> 1] ?? 0) - 1) * size);
  closeSync(descriptor);
}
