import { useEffect } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import { findBridge } from '../../api/bridge';
import { translate } from '../../i18n/translate';
import { longWork, nameWorks, showEnding } from '../../store/longWork';
import { joinEndings } from '../../utils/joinEndings';

/** Keeps the page informed of work that takes a while, and shows endings that belong to no view any more. */
export function LongWorkNotices() {
  useEffect(() => {
    const core = findBridge()?.longWork;
    if (!core) return;
    core
      .follow()
      .then(({ unfinished, ...state }) => {
        longWork.setState(state);
        if (unfinished.length === 0) return;
        const message = translate('longWork.unfinished', { works: nameWorks(unfinished) });
        showEnding({ severity: 'warning', message });
      })
      .catch((error) => console.warn('[longWork]', errorMessage(error)));
    return joinEndings(
      core.onChanged((state) => longWork.setState(state)),
      core.onEnded(showEnding),
    );
  }, []);
  return null;
}
