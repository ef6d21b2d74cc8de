import type { RestoredBackup } from '../../../common/types/files/backup';
import { findBridge } from '../../api/bridge';
import { translate } from '../../i18n/translate';
import { confirmAction } from '../../ui/notify/notify';

/** The program has restarted for a backup: how that went stands there until it has been read. */
export async function tellOfRestore(): Promise<void> {
  const report = await findBridge()?.backup?.getRestoreReport();
  if (!report) return;
  const sync = await findBridge()?.sync?.getConfig();
  await confirmAction({
    title: translate(report.success ? 'restore.done' : 'restore.failed'),
    message: report.success ? report.data && describe(report.data, sync?.enabled) : report.error,
    confirmText: translate('restore.read'),
    cancelText: '',
  });
  await findBridge()?.backup?.forgetRestoreReport();
}

function describe({ safetyCopy, switchedOff }: RestoredBackup, isSyncOn = false): string {
  const kept = translate('restore.safetyCopy', { path: safetyCopy });
  const copy = isSyncOn ? `${translate('restore.sync')}\n\n${kept}` : kept;
  if (switchedOff.length === 0) return copy;
  const services = switchedOff
    .map(({ name, address }) => `• ${translate(`restore.${name}`)}${address ? `\n  ${address}` : ''}`)
    .join('\n');
  return `${translate('restore.switchedOff')}\n${services}\n\n${translate('restore.switchOn')}\n\n${copy}`;
}
