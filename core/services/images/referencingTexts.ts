import type { Database } from 'better-sqlite3';
import { prepareOnce } from '../../dao/prepareOnce';

/** What of each table may still show a stored picture: the trash, old versions and unsaved drafts included. */
const TEXTS = {
  notes: 'content',
  todos: 'description',
  // A draft or a version that is no JSON is searched as it is: one damaged row must neither end the search nor be missed.
  note_versions: "CASE WHEN json_valid(snapshot) THEN json_extract(snapshot, '$.content') ELSE snapshot END",
  editor_drafts: 'payload',
} as const;

type Source = keyof typeof TEXTS;

export function readReferencingTexts(db: Database): IterableIterator<unknown> {
  const sources = (['notes', 'todos', 'note_versions', 'editor_drafts'] as const).filter((source) =>
    exists(db, source),
  );
  const queries = sources.map((source) => `SELECT ${TEXTS[source]} FROM ${source}`);
  return db.prepare<[], unknown>(queries.join(' UNION ALL ')).pluck().iterate();
}

interface ReferencingRow {
  readonly row: number;
  readonly text: unknown;
}

/** The next rows after one, by their numbers. */
export function readSomeTexts(db: Database, source: Source, after: number, limit: number): ReferencingRow[] {
  if (!exists(db, source)) return [];
  return prepareOnce<ReferencingRow>(
    db,
    `SELECT rowid AS row, ${TEXTS[source]} AS text FROM ${source} WHERE rowid > ? ORDER BY rowid LIMIT ?`,
  ).all(after, limit);
}

function exists(db: Database, source: Source): boolean {
  return (
    db.prepare("SELECT 1 FROM sqlite_master WHERE type = 'table' AND name = ?").get(source) !== undefined
  );
}
