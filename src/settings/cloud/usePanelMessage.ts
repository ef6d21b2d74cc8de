import { useMemo, useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import type { PanelMessage } from './PanelAlert';

/** The one alert of a page. Its functions stay the same. */
export function usePanelMessage() {
  const [message, setMessage] = useState<PanelMessage>();
  const actions = useMemo(
    () => ({
      tell: (type: PanelMessage['type'], text: string) => setMessage({ type, text }),
      clear: () => setMessage(undefined),
      /** Runs the work, and tells and answers its failure in place of throwing it. */
      async attempt(work: () => Promise<unknown>): Promise<string | undefined> {
        try {
          await work();
          return undefined;
        } catch (error) {
          const text = errorMessage(error);
          // A new message scrolls into sight, which a poll that keeps failing must not do each time.
          setMessage((last) => (last?.text === text ? last : { type: 'error', text }));
          return text;
        }
      },
    }),
    [],
  );
  return { message, ...actions };
}
