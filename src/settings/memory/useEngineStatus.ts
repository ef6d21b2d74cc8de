/*
 * Holds the engine's status for the tab, fed from three sides: an answer asked for ahead of
 * drawing, a read on mount or after an action, and the changes the engine reports. Each replaces
 * the whole status.
 */
import { useCallback, useEffect, useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import type { MemoryEngineStatus } from '../../../common/types/ai/memoryEngine';
import { useError } from '../../ui/notify/useError';
import { EarlyAnswer } from '../../utils/EarlyAnswer';

export interface ShownStatus extends Omit<MemoryEngineStatus, 'state' | 'activeModel'> {
  /** "restart": the core that runs knows no memory. */
  readonly state: MemoryEngineStatus['state'] | 'restart';
}

const UNKNOWN: ShownStatus = {
  state: 'loading',
  error: null,
  models: [],
  reindex: null,
  download: null,
  autoMemory: true,
  lastIndexedAt: null,
};

/**
 * Lives in the module, since it is asked before the hook has mounted.
 */
const early = new EarlyAnswer<void, ShownStatus>(() => appBridge.mem0.status());

/** Before the tab is drawn. */
export const askForEngineStatus = () => early.ask();

/** Follows the memory engine for as long as its tab is open. */
export function useEngineStatus() {
  const { showError } = useError();
  const [status, setStatus] = useState(() => early.find() ?? UNKNOWN);

  const loadMemoryStatus = useCallback(async () => {
    try {
      setStatus(await appBridge.mem0.status());
    } catch (error) {
      // A core without these handlers rejects with this message, which no retry would mend. Other
      // errors are shown and leave the last status standing.
      if (/no handler registered/i.test(errorMessage(error))) setStatus({ ...UNKNOWN, state: 'restart' });
      else showError(error, '读取记忆引擎状态失败');
    }
  }, [showError]);

  // What onStatusChanged returns is handed to React as the cleanup, so it has to end the
  // subscription.
  useEffect(() => {
    void loadMemoryStatus();
    return appBridge.mem0.onStatusChanged(setStatus);
  }, [loadMemoryStatus]);
  return { status, loadMemoryStatus };
}
