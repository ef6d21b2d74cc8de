import type { Database } from 'better-sqlite3';
import type { NoteRecord } from '../../../common/types/note';
import { prepareOnce } from '../prepareOnce';

/** The number may come as text. */
export type NoteId = number | string;

export function findNote(db: Database, id: NoteId): NoteRecord | null {
  return prepareOnce<NoteRecord>(db, 'SELECT * FROM notes WHERE id = ?').get(id) ?? null;
}

export function findLiveNote(db: Database, id: NoteId): NoteRecord | null {
  return prepareOnce<NoteRecord>(db, 'SELECT * FROM notes WHERE id = ? AND is_deleted = 0').get(id) ?? null;
}

export function findNoteBySyncId(db: Database, syncId: string): NoteRecord | null {
  return prepareOnce<NoteRecord>(db, 'SELECT * FROM notes WHERE sync_id = ?').get(syncId) ?? null;
}

export function findLiveNoteBySyncId(db: Database, syncId: string): NoteRecord | null {
  const note = findNoteBySyncId(db, syncId);
  return note?.is_deleted === 0 ? note : null;
}
