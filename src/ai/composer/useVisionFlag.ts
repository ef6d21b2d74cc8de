import { useEffect, useState } from 'react';
import { findBridge } from '../../api/bridge';

/** Sent to the page by the settings, above which the assistant's panel may stand open. */
export const AI_CONFIG_SAVED = 'zezar:ai-config-saved';

/** Whether the model can read pictures. It is asked again whenever the occasion or the settings change. */
export function useVisionFlag(occasion?: unknown): boolean {
  const [isEnabled, setEnabled] = useState(false);
  useEffect(() => {
    const ask = () => void canReadPictures().then(setEnabled);
    ask();
    window.addEventListener(AI_CONFIG_SAVED, ask);
    return () => window.removeEventListener(AI_CONFIG_SAVED, ask);
  }, [occasion]);
  return isEnabled;
}

export async function canReadPictures(): Promise<boolean> {
  const answer = await findBridge()
    ?.ai?.getConfig()
    .catch(() => undefined);
  return answer?.success === true && String(answer.data?.visionEnabled) === 'true';
}
