import { translate } from '../../i18n/translate';
import { notifyInfo } from '../../ui/notify/notify';
import { openView } from '../views';

/** For what is asked from outside the window, where nobody knows which screens there are. Answers whether it is open. */
export function openAskedView(viewId: string): boolean {
  const isOpen = openView(viewId);
  if (!isOpen) notifyInfo(translate('windows.notThereYet'));
  return isOpen;
}
