/*
 * Keeps the list of backup targets in step with the core and offers the actions on it. Polling,
 * saving, removing and running all end in the same state, which is replaced whole by what the core
 * answers.
 */
import { useState } from 'react';
import type { CloudBackupInput, CloudBackups } from '../../../../common/types/files/backup';
import type { ResultEnvelope } from '../../../../common/types/result';
import { runLongWork, useIsRunning } from '../../../store/longWork';
import { usePanelMessage } from '../usePanelMessage';
import { usePolling } from '../usePolling';

/** The backup targets as the core last told them. It is asked again and again, since the daily run starts by itself. */
export function useCloudBackups() {
  const { message: notice, tell, clear, attempt } = usePanelMessage();
  const [{ targets, busy }, setBackups] = useState<CloudBackups>({ targets: [], busy: false });

  // Throws on failure so that the surrounding attempt deals with it. A success without data leaves
  // the list as it is.
  const show = (answer: ResultEnvelope<CloudBackups>) => {
    if (!answer.success) throw new Error(answer.error);
    if (answer.data) setBackups(answer.data);
  };
  const load = () => attempt(async () => show(await appBridge.backup.cloudConfig()));
  usePolling(load);

  // The rest tuple passes on exactly what was given: run() calls runCloud() with no argument at
  // all, run(['a']) with one list.
  const run = async (...only: [ids?: readonly string[]]) => {
    clear();
    await runLongWork('cloudBackup', async () => {
      const answer = await appBridge.backup.runCloud(...only);
      if (answer.success) return { severity: 'success', message: '备份已完成，每个网盘各保留一份。' };
      return { severity: 'warning', message: answer.error };
    });
    // Reloads after a failed run too, since some targets may have been reached.
    await load();
  };

  const remove = (id: string) =>
    attempt(async () => {
      const answer = await appBridge.backup.removeCloud(id);
      if (answer.success) await load();
      else tell('error', answer.error);
    });

  /** Answers whether the core has taken it. */
  const save = async (target: CloudBackupInput) => {
    // Turns true only once show has not thrown, so a refused save answers false and keeps the
    // dialog open.
    let isSaved = false;
    await attempt(async () => {
      show(await appBridge.backup.saveCloud(target));
      isSaved = true;
    });
    return isSaved;
  };

  const isRunning = useIsRunning('cloudBackup');
  return {
    targets,
    busy: busy || isRunning,
    notice,
    clear,
    save,
    run,
    remove,
  };
}
