import { getInstance } from '../../dao/DatabaseManager';
import type { MemoryDAO } from '../../dao/MemoryDAO';
import type { Words } from '../../dao/memories/RecentItems';
import { takeTurns } from '../../utils/time/takeTurns';
import { hashOf } from './indexer/IndexItem';

/**
 * The notes and todos whose memory the user has deleted, by their words: no run brings it back until they change. A tick, other
 * tags or a sync change none.
 */
const keyOf = (words: Words) => `forgotten:${hashOf(words)}`;

export function isForgotten(dao: MemoryDAO, words: Words): boolean {
  return dao.readSetting(keyOf(words)) === true;
}

export function deleteAndForget(dao: MemoryDAO, memoryId: number): boolean {
  return dao.transact(() => {
    const words = dao.items.wordsBehind(dao.find.byId(memoryId)?.source_key);
    if (words) dao.writeSetting(keyOf(words), true);
    return dao.write.delete(memoryId) > 0;
  });
}

/** Also what has no memory yet: there may be more than the memory holds. Answers how many memories went. */
export async function deleteAndForgetAll(dao: MemoryDAO, userId: string): Promise<number> {
  const keys = new Set<string>();
  const letOthersIn = takeTurns();
  for (const source of dao.items.allSources()) {
    await letOthersIn();
    const words = dao.items.wordsBehind(source);
    if (words) keys.add(keyOf(words));
  }
  const clear = () => {
    for (const key of keys) dao.writeSetting(key, true);
    return dao.write.deleteAllOf(userId);
  };
  return getInstance().whenWritable(() => dao.transact(clear));
}
