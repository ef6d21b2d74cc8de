import type { Database } from 'better-sqlite3';
import { parseTags } from '../../../common/parseTags';
import { prepareOnce } from '../prepareOnce';

/** Holds the tags of exactly the notes that count, so their texts are never read. */
const TAG_INDEX = 'idx_notes_live_tags';

/** How many live notes carry each tag. A note that names a tag twice counts twice. */
export function countLiveNoteTags(db: Database): Map<string, number> {
  // Without statistics SQLite doesn't choose the index by itself, and naming one that is missing is an error.
  const source = hasIndex(db, TAG_INDEX) ? `notes INDEXED BY ${TAG_INDEX}` : 'notes';
  const rows = prepareOnce<{ tags: string; notes: number }>(
    db,
    `SELECT tags, count(*) AS notes FROM ${source}
     WHERE is_deleted = 0 AND tags IS NOT NULL AND tags <> '' GROUP BY tags`,
  ).all();

  const counts = new Map<string, number>();
  for (const { tags, notes } of rows) {
    for (const name of parseTags(tags)) counts.set(name, (counts.get(name) ?? 0) + notes);
  }
  return counts;
}

function hasIndex(db: Database, name: string): boolean {
  return (
    prepareOnce(db, `SELECT 1 FROM sqlite_schema WHERE type = 'index' AND name = ?`).get(name) !== undefined
  );
}
