import { useEffect, useState } from 'react';
import { findBridge } from '../../api/bridge';

/** Whether the model can read pictures. It is asked again whenever the occasion changes. */
export function useVisionFlag(occasion?: unknown): boolean {
  const [isEnabled, setEnabled] = useState(false);
  useEffect(() => {
    findBridge()
      ?.ai?.getConfig()
      .then(
        (answer) => setEnabled(answer.success && String(answer.data?.visionEnabled) === 'true'),
        () => setEnabled(false),
      );
  }, [occasion]);
  return isEnabled;
}
