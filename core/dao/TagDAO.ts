import { parseTags } from '../../common/parseTags';
import type { TagListOptions, TagRecord, TagStats, TagUsage } from '../../common/types/notes/tag';
import { countLiveNoteTags } from './notes/countLiveNoteTags';
import { StoredTables } from './StoredTables';

const ORDER_COLUMNS: readonly string[] = ['usage_count', 'name', 'updated_at'];

/**
 * The library of tags. Notes and todos carry their tags by name; this table lists and counts them. For notes everything
 * is counted anew, so the counts can't drift; todos add and subtract single uses, which the next count forgets.
 */
export class TagDAO extends StoredTables {
  /** Adds one use of each name. */
  updateTagsUsage(names?: readonly string[] | null): void {
    this.changeUsage(names, (name) => {
      this.prepare(
        `INSERT INTO tags (name, usage_count) VALUES (?, 1)
         ON CONFLICT (name) DO UPDATE SET usage_count = usage_count + 1, updated_at = CURRENT_TIMESTAMP`,
      ).run(name);
    });
  }

  /** Takes one use of each name away, and the tag with its last use. */
  decreaseTagsUsage(names?: readonly string[] | null): void {
    this.changeUsage(names, (name) => {
      this.prepare(
        `UPDATE tags SET usage_count = max(0, usage_count - 1), updated_at = CURRENT_TIMESTAMP WHERE name = ?`,
      ).run(name);
      this.prepare('DELETE FROM tags WHERE name = ? AND usage_count = 0').run(name);
    });
  }

  /** Makes the library what the live notes say. Answers how many tags they use. */
  recalculateTagUsage(): number {
    const recount = this.manager.transaction(() => {
      const counts = countLiveNoteTags(this.getDB());
      this.prepare('UPDATE tags SET usage_count = 0').run();
      const setUsage = this.prepare(
        `INSERT INTO tags (name, usage_count) VALUES (?, ?)
         ON CONFLICT (name) DO UPDATE SET usage_count = excluded.usage_count, updated_at = CURRENT_TIMESTAMP`,
      );
      for (const [name, count] of counts) setUsage.run(name, count);
      this.cleanupUnusedTags();
      return counts.size;
    });
    return recount();
  }

  findAll({ limit = 100, orderBy = 'usage_count', order = 'DESC' }: TagListOptions = {}): TagRecord[] {
    // Only these words may reach the SQL text, whatever a caller sends.
    const column = ORDER_COLUMNS.includes(orderBy) ? orderBy : 'usage_count';
    const direction = order === 'ASC' ? 'ASC' : 'DESC';
    return this.prepare<TagRecord>(`SELECT * FROM tags ORDER BY ${column} ${direction} LIMIT ?`).all(limit);
  }

  /** The tags whose name contains the query; for a blank one the most used. */
  searchByName(query: string, limit = 20): TagRecord[] {
    const text = query.trim();
    if (text === '') return this.findAll({ limit });
    return this.prepare<TagRecord>(
      `SELECT * FROM tags WHERE name LIKE '%' || ? || '%' ORDER BY usage_count DESC, name ASC LIMIT ?`,
    ).all(text, limit);
  }

  getStats(): TagStats {
    const counts = this.readCounts<Pick<TagStats, 'total' | 'used'>>(
      'SELECT count(*) AS total, count(*) FILTER (WHERE usage_count > 0) AS used FROM tags',
    );
    const topUsed = this.prepare<TagUsage>(
      'SELECT name, usage_count FROM tags WHERE usage_count > 0 ORDER BY usage_count DESC LIMIT 10',
    ).all();
    return { ...counts, topUsed };
  }

  /** Answers how many went. */
  cleanupUnusedTags(): number {
    return this.prepare('DELETE FROM tags WHERE usage_count = 0').run().changes;
  }

  /** Notes and todos keep the name; the next count brings the tag back while a live note carries it. */
  deleteByName(name: string): boolean {
    const text = name.trim();
    if (text === '') return false;
    return this.prepare('DELETE FROM tags WHERE name = ?').run(text).changes > 0;
  }

  private changeUsage(names: readonly string[] | null | undefined, change: (name: string) => void): void {
    const known = parseTags(names);
    if (known.length === 0) return;
    this.manager.transaction(() => {
      for (const name of known) change(name);
    })();
  }
}
