/*
 * Creates the memory tables with their basic columns and then applies the upgrades in turn. The
 * order counts: the indexes, the vector conversion and the source keys need columns that the first
 * upgrade adds. The steps can run again on a database that has them behind it, as they look for
 * what is still absent or unconverted. One that fails is logged, and the next ones still run.
 */
import type { Database } from 'better-sqlite3';
import { errorMessage } from '../../../common/errorMessage';
import { addColumn } from '../schema/columns';
import { jsonToVector, vectorToBlob } from './vectorBlob';

/** Keeps a start short; the rest follows at later ones. */
const CONVERSIONS_PER_START = 2000;

/**
 * A new column belongs in `LATER_COLUMNS`: IF NOT EXISTS leaves a table that is already there as
 * it is.
 */
const BASE_TABLES = `
  CREATE TABLE IF NOT EXISTS mem0_memories (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    user_id TEXT NOT NULL,
    content TEXT NOT NULL,
    embedding TEXT,
    metadata TEXT,
    category TEXT,
    created_at INTEGER NOT NULL,
    updated_at INTEGER NOT NULL
  );
  CREATE TABLE IF NOT EXISTS mem0_meta (key TEXT PRIMARY KEY, value TEXT);`;

/**
 * A default also shows in rows that are older than the column. `embedding_model` has none, so
 * those rows read NULL, which the lookups take for `LEGACY_MODEL`.
 */
const LATER_COLUMNS = {
  embedding_blob: 'BLOB',
  memory_type: "TEXT DEFAULT 'knowledge'",
  access_count: 'INTEGER DEFAULT 0',
  last_accessed_at: 'INTEGER',
  memory_layer: "TEXT DEFAULT 'semantic'",
  source: "TEXT DEFAULT 'unknown'",
  superseded_by: 'INTEGER',
  importance_score: 'REAL DEFAULT 0.5',
  embedding_model: 'TEXT',
  source_key: 'TEXT',
};

/**
 * IF NOT EXISTS goes by the name alone, so other columns under a name in use change nothing where
 * that index exists.
 */
const INDEXES = {
  idx_mem0_user_id: 'user_id',
  idx_mem0_category: 'category',
  idx_mem0_created_at: 'created_at',
  idx_mem0_user_category_time: 'user_id, category, created_at DESC',
  idx_mem0_user_type: 'user_id, memory_type',
  idx_mem0_user_layer: 'user_id, memory_layer, created_at DESC',
  idx_mem0_superseded: 'superseded_by',
  idx_mem0_source_key: 'user_id, source_key',
};

/** Each with the line that tells of its failure. None of them may stop the start. */
const UPGRADES = [
  [addLaterColumns, 'Schema migration warning:'],
  [createIndexes, 'Index warning:'],
  [dropFullTextIndex, 'Drop legacy FTS warning:'],
  [convertJsonVectors, 'BLOB backfill warning:'],
  [fillSourceKeys, 'source_key backfill warning:'],
] as const;

/** Creates the tables or brings those of any earlier version up to date. Runs at each start. */
export function ensureMemorySchema(db: Database): void {
  // Outside the `try`: without these tables there is nothing to upgrade, so an error here goes to
  // the caller.
  db.exec(BASE_TABLES);
  for (const [upgrade, warning] of UPGRADES) {
    try {
      upgrade(db);
    } catch (error) {
      console.warn(`[Mem0] ${warning}`, errorMessage(error));
    }
  }
  console.log('[Mem0] Database tables initialized (v4)');
}

function addLaterColumns(db: Database): void {
  for (const [name, declaration] of Object.entries(LATER_COLUMNS)) {
    if (addColumn(db, 'mem0_memories', name, declaration)) console.log('[Mem0] Schema: adding column', name);
  }
}

function createIndexes(db: Database): void {
  for (const [name, columns] of Object.entries(INDEXES)) {
    db.exec(`CREATE INDEX IF NOT EXISTS ${name} ON mem0_memories (${columns})`);
  }
}

function dropFullTextIndex(db: Database): void {
  db.exec(`
    DROP TRIGGER IF EXISTS mem0_fts_insert;
    DROP TRIGGER IF EXISTS mem0_fts_delete;
    DROP TRIGGER IF EXISTS mem0_fts_update;
    DROP TABLE IF EXISTS mem0_fts;`);
}

function convertJsonVectors(db: Database): void {
  const unconverted = db.prepare<[number], { id: number; embedding: string }>(
    'SELECT id, embedding FROM mem0_memories WHERE embedding IS NOT NULL AND embedding_blob IS NULL LIMIT ?',
  );
  const write = db.prepare('UPDATE mem0_memories SET embedding_blob = ? WHERE id = ?');
  db.transaction(() => {
    // `all` fetches the rows first, as better-sqlite3 allows no write while a statement is being
    // iterated. 5000 convertible rows take three starts: 2000, 2000 and 1000.
    for (const { id, embedding } of unconverted.all(CONVERSIONS_PER_START)) {
      const vector = jsonToVector(embedding);
      // A text that yields no vector is kept: it gets no blob, and the statement below clears
      // `embedding` only where there is one.
      if (vector) write.run(vectorToBlob(vector), id);
    }
    db.exec(
      'UPDATE mem0_memories SET embedding = NULL WHERE embedding IS NOT NULL AND embedding_blob IS NOT NULL',
    );
  }).immediate();
}

function fillSourceKeys(db: Database): void {
  // One text that is no JSON would otherwise fail the statement for all rows.
  const field = (name: string) => `json_extract(iif(json_valid(metadata), metadata, '{}'), '$.${name}')`;
  for (const kind of ['note', 'todo']) {
    // Metadata with the source 'user_note' and the note_id 42 gives 'note:42', the form that
    // `deleteOrphans` and `wordsBehind` take apart. A key that is already set stays.
    db.exec(`
      UPDATE mem0_memories SET source_key = '${kind}:' || ${field(`${kind}_id`)}
      WHERE source_key IS NULL AND ${field('source')} = 'user_${kind}' AND ${field(`${kind}_id`)} IS NOT NULL`);
  }
}
