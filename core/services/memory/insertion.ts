import { errorMessage } from '../../../common/errorMessage';
import type { MemoryLayer, NewMemoryOptions } from '../../../common/types/ai/memory';
import type { MemoryDAO } from '../../dao/MemoryDAO';
import type { NewMemoryRow } from '../../dao/memories/rows';
import { DEFAULT_LAYER, getLayerConfig } from './layers';

export type NewMemory = Pick<
  NewMemoryRow,
  'userId' | 'content' | 'embedding' | 'category' | 'layer' | 'source'
>;

/** Answers the new id. */
export function insertMemory(dao: MemoryDAO, memory: NewMemory, options: NewMemoryOptions): number {
  return dao.write.insert({
    ...memory,
    metadata: JSON.stringify(options.metadata ?? {}),
    type: options.memoryType || memory.layer || DEFAULT_LAYER,
    sourceKey: options.sourceKey || null,
    importance: getLayerConfig(memory.layer).importance,
  });
}

/** How many memories of a layer have to go before one more fits. */
export function countExcess(dao: MemoryDAO, userId: string, layer: MemoryLayer): number {
  return Math.max(0, dao.find.countInLayer(userId, layer) - getLayerConfig(layer).maxCount + 1);
}

/** Makes room for one more memory. Never fails the write that it comes before. */
export function enforceCapacity(dao: MemoryDAO, userId: string, layer: MemoryLayer): void {
  try {
    const excess = countExcess(dao, userId, layer);
    if (excess === 0) return;
    console.log('[Mem0] Capacity: evicted', dao.write.deleteLeastValued(userId, layer, excess), layer);
  } catch (error) {
    console.warn('[Mem0] Capacity enforcement warning:', errorMessage(error));
  }
}
