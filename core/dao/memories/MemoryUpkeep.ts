/*
 * Thins out the memories of one user and counts what is there. The deletions differ in their
 * condition alone, which `delete` joins to the user's id. `before` is compared with stored times,
 * so it must be in the same unit as they are. The counts by layer and category and the creation
 * times cover active memories, whereas `countAll` includes superseded ones.
 */
import type { Database } from 'better-sqlite3';
import type { MemoryLayer } from '../../../common/types/ai/memory';
import { prepareOnce, readCounts } from '../prepareOnce';
import { ACTIVE } from './MemoryLookups';

/**
 * The parentheses matter: AND binds tighter than OR, so without them rows of other users would
 * match as well.
 */
const UNUSED = '(last_accessed_at IS NULL OR last_accessed_at < @before)';

/** The statements of the clean-up and of the statistics. Deletions answer how many rows went. */
export class MemoryUpkeep {
  constructor(private readonly db: Database) {}

  /** A memory that was used three times stays. */
  deleteExpired(userId: string, layer: string, before: number): number {
    const condition = `memory_layer = @layer AND access_count < 3 AND updated_at < @before AND ${UNUSED}`;
    return this.delete(condition, { userId, layer, before });
  }

  deleteSuperseded(userId: string, before: number): number {
    // `setSupersededBy` renews `updated_at`, so the time runs from the replacement unless the row
    // changes later.
    return this.delete('superseded_by IS NOT NULL AND updated_at < @before', { userId, before });
  }

  /** A note or todo in the trash counts as gone. */
  deleteOrphans(userId: string, kind: 'note' | 'todo'): number {
    // Both prefixes have five characters, so the id starts at the sixth: 'note:42' gives 42.
    const condition = `source_key LIKE '${kind}:%' AND NOT EXISTS (
      SELECT 1 FROM ${kind}s AS item
      WHERE item.id = CAST(substr(source_key, 6) AS INTEGER) AND coalesce(item.is_deleted, 0) = 0)`;
    return this.delete(condition, { userId });
  }

  lowerImportance(userId: string, before: number): void {
    // A score of 0.5 falls to 0.35, 0.245 and 0.1715 in successive runs and then stays, being no
    // longer above 0.2. `IS NOT` also takes rows without a layer, which `!=` would pass over.
    prepareOnce(
      this.db,
      `UPDATE mem0_memories SET importance_score = max(0.1, importance_score * 0.7)
       WHERE user_id = @userId AND memory_layer IS NOT 'profile' AND importance_score > 0.2 AND ${UNUSED}`,
    ).run({ userId, before });
  }

  countAll(userId: string): { total: number; active: number } {
    // `count(superseded_by)` skips NULL: 10 rows, of which 3 are superseded, give 7 active ones.
    const sql = `SELECT count(*) AS total, count(*) - count(superseded_by) AS active
                 FROM mem0_memories WHERE user_id = ?`;
    return readCounts(this.db, sql, userId);
  }

  countByLayer(userId: string) {
    return this.countBy<MemoryLayer>("coalesce(nullif(memory_layer, ''), 'semantic')", userId);
  }

  countByCategory(userId: string) {
    return this.countBy<string>("coalesce(category, 'general')", userId);
  }

  creationTimes(userId: string, since: number): number[] {
    const sql = `SELECT created_at FROM mem0_memories WHERE ${ACTIVE} AND created_at >= @since ORDER BY created_at`;
    return prepareOnce<number>(this.db, sql).pluck().all({ userId, since });
  }

  private countBy<Name>(expression: string, userId: string) {
    const sql = `SELECT ${expression} AS name, count(*) AS count FROM mem0_memories WHERE ${ACTIVE} GROUP BY name`;
    return prepareOnce<{ name: Name; count: number }>(this.db, sql).all({ userId });
  }

  private delete(condition: string, values: object): number {
    const sql = `DELETE FROM mem0_memories WHERE user_id = @userId AND ${condition}`;
    return prepareOnce(this.db, sql).run(values).changes;
  }
}
