import { useState } from 'react';
import { errorMessage } from '../../../../common/errorMessage';
import { useError } from '../../../ui/notify/useError';
import { EarlyAnswer } from '../../../utils/EarlyAnswer';
import { usePolling } from '../usePolling';
import { readSyncBackends, type SyncBackends } from './syncBackends';
import { buildSyncRows, deriveTodoProvider, type ProviderId, type SyncCategoryRow } from './syncRows';
import { toggleSyncRow } from './toggleSyncRow';

const SHOW_AFTER_MS = 500;

const early = new EarlyAnswer<void, SyncBackends>(readSyncBackends);

/** Before the overview is drawn. */
export const askForSyncBackends = () => early.ask();

export function useSyncOverview(onOpenSettings: (provider: ProviderId) => void) {
  const { showError } = useError();
  const [backends, setBackends] = useState<SyncBackends | undefined>(() => early.find());
  const [todoProvider, chooseTodoProvider] = useState<ProviderId | undefined>(
    () => backends && deriveTodoProvider(backends),
  );

  // A failed load leaves the last backends standing, so the rows stay and only an error is shown.
  const loadSyncBackends = async (isInitial: boolean) => {
    try {
      const loaded = await readSyncBackends();
      setBackends(loaded);
      // Only once: later loads would take back what the user has chosen and not yet switched on.
      if (isInitial) chooseTodoProvider((chosen) => chosen ?? deriveTodoProvider(loaded));
    } catch (error) {
      console.error('加载后端状态失败:', error);
      showError(undefined, '加载同步状态失败');
    }
  };
  usePolling(loadSyncBackends);

  const toggle = async (row: SyncCategoryRow) => {
    // A pass can hold up the rest, and the switch shows meanwhile what is done.
    const showing = setTimeout(loadSyncBackends, SHOW_AFTER_MS, false);
    try {
      const outcome = await toggleSyncRow(row);
      // Nothing was switched in this case, so no reload is needed; the finally block still stops
      // the timer.
      if (outcome === 'not-set-up') return onOpenSettings(row.selectedProvider);
      await loadSyncBackends(false);
      if (outcome === 'by-webdav') chooseTodoProvider('nutcloud');
    } catch (error) {
      console.error('切换同步状态失败:', error);
      showError(undefined, `切换同步状态失败：${errorMessage(error)}`);
    } finally {
      clearTimeout(showing);
    }
  };

  const rows = buildSyncRows(backends ?? {}, todoProvider ?? 'nutcloud');
  return { rows, isLoaded: backends !== undefined, chooseTodoProvider, toggle };
}
