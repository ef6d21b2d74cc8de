import { useEffect } from 'react';
import { invokeChannel } from '../../../api/bridge';
import type { ProviderId } from '../overview/syncRows';

/** Tells why the last run failed when the calendar's page opens: the overview says only that it did. */
export function useLastFailure(
  calendar: Exclude<ProviderId, 'nutcloud'>,
  attempt: (work: () => Promise<void>) => Promise<unknown>,
): void {
  useEffect(() => {
    void attempt(async () => {
      const { enabled, error } = await invokeChannel(`${calendar}:get-status`);
      if (enabled && error) throw new Error(error);
    });
  }, [calendar, attempt]);
}
