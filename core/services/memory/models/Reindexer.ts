/*
 * Brings stored vectors over to the active model, batch by batch, and reports progress on the way.
 * start() does nothing while a run is in progress. A run stops early once the active model
 * changes, then starts again for the new one. `running` is set only while there is work, and the
 * getter hands out a copy. backfillEmbeddings is a separate pass that its caller awaits, and a row
 * that fails there does not stop the others.
 */
import { setImmediate as letOthersIn } from 'node:timers/promises';
import { errorMessage } from '../../../../common/errorMessage';
import type { MemoryEngineStatus } from '../../../../common/types/ai/memoryEngine';
import type { MemoryContext } from '../MemoryContext';

const REINDEX_BATCH = 16;

interface Engine {
  readonly activeModel: string;
  isAvailable(): boolean;
  requireReady(): MemoryContext;
}

/** Gives stored memories vectors of the active model, in the background and one run at a time. */
export class Reindexer {
  private running?: { done: number; readonly total: number };

  constructor(
    private readonly engine: Engine,
    private readonly onProgress: () => void,
  ) {}

  get progress(): MemoryEngineStatus['reindex'] {
    return this.running ? { ...this.running } : null;
  }

  start(): void {
    if (!this.running && this.engine.isAvailable()) void this.run(this.engine.activeModel);
  }

  private async run(model: string): Promise<void> {
    try {
      await this.renewAll(this.engine.requireReady(), model);
    } catch (error) {
      // An error that comes after the engine has become unavailable is passed over in silence.
      if (this.engine.isAvailable()) console.error('[Mem0] Reindex failed:', errorMessage(error));
    }
    if (this.running) {
      this.running = undefined;
      this.onProgress();
    }
    if (this.engine.activeModel !== model) this.start();
  }

  private async renewAll({ dao, embed }: MemoryContext, model: string): Promise<void> {
    const progress = { done: 0, total: dao.find.countOfOtherModels(model) };
    if (progress.total === 0) return;
    this.running = progress;
    this.onProgress();
    while (this.engine.activeModel === model) {
      // The query has no offset: the loop moves on only because rows with a new vector no longer
      // match.
      const rows = dao.find.ofOtherModels(model, REINDEX_BATCH);
      if (rows.length === 0) break;
      for (const row of rows) {
        dao.write.setVector(row, await embed(row.content));
        // Rows may be added during the run, so the count taken at the start is a cap, not a
        // promise.
        progress.done = Math.min(progress.total, progress.done + 1);
      }
      this.onProgress();
      await letOthersIn();
    }
    console.log(`[Mem0] Reindex done: ${progress.done}/${progress.total}`);
  }
}

/** Answers how many rows without any vector got one. */
export async function backfillEmbeddings({ dao, embed }: MemoryContext, userId?: string): Promise<number> {
  let stored = 0;
  for (const row of dao.find.withoutVector(userId || null)) {
    try {
      stored += dao.write.setVector(row, await embed(row.content));
    } catch (error) {
      console.warn('[Mem0] Backfill skipped', row.id, errorMessage(error));
    }
  }
  return stored;
}
