/*
 * Trims a user's stored memories by age and reports on them. The clean-up measures its age limits
 * from one reading of the clock and adds up what each deletion answers. The statistics join
 * database counts with the counters that the context keeps.
 */
import { localDay } from '../../../common/dueDay';
import { DAY_MS } from '../../../common/durations';
import type { MemoryStats } from '../../../common/types/ai/memory';
import type { MemoryUpkeep } from '../../dao/memories/MemoryUpkeep';
import { getLayerConfig, MEMORY_LAYERS } from './layers';
import type { MemoryContext } from './MemoryContext';

/** So long can a replaced or deleted memory be restored. */
const CHAIN_RETENTION_DAYS = 30;
const DECAY_AFTER_DAYS = 90;
const ACTIVITY_DAYS = 182;

/** Removes what has run out and ages what nobody uses. Answers how many memories went. */
export function cleanUp({ dao: { upkeep } }: MemoryContext, userId: string): number {
  const now = Date.now();
  let removed = 0;
  // Layers whose ttlDays is null have no age limit and are passed over. Episodic memories go after
  // 180 days, artifacts after 365.
  for (const [layer, { ttlDays }] of Object.entries(MEMORY_LAYERS)) {
    if (ttlDays !== null) removed += upkeep.deleteExpired(userId, layer, now - ttlDays * DAY_MS);
  }
  removed += upkeep.deleteSuperseded(userId, now - CHAIN_RETENTION_DAYS * DAY_MS);
  upkeep.lowerImportance(userId, now - DECAY_AFTER_DAYS * DAY_MS);
  try {
    removed += upkeep.deleteOrphans(userId, 'note');
    removed += upkeep.deleteOrphans(userId, 'todo');
  } catch {
    // A database without notes and todos has nothing to compare with.
  }
  if (removed > 0) console.log('[Mem0] Cleanup done: removed', removed);
  return removed;
}

export function getStats({ dao: { upkeep }, counters }: MemoryContext, userId: string): MemoryStats {
  const { total, active } = upkeep.countAll(userId);
  const layers = upkeep.countByLayer(userId).map(({ name, count }) => {
    // A layer name that isn't configured is measured against the default layer, whose limit is
    // 1000.
    const limit = getLayerConfig(name).maxCount;
    return [name, { count, limit, usage: percentage(count, limit) }] as const;
  });
  return {
    total,
    active,
    superseded: total - active,
    activity: countByDay(upkeep, userId),
    by_layer: Object.fromEntries(layers),
    by_category: Object.fromEntries(
      upkeep.countByCategory(userId).map(({ name, count }) => [name, { count }]),
    ),
    metrics: {
      ...counters,
      hit_rate: counters.searches > 0 ? percentage(counters.hits, counters.searches) : 'N/A',
    },
  };
}

function countByDay(upkeep: MemoryUpkeep, userId: string): MemoryStats['activity'] {
  const counts = new Map<string, number>();
  // Days on which nothing was created get no entry.
  for (const time of upkeep.creationTimes(userId, Date.now() - ACTIVITY_DAYS * DAY_MS)) {
    const day = localDay(new Date(time));
    counts.set(day, (counts.get(day) ?? 0) + 1);
  }
  return [...counts].map(([day, count]) => ({ day, count }));
}

/**
 * Rounds to whole percents: 150 of 1000 gives 15%, 1 of 300 gives 0%. The whole must not be zero,
 * which is why the hit rate tests its searches first.
 */
function percentage(part: number, whole: number): string {
  return `${Math.round((part * 100) / whole)}%`;
}
