import type { Database, RunResult } from 'better-sqlite3';
import type { MemoryLayer } from '../../../common/types/ai/memory';
import { prepareOnce } from '../prepareOnce';
import { ACTIVE } from './MemoryLookups';
import type { Embedding, MemoryContent, MemoryText, NewMemoryRow } from './rows';
import { vectorToBlob } from './vectorBlob';

const SET_VECTOR = 'embedding = NULL, embedding_blob = @blob, embedding_model = @model';

/** Changes memories. What answers a number answers how many rows it met, except `insert`. */
export class MemoryWriter {
  constructor(private readonly db: Database) {}

  /** Answers the new id. */
  insert({ embedding, ...row }: NewMemoryRow): number {
    const { lastInsertRowid } = this.run(
      `INSERT INTO mem0_memories (user_id, content, embedding_blob, embedding_model, metadata, category, memory_type,
         memory_layer, source, source_key, importance_score, created_at, updated_at, last_accessed_at, access_count)
       VALUES (@userId, @content, @blob, @model, @metadata, @category, @type,
         @layer, @source, @sourceKey, @importance, @now, @now, @now, 0)`,
      { ...row, ...toColumns(embedding) },
    );
    return Number(lastInsertRowid);
  }

  rewrite(id: number, { embedding, ...row }: MemoryContent): number {
    return this.run(
      `UPDATE mem0_memories SET content = @content, ${SET_VECTOR}, metadata = @metadata, category = @category,
         memory_layer = @layer, updated_at = @now WHERE id = @id`,
      { id, ...row, ...toColumns(embedding) },
    ).changes;
  }

  /** Leaves the row alone when its content is no longer the one that the vector was made of. */
  setVector({ id, content }: MemoryText, embedding: Embedding): number {
    const read = prepareOnce<string>(this.db, 'SELECT content FROM mem0_memories WHERE id = ?').pluck();
    const sql = `UPDATE mem0_memories SET ${SET_VECTOR} WHERE id = @id`;
    // Compared as it is read, not in SQL: a text with half an emoji never equals what came back of it.
    const write = () =>
      read.get(id) === content ? this.run(sql, { id, ...toColumns(embedding) }).changes : 0;
    return this.db.transaction(write).immediate();
  }

  setMetadata(id: number, metadata: string): void {
    this.run('UPDATE mem0_memories SET metadata = @metadata WHERE id = @id', { id, metadata });
  }

  /** Null puts the memory back into use. */
  setSupersededBy(id: number, successor: number | null): number {
    const sql = 'UPDATE mem0_memories SET superseded_by = @successor, updated_at = @now WHERE id = @id';
    return this.run(sql, { id, successor }).changes;
  }

  countAccess(ids: readonly number[]): void {
    this.run(
      `UPDATE mem0_memories SET access_count = coalesce(access_count, 0) + 1, last_accessed_at = @now
       WHERE id IN (SELECT value FROM json_each(@ids))`,
      { ids: JSON.stringify(ids) },
    );
  }

  delete(id: number): number {
    return this.run('DELETE FROM mem0_memories WHERE id = @id', { id }).changes;
  }

  deleteAllOf(userId: string): number {
    return this.run('DELETE FROM mem0_memories WHERE user_id = @userId', { userId }).changes;
  }

  /** What the user wrote by hand goes last. */
  deleteLeastValued(userId: string, layer: MemoryLayer, count: number): number {
    return this.run(
      `DELETE FROM mem0_memories WHERE id IN (
         SELECT id FROM mem0_memories WHERE ${ACTIVE} AND memory_layer = @layer
         ORDER BY source IN ('user_manual', 'ai_extract'), importance_score, access_count, created_at, id LIMIT @count)`,
      { userId, layer, count },
    ).changes;
  }

  private run(sql: string, values: object): RunResult {
    return prepareOnce(this.db, sql).run({ ...values, now: Date.now() });
  }
}

function toColumns({ model, vector }: Embedding) {
  return { model, blob: vectorToBlob(vector) };
}
