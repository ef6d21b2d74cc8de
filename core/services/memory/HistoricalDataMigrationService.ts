import { MEMORY_USER_ID } from '../../../common/memoryUser';
import type { MemoryIndexRun } from '../../../common/types/ai/memory';
import { getInstance as getDatabaseManager } from '../../dao/DatabaseManager';
import { RecentItems } from '../../dao/memories/RecentItems';
import { IndexRun, type IndexSurroundings } from './indexer/IndexRun';
import type { Summarizer } from './indexer/summarizeNote';
import type { Mem0Service } from './Mem0Service';

const INTERVAL_MS = 3_600_000;
const BACKGROUND_DELAY_MS = 20_000;

const NOT_READY: MemoryIndexRun = {
  success: false,
  skipped: true,
  error: '记忆引擎未就绪',
  memoryCount: 0,
  updatedCount: 0,
  skippedCount: 0,
  errors: [],
};

/** Keeps one memory for each recent note and todo, so that the assistant's recall finds the user's own material. */
export class HistoricalDataMigrationService {
  autoMigrateTimer?: NodeJS.Timeout;
  private backgroundTimer?: NodeJS.Timeout;
  private running?: Promise<MemoryIndexRun>;
  private userId = MEMORY_USER_ID;
  private readonly ending = new AbortController();
  private readonly around: IndexSurroundings;

  constructor(memory: Mem0Service, ai?: Summarizer, db = getDatabaseManager().getDatabase()) {
    this.around = { memory, ai, items: new RecentItems(db), signal: this.ending.signal };
  }

  /** Now and every hour. */
  startAutoMigration(userId: string): void {
    this.userId = userId;
    this.runUnattended('自动索引失败:');
    clearInterval(this.autoMigrateTimer);
    this.autoMigrateTimer = setInterval(() => this.runUnattended('定时索引失败:'), INTERVAL_MS);
  }

  /** A run that is under way goes on. */
  stopAutoMigration(): void {
    clearInterval(this.autoMigrateTimer);
    this.autoMigrateTimer = undefined;
    this.cancelBackgroundMigration();
  }

  /** For the program's end: a run under way stops too, and the next start goes on where it stopped. */
  close(): void {
    this.stopAutoMigration();
    this.ending.abort();
  }

  /** Runs when the user has stayed away for a moment. */
  triggerMigrationOnBackground(): void {
    if (!this.around.memory.isAvailable()) return;
    this.cancelBackgroundMigration();
    this.backgroundTimer = setTimeout(() => this.runUnattended('后台索引失败:'), BACKGROUND_DELAY_MS);
  }

  cancelBackgroundMigration(): void {
    clearTimeout(this.backgroundTimer);
  }

  /** Whoever asks during a run gets the result of that run. */
  async migrateAll(userId = this.userId): Promise<MemoryIndexRun> {
    if (!this.around.memory.isAvailable()) return NOT_READY;
    this.running ??= new IndexRun(this.around, userId).run().finally(() => {
      this.running = undefined;
    });
    return this.running;
  }

  private runUnattended(failure: string): void {
    this.migrateAll().catch((error) => console.error(`[Memory Index] ${failure}`, error));
  }
}
