import type { Database } from 'better-sqlite3';

/** Whatever may still show a stored picture, the trash, old versions and unsaved drafts included. */
export function readReferencingTexts(db: Database): IterableIterator<unknown> {
  // A draft or a version that is no JSON is searched as it is: one damaged row must neither end the search nor be missed.
  return db
    .prepare<[], unknown>(
      `SELECT content FROM notes
       UNION ALL SELECT description FROM todos
       UNION ALL SELECT CASE WHEN json_valid(snapshot) THEN json_extract(snapshot, '$.content') ELSE snapshot END
         FROM note_versions
       ${hasDrafts(db) ? 'UNION ALL SELECT payload FROM editor_drafts' : ''}`,
    )
    .pluck()
    .iterate();
}

function hasDrafts(db: Database): boolean {
  return (
    db.prepare("SELECT 1 FROM sqlite_master WHERE type = 'table' AND name = 'editor_drafts'").get() !==
    undefined
  );
}
