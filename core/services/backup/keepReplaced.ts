import type { Database } from 'better-sqlite3';
import { keepVersion, type NoteSnapshot } from '../../dao/notes/versions';
import { takeTurns } from '../../utils/time/takeTurns';

/**
 * What a restored note replaces stands in its history, above the versions that were made since the backup. `db` is the restored
 * database, with the present one attached as `live`.
 */
export async function keepReplaced(db: Database): Promise<void> {
  const copyVersions = db.prepare(`
    INSERT INTO note_versions (note_id, snapshot, created_at)
    SELECT @id, snapshot, created_at FROM live.note_versions AS own
    WHERE note_id = @ownId AND NOT EXISTS (
      SELECT 1 FROM note_versions AS known
      WHERE known.note_id = @id AND known.created_at = own.created_at AND known.snapshot = own.snapshot
    )
    ORDER BY own.id`);
  const findReplaced = db.prepare<[ownId: number, id: number], NoteSnapshot>(`
    SELECT own.title, own.content, own.tags, own.category, own.note_type, own.meta
    FROM live.notes AS own JOIN notes USING (sync_id)
    WHERE own.id = ? AND notes.id = ?
      AND (own.title, own.content, own.tags, own.note_type) IS NOT (notes.title, notes.content, notes.tags, notes.note_type)`);
  const pairs = db
    .prepare<[], { id: number; ownId: number }>(
      'SELECT notes.id, own.id AS ownId FROM notes JOIN live.notes AS own USING (sync_id)',
    )
    .all();
  const letOthersIn = takeTurns();
  for (const { id, ownId } of pairs) {
    copyVersions.run({ id, ownId });
    const replaced = findReplaced.get(ownId, id);
    if (replaced) keepVersion(db, { ...replaced, id });
    await letOthersIn();
  }
}
