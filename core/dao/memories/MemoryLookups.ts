/*
 * Reads rows of `mem0_memories` for lists, lookups by source, counts and the renewal of vectors.
 * Most methods hand their SQL and named values to `all` or `count`, which prepare and run it.
 * Those that build on `ACTIVE` see the memories of one user that nothing has superseded. `byId`,
 * the lookups by model and the search for missing vectors also see superseded ones.
 */
import type { Database } from 'better-sqlite3';
import type { MemoryLayer } from '../../../common/types/ai/memory';
import { prepareOnce, readCounts } from '../prepareOnce';
import { LEGACY_MODEL, type MemoryRow, type MemoryText, type StoredVector } from './rows';

/** The plus keeps SQLite from the index on `superseded_by`, in which nearly all rows have the same value. */
export const ACTIVE = 'user_id = @userId AND +superseded_by IS NULL';

/**
 * A row without a model counts as one of `LEGACY_MODEL`. Without `coalesce` the comparison would
 * give NULL, and such a row would never be found.
 */
const OF_OTHER_MODEL = `coalesce(embedding_model, '${LEGACY_MODEL}') != @model`;

interface MemoryFilter {
  readonly userId: string;
  readonly category?: string;
  readonly layers?: readonly MemoryLayer[];
  readonly limit: number;
  readonly offset?: number;
}

type SourceRow = Pick<MemoryRow, 'id' | 'metadata' | 'updated_at'> & { readonly source_key: string };

/** Reads memories. */
export class MemoryLookups {
  constructor(private readonly db: Database) {}

  byId(id: number): MemoryRow | undefined {
    return prepareOnce<MemoryRow>(this.db, 'SELECT * FROM mem0_memories WHERE id = ?').get(id);
  }

  activeById(id: number): MemoryRow | undefined {
    const row = this.byId(id);
    return row?.superseded_by === null ? row : undefined;
  }

  /** The most recently changed first. */
  active({ userId, category, layers, limit, offset = 0 }: MemoryFilter): MemoryRow[] {
    // No layers and an empty list both mean no filter. As JSON the list is a single value, so the
    // SQL stays the same for one layer or several.
    const layerList = layers?.length ? JSON.stringify(layers) : null;
    // SQLite sorts only the ids: it would otherwise carry every vector through its sorter.
    const rows = this.all<MemoryRow>(
      `SELECT id, content, embedding, embedding_blob, embedding_model, metadata, category, memory_type, memory_layer,
         source, source_key, superseded_by, importance_score, access_count, created_at, updated_at
       FROM mem0_memories WHERE id IN (
         SELECT id FROM mem0_memories
         WHERE ${ACTIVE} AND (@category IS NULL OR category = @category)
           AND (@layerList IS NULL OR memory_layer IN (SELECT value FROM json_each(@layerList)))
         ORDER BY updated_at DESC, id DESC LIMIT @limit OFFSET @offset)`,
      { userId, category: category || null, layerList, limit, offset },
    );
    // `IN` passes on no order, so the rows are sorted again by the same keys: of ids 3 and 9 with
    // equal times, 9 comes first.
    return rows.sort((a, b) => b.updated_at - a.updated_at || b.id - a.id);
  }

  profile(userId: string, limit: number): { content: string; category: string; importance_score: number }[] {
    return this.all(
      `SELECT content, category, importance_score FROM mem0_memories WHERE ${ACTIVE} AND memory_layer = 'profile'
       ORDER BY importance_score DESC, updated_at DESC LIMIT @limit`,
      { userId, limit },
    );
  }

  /** Those that follow no note or todo, the newest first. */
  newestFree(userId: string, layer: MemoryLayer, limit: number): (MemoryText & StoredVector)[] {
    // The plus before `source_key` keeps SQLite from using an index for that condition.
    return this.all(
      `SELECT id, content, embedding, embedding_blob, embedding_model FROM mem0_memories
       WHERE ${ACTIVE} AND memory_layer = @layer AND +source_key IS NULL ORDER BY created_at DESC LIMIT @limit`,
      { userId, layer, limit },
    );
  }

  /** The most recently changed first. */
  ofSource(userId: string, sourceKey: string): MemoryRow[] {
    return this.all(
      `SELECT * FROM mem0_memories WHERE ${ACTIVE} AND source_key = @sourceKey ORDER BY updated_at DESC, id DESC`,
      { userId, sourceKey },
    );
  }

  withSourcePrefix(userId: string, prefix: string): SourceRow[] {
    // `||` binds tighter than LIKE: the prefix 'note:' gives the pattern 'note:%'. A `%` or `_`
    // within the prefix acts as a wildcard.
    return this.all(
      `SELECT id, source_key, metadata, updated_at FROM mem0_memories
       WHERE ${ACTIVE} AND source_key LIKE @prefix || '%'`,
      { userId, prefix },
    );
  }

  countInLayer(userId: string, layer: MemoryLayer): number {
    return this.count(`${ACTIVE} AND memory_layer = @layer`, { userId, layer });
  }

  countOfOtherModels(model: string): number {
    return this.count(OF_OTHER_MODEL, { model });
  }

  /**
   * In no fixed order. A row leaves this set once `setVector` has stored `model` with it, so
   * repeated calls can work through the rest.
   */
  ofOtherModels(model: string, limit: number): MemoryText[] {
    return this.all(`SELECT id, content FROM mem0_memories WHERE ${OF_OTHER_MODEL} LIMIT @limit`, {
      model,
      limit,
    });
  }

  withoutVector(userId: string | null): MemoryText[] {
    // Null stands for all users. A vector that is still kept as JSON counts as present.
    return this.all(
      `SELECT id, content FROM mem0_memories
       WHERE embedding_blob IS NULL AND embedding IS NULL AND (@userId IS NULL OR user_id = @userId)`,
      { userId },
    );
  }

  private count(condition: string, values: object): number {
    const sql = `SELECT count(*) AS count FROM mem0_memories WHERE ${condition}`;
    return readCounts<{ count: number }>(this.db, sql, values).count;
  }

  private all<Row>(sql: string, values: object): Row[] {
    return prepareOnce<Row>(this.db, sql).all(values);
  }
}
