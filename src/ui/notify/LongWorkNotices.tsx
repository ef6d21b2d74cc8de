import { useEffect } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import { findBridge } from '../../api/bridge';
import { longWork, showEnding } from '../../store/longWork';
import { joinEndings } from '../../utils/joinEndings';

/** Keeps the page informed of work that takes a while, and shows endings that belong to no view any more. */
export function LongWorkNotices() {
  useEffect(() => {
    const core = findBridge()?.longWork;
    if (!core) return;
    core
      .follow()
      .then((state) => longWork.setState(state))
      .catch((error) => console.warn('[longWork]', errorMessage(error)));
    return joinEndings(
      core.onChanged((state) => longWork.setState(state)),
      core.onEnded(showEnding),
    );
  }, []);
  return null;
}
