/*
 * Reads the figures and the list of memories together, when the engine becomes ready, when the
 * layer changes, when a re-index ends, and when an action asks. Loads may overlap, so they are
 * numbered and just the latest may set the state.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { MEMORY_USER_ID } from '../../../common/memoryUser';
import type { MemoryItem, MemoryStats } from '../../../common/types/ai/memory';
import { useError } from '../../ui/notify/useError';
import { useLatest } from '../../utils/hooks/useLatest';
import type { LayerChoice } from './layers';
import type { ShownStatus } from './useEngineStatus';

export const OWNER = { userId: MEMORY_USER_ID } as const;

const LIST_LIMIT = 300;

/** The figures, and the memories of the chosen layer. They are read once the engine runs. */
export function useMemoryData({ state, reindex }: ShownStatus, filter: LayerChoice) {
  const { showError } = useError();
  const [stats, setStats] = useState<MemoryStats | null>(null);
  const [memories, setMemories] = useState<readonly MemoryItem[]>([]);
  // An action that took long reloads the layer that is chosen by then.
  const latestFilter = useLatest(filter);
  const lastLoad = useRef(0);

  const loadMemoryData = useCallback(async () => {
    // If the load for "all" is number 1 and a layer is chosen meanwhile, that load is number 2.
    // Should 1 answer last, it no longer matches and is dropped.
    const load = ++lastLoad.current;
    const layer = latestFilter.current;
    try {
      const [figures, list] = await Promise.all([
        appBridge.mem0.stats(OWNER),
        appBridge.mem0.get({ ...OWNER, options: { limit: LIST_LIMIT, ...(layer !== 'all' && { layer }) } }),
      ]);
      if (load !== lastLoad.current) return;
      // Figures that can't be read leave the old ones standing, while a failed list is emptied.
      if (figures.success) setStats(figures.stats);
      setMemories(list.success ? list.memories : []);
    } catch (error) {
      showError(error, '加载记忆失败');
    }
  }, [latestFilter, showError]);

  const isReady = state === 'ready';
  // `filter` is not used inside, but has to be listed: loadMemoryData reads it through a ref and
  // keeps its identity when it changes.
  useEffect(() => {
    if (isReady) void loadMemoryData();
  }, [isReady, filter, loadMemoryData]);

  const isReindexing = isReady && reindex !== null;
  const wasReindexing = useRef(false);
  useEffect(() => {
    // Loads on the step from re-indexing to done, not on mount. The ref is updated after the test,
    // as it has to hold the value of the run before.
    if (isReady && wasReindexing.current && !isReindexing) void loadMemoryData();
    wasReindexing.current = isReindexing;
  }, [isReady, isReindexing, loadMemoryData]);

  return { stats, memories, loadMemoryData };
}
