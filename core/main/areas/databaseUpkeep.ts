import { DatabaseUpkeep } from '../../dao/DatabaseUpkeep';
import type { ServiceTable } from '../../services/serviceTable';

const START_DELAY_MS = 60_000;
/** Long beside one step, so that requests come through. */
const PAUSE_MS = 100;
/** Somebody who types saves about once a second. */
const QUIET_MS = 5000;

/** Tidies the file while nothing is written. Answers what is left to do at the end of the program. */
export function keepDatabaseSmall({ dbManager }: ServiceTable): () => void {
  if (!dbManager) return () => {};
  const upkeep = new DatabaseUpkeep(dbManager);
  let known = -1;
  const work = () => {
    // A restore closes the database some time before the program starts anew.
    if (!dbManager.getInfo()) return;
    const isQuiet = upkeep.countWrites() === known;
    const hasMore = !isQuiet || upkeep.step();
    known = upkeep.countWrites();
    if (hasMore) setTimeout(work, isQuiet ? PAUSE_MS : QUIET_MS).unref();
  };
  setTimeout(work, START_DELAY_MS).unref();
  return () => upkeep.finish();
}
