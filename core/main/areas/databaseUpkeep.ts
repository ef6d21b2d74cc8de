import { MINUTE_MS } from '../../../common/durations';
import { errorMessage } from '../../../common/errorMessage';
import type { DatabaseManager } from '../../dao/DatabaseManager';
import { DatabaseUpkeep } from '../../dao/DatabaseUpkeep';
import { DatabaseRewrite } from '../../dao/database/DatabaseRewrite';
import type { ServiceTable } from '../../services/serviceTable';

const START_DELAY_MS = MINUTE_MS;
/** Long beside one step, so that requests come through. */
const PAUSE_MS = 100;
/** Somebody who types saves about once a second. */
const QUIET_MS = 5000;
/** A rewrite takes many seconds, and is in vain when anything is written meanwhile. */
const LONG_QUIET_MS = MINUTE_MS;
const RETRY_MS = 60 * MINUTE_MS;

/** Tidies the file while nothing is written. Answers what ends this. */
export function keepDatabaseSmall({ dbManager }: ServiceTable): () => Promise<void> {
  const work = dbManager && new UpkeepWork(dbManager);
  return async () => work?.stop();
}

class UpkeepWork {
  private readonly upkeep: DatabaseUpkeep;
  private writes = -1;
  private rewrite?: DatabaseRewrite;

  constructor(private readonly manager: DatabaseManager) {
    this.upkeep = new DatabaseUpkeep(manager);
    this.continueIn(START_DELAY_MS, () => this.tidy());
  }

  async stop(): Promise<void> {
    await this.rewrite?.end();
  }

  private tidy(): void {
    const isQuiet = this.isQuiet();
    const hasMore = !isQuiet || this.upkeep.step();
    this.writes = this.upkeep.countWrites();
    if (hasMore) this.continueIn(isQuiet ? PAUSE_MS : QUIET_MS, () => this.tidy());
    else this.continueIn(LONG_QUIET_MS, () => this.giveRoomBack());
  }

  private async giveRoomBack(): Promise<void> {
    if (!this.upkeep.needsRewrite()) return;
    if (!this.isQuiet()) return this.continueIn(LONG_QUIET_MS, () => this.giveRoomBack());
    const db = this.manager.getDatabase();
    this.rewrite = new DatabaseRewrite(db);
    if (await this.rewrite.result) return;
    this.continueIn(RETRY_MS, () => this.giveRoomBack());
    // The save after this begins the log anew, and cuts off what is left there. The system has written that to the disk by then.
    this.continueIn(LONG_QUIET_MS, () => void db.pragma('wal_checkpoint'));
  }

  /** Whether nothing was written since the last look. */
  private isQuiet(): boolean {
    const before = this.writes;
    this.writes = this.upkeep.countWrites();
    return this.writes === before;
  }

  private continueIn(delay: number, work: () => void | Promise<void>): void {
    const begin = async () => {
      // A restore closes the database some time before the program starts anew.
      if (!this.manager.getInfo()) return;
      try {
        await work();
      } catch (error) {
        console.error('数据库未能收缩:', errorMessage(error));
      }
    };
    setTimeout(begin, delay).unref();
  }
}
