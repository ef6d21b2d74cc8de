import { statfsSync } from 'node:fs';
import path from 'node:path';
import { type DatabaseManager, getInstance } from './DatabaseManager';
import { prepareOnce, readCounts } from './prepareOnce';

/** So long may one piece of work hold up everything else. */
const STEP_MS = 10;
/** Copies can be long notes, and each of their pages is read before it is free. */
const ENTRIES_AT_ONCE = 10;
const PAGES_AT_ONCE = 20;

/** Free parts of the file that are worth the work. New notes fill smaller ones soon. */
const WORTH_STEPS = 0.1;
const WORTH_REWRITING = 0.25;

/** Up to which entry the change log was gone through. */
const PROGRESS = 'CREATE TABLE IF NOT EXISTS change_log_upkeep (last_id INTEGER NOT NULL)';

/**
 * Keeps the file no larger than what it holds. Earlier editions left a copy of the whole note with each save; only the
 * latest of an item stays. Whatever is cut off here goes on at the next start.
 */
export class DatabaseUpkeep {
  private hasEmptiedCopies = false;
  private isShrinking = false;

  constructor(private readonly manager: DatabaseManager = getInstance()) {
    this.manager.getDatabase().exec(PROGRESS);
  }

  /** A short piece of work. Answers whether there is more. */
  step(): boolean {
    const end = performance.now() + STEP_MS;
    do {
      this.hasEmptiedCopies ||= !this.emptyCopies();
      if (this.hasEmptiedCopies && !this.shrink()) return false;
    } while (performance.now() < end);
    return true;
  }

  /** Another number after each write of this connection. */
  countWrites(): number {
    const { writes } = readCounts<{ writes: number }>(
      this.manager.getDatabase(),
      'SELECT total_changes() AS writes',
    );
    return writes;
  }

  /** A file of an earlier edition can't shrink in steps until it was written anew, once. That needs room for two more. */
  needsRewrite(): boolean {
    if (!this.hasEmptiedCopies || this.shrinksInSteps() || this.readFreePart() < WORTH_REWRITING)
      return false;
    const { bavail, bsize } = statfsSync(path.dirname(this.manager.getDatabase().name));
    return bavail * bsize > 2 * this.readPragma('page_count') * this.readPragma('page_size');
  }

  /** Whether there were entries left to look at. */
  private emptyCopies(): boolean {
    const db = this.manager.getDatabase();
    const { from, last } = readCounts<{ from: number; last: number }>(
      db,
      `SELECT ifnull((SELECT last_id FROM change_log_upkeep), 0) AS "from",
              ifnull((SELECT max(id) FROM changes), 0) AS last`,
    );
    if (from >= last) return false;
    const to = Math.min(from + ENTRIES_AT_ONCE, last);
    this.manager.transaction(() => {
      prepareOnce(
        db,
        `UPDATE changes SET change_data = NULL
         WHERE id > ? AND id <= ? AND change_data IS NOT NULL AND EXISTS (
           SELECT 1 FROM changes AS later
           WHERE later.entity_type = changes.entity_type AND later.entity_id = changes.entity_id
             AND later.id > changes.id
         )`,
      ).run(from, to);
      prepareOnce(db, 'DELETE FROM change_log_upkeep').run();
      prepareOnce(db, 'INSERT INTO change_log_upkeep VALUES (?)').run(to);
    })();
    return true;
  }

  /** Whether the file has become shorter. */
  private shrink(): boolean {
    const part = this.shrinksInSteps() ? this.readFreePart() : 0;
    this.isShrinking = part > (this.isShrinking ? 0 : WORTH_STEPS);
    if (this.isShrinking) this.manager.getDatabase().pragma(`incremental_vacuum(${PAGES_AT_ONCE})`);
    return this.isShrinking;
  }

  private shrinksInSteps(): boolean {
    return this.readPragma('auto_vacuum') === 2;
  }

  private readFreePart(): number {
    return this.readPragma('freelist_count') / this.readPragma('page_count');
  }

  private readPragma(name: string): number {
    return Number(this.manager.getDatabase().pragma(name, { simple: true }));
  }
}
