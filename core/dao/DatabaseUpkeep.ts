import { statfsSync } from 'node:fs';
import path from 'node:path';
import type { Database } from 'better-sqlite3';
import { MEMORY_USER_ID } from '../../common/memoryUser';
import { type DatabaseManager, getInstance } from './DatabaseManager';
import { countDeletion, forgetDeletions, readDeletions } from './database/deletedTexts';
import { MemoryUpkeep } from './memories/MemoryUpkeep';
import { prepareOnce, readCounts } from './prepareOnce';

/** So long may one piece of work hold up everything else. */
const STEP_MS = 10;
/** Copies can be long notes, and each of their pages is overwritten. */
const ENTRIES_AT_ONCE = 10;
const PAGES_AT_ONCE = 16;

/** A free part of the file that is worth the work. New notes fill a smaller one soon. */
const WORTH_SHRINKING = 0.1;
/** Of what a file holds. To write so much anew takes a second, in which the program answers nobody. */
const SHORT_REWRITE_BYTES = 100_000_000;

/**
 * Takes out of the file what nobody can see any more: the words of notes that were deleted for good, and what earlier
 * editions left. Whatever is cut off here goes on at the next start.
 */
export class DatabaseUpkeep {
  /** Up to which entry the change log holds no copies. */
  private emptiedUntil = 0;
  /** The count of deletions that the present merge began with. */
  private mergedDeletions = 0;
  private isShrinking = false;
  private hasTriedRewrite = false;

  constructor(private readonly manager: DatabaseManager = getInstance()) {}

  /** A short piece of work, but for a large file of an earlier edition when nobody is there. Answers whether there is more. */
  step(isAlone = false): boolean {
    const end = performance.now() + STEP_MS;
    while (performance.now() < end) {
      const hasWorked = this.emptyCopies() || this.rewrite(isAlone) || this.mergeWords() || this.shrink();
      if (!hasWorked) return false;
    }
    return true;
  }

  /**
   * Comes after the last step, since the write-ahead log still has what was overwritten in the file. False while somebody else
   * reads: then it has to be done again.
   */
  finish(): boolean {
    return this.manager.emptyJournal();
  }

  private get db(): Database {
    return this.manager.getDatabase();
  }

  /** Earlier editions kept a copy of the whole note with each save. */
  private emptyCopies(): boolean {
    const ids = prepareOnce<number>(
      this.db,
      `UPDATE changes SET change_data = NULL WHERE id IN (
         SELECT id FROM changes WHERE id > ? AND change_data IS NOT NULL ORDER BY id LIMIT ${ENTRIES_AT_ONCE}
       ) RETURNING id`,
    )
      .pluck()
      .all(this.emptiedUntil);
    this.emptiedUntil = Math.max(...ids, ids.length > 0 ? 0 : this.findLastEntry());
    return ids.length > 0;
  }

  private findLastEntry(): number {
    return readCounts<{ id: number }>(this.db, 'SELECT ifnull(max(id), 0) AS id FROM changes').id;
  }

  /** Earlier editions overwrote nothing, and the first ones made files that can't shrink in steps. */
  private rewrite(isAlone: boolean): boolean {
    if (this.hasTriedRewrite || !this.isOfEarlierEdition() || !this.canRewrite(isAlone)) return false;
    this.hasTriedRewrite = true; // one that fails must not hold everybody up again and again
    this.db.pragma('auto_vacuum = INCREMENTAL');
    this.db.exec('VACUUM');
    this.manager.transaction(() => {
      this.db.exec('DROP TABLE IF EXISTS change_log_upkeep');
      countDeletion(this.db);
    })();
    return true;
  }

  private isOfEarlierEdition(): boolean {
    const sql = "SELECT count(*) AS count FROM sqlite_master WHERE name = 'change_log_upkeep'";
    return !this.shrinksInSteps() || readCounts<{ count: number }>(this.db, sql).count > 0;
  }

  /** It needs room for two more. */
  private canRewrite(isAlone: boolean): boolean {
    const pages = this.readPragma('page_count') - this.readPragma('freelist_count');
    const size = pages * this.readPragma('page_size');
    const { bavail, bsize } = statfsSync(path.dirname(this.db.name));
    return (isAlone || size <= SHORT_REWRITE_BYTES) && bavail * bsize > 2 * size;
  }

  /** A deleted note's words leave the full-text table when all its parts have become one. */
  private mergeWords(): boolean {
    if (readDeletions(this.db) === 0) return false;
    // Another process may delete one between the merge and the end of the count.
    this.manager.transaction(() => this.mergeSome(readDeletions(this.db)))();
    return true;
  }

  private mergeSome(deletions: number): void {
    const isNew = deletions !== this.mergedDeletions;
    this.mergedDeletions = deletions;
    const before = this.countWrites();
    // The first call with a negative number takes in all parts.
    const pages = isNew ? -PAGES_AT_ONCE : PAGES_AT_ONCE;
    prepareOnce(this.db, `INSERT INTO notes_fts(notes_fts, rank) VALUES ('merge', ${pages})`).run();
    if (this.countWrites() - before >= 2) return;
    this.forgetMemories();
    forgetDeletions(this.db);
    this.mergedDeletions = 0;
  }

  /** The assistant's own clean-up does the same once an hour, and only while it has a model. It looks at every note. */
  private forgetMemories(): void {
    if (!this.db.prepare("SELECT 1 FROM sqlite_master WHERE name = 'mem0_memories'").get()) return;
    const memories = new MemoryUpkeep(this.db);
    for (const kind of ['note', 'todo'] as const) memories.deleteOrphans(MEMORY_USER_ID, kind);
  }

  /** Whether the file has become shorter. */
  private shrink(): boolean {
    const part = this.shrinksInSteps()
      ? this.readPragma('freelist_count') / this.readPragma('page_count')
      : 0;
    this.isShrinking = part > (this.isShrinking ? 0 : WORTH_SHRINKING);
    if (this.isShrinking) this.db.pragma(`incremental_vacuum(${PAGES_AT_ONCE})`);
    return this.isShrinking;
  }

  private shrinksInSteps(): boolean {
    return this.readPragma('auto_vacuum') === 2;
  }

  private countWrites(): number {
    return readCounts<{ writes: number }>(this.db, 'SELECT total_changes() AS writes').writes;
  }

  private readPragma(name: string): number {
    return Number(this.db.pragma(name, { simple: true }));
  }
}
