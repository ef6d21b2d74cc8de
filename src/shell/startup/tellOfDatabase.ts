import type { DatabaseTrouble } from '../../../common/types/system/database';
import { findBridge } from '../../api/bridge';
import { translate } from '../../i18n/translate';
import { confirmAction } from '../../ui/notify/notify';

/** A damaged database can look like an empty one, and one that was replaced like lost notes. */
export async function tellOfDatabase(): Promise<void> {
  const trouble = await findBridge()?.db?.findTrouble();
  if (!trouble) return;
  await confirmAction({
    title: translate(`database.${trouble.kind}`),
    message: describe(trouble),
    confirmText: translate('database.read'),
    cancelText: '',
  });
  await findBridge()?.db?.forgetTrouble();
}

function describe({ kind, copy }: DatabaseTrouble): string {
  if (kind === 'replaced') return translate('database.replacedText', { path: copy ?? '' });
  const wayOut = copy ? translate('database.soundCopy', { path: copy }) : translate('database.noCopy');
  return `${translate(`database.${kind}Text`)}\n\n${wayOut}`;
}
