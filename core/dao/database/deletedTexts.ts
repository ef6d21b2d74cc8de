import type { Database } from 'better-sqlite3';

// SQLite overwrites what is deleted. Only the words in the full-text table stay until its parts are merged, which is work
// for later. Until then the number that a file's header has for its program counts the deletions.

/** Belongs into the transaction that deletes a note for good. */
export function countDeletion(db: Database): void {
  db.pragma(`user_version = ${readDeletions(db) + 1}`);
}

export function readDeletions(db: Database): number {
  return Number(db.pragma('user_version', { simple: true }));
}

export function forgetDeletions(db: Database): void {
  db.pragma('user_version = 0');
}

/** Changes the file, but nothing that it holds. */
export function writeSameAgain(db: Database): void {
  db.pragma(`user_version = ${readDeletions(db)}`);
}
