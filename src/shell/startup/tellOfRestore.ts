/*
 * Shows the report of a finished restore once, as a dialog with a single button, and then has the
 * core forget it. A failed restore leads with its error, and the details follow if the report has
 * any.
 */
import type { RestoredBackup } from '../../../common/types/files/backup';
import { findBridge } from '../../api/bridge';
import { translate } from '../../i18n/translate';
import { confirmAction } from '../../ui/notify/notify';

/** The program has restarted for a backup: how that went stands there until it has been read. */
export async function tellOfRestore(): Promise<void> {
  const report = await findBridge()?.backup?.getRestoreReport();
  if (!report) return;
  // Without a bridge or a configuration this counts as off, which only drops the paragraph about
  // synchronisation.
  const syncs = (await findBridge()?.sync?.getConfig())?.enabled ?? false;
  await confirmAction({
    title: translate(report.success ? 'restore.done' : 'restore.failed'),
    message: [
      ...(report.success ? [] : [report.error]),
      ...(report.data ? describe(report.data, syncs) : []),
    ].join('\n\n'),
    confirmText: translate('restore.read'),
    cancelText: '',
  });
  // Comes after the dialog has been answered, so a window closed earlier leaves the report in
  // place.
  await findBridge()?.backup?.forgetRestoreReport();
}

/**
 * With synchronisation on and one service switched off this gives four paragraphs; with neither,
 * only the one about the safety copy.
 */
function describe({ safetyCopy, switchedOff }: RestoredBackup, syncs: boolean): readonly string[] {
  const services = switchedOff
    .map(({ name, address }) => `• ${translate(`restore.${name}`)}${address ? `\n  ${address}` : ''}`)
    .join('\n');
  return [
    ...(syncs ? [translate('restore.syncs')] : []),
    ...(services ? [`${translate('restore.switchedOff')}\n${services}`, translate('restore.switchOn')] : []),
    translate('restore.safetyCopy', { path: safetyCopy }),
  ];
}
