import type { DatabaseTrouble } from '../../../common/types/system/database';
import { findBridge } from '../../api/bridge';
import { translate } from '../../i18n/translate';
import { usePrefsStore } from '../../store/usePrefsStore';
import { confirmAction } from '../../ui/notify/notify';

/** Of a long list, the first tell enough. */
const MAX_NAMED = 20;

/** A damaged database can look like an empty one, and one that was replaced like lost notes. */
export async function tellOfDatabase(): Promise<void> {
  const trouble = await findBridge()?.db?.findTrouble();
  if (!trouble) return;
  await tourIsOver();
  await confirmAction({
    title: translate(`database.${trouble.kind}`),
    message: describe(trouble),
    confirmText: translate('database.read'),
    cancelText: '',
  });
  await findBridge()?.db?.forgetTrouble();
}

/** The tour of a first start would lie over the question. */
function tourIsOver(): Promise<void> {
  return new Promise((resolve) => {
    if (usePrefsStore.getState().onboardingSeen) return resolve();
    const stop = usePrefsStore.subscribe(({ onboardingSeen }) => {
      if (!onboardingSeen) return;
      stop();
      resolve();
    });
  });
}

function describe(trouble: DatabaseTrouble): string {
  if (trouble.kind === 'leftBehind') {
    const { places } = trouble;
    const more = places.length > MAX_NAMED ? ['…'] : [];
    const named = [...places.slice(0, MAX_NAMED), ...more].join('\n');
    return translate('database.leftBehindText', { count: places.length, places: named });
  }
  const { kind, copy } = trouble;
  if (kind === 'replaced') return translate('database.replacedText', { path: copy ?? '' });
  const wayOut = copy ? translate('database.soundCopy', { path: copy }) : translate('database.noCopy');
  return `${translate(`database.${kind}Text`)}\n\n${wayOut}`;
}
