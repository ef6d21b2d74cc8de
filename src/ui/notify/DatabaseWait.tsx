import { useEffect, useState } from 'react';
import { findBridge } from '../../api/bridge';
import { useI18n } from '../../i18n/translate';
import { StateToast } from './toasts';

/** Says why nothing is saved or made while another program has the database. */
export function DatabaseWait() {
  const { t } = useI18n();
  const [isWaiting, setWaiting] = useState(false);
  useEffect(() => findBridge()?.db?.onWaiting?.(setWaiting), []);
  return <StateToast isShown={isWaiting} message={t('windows.databaseWait')} />;
}
