import { useEffectEvent, useLayoutEffect, useState } from 'react';
import { pause } from '../time/pause';

/** Whoever has chosen something must soon see that it is on its way. */
const LONGEST_WAIT_MS = 1000;

/**
 * Follows `wanted`, but stays with the former value until what the new one needs is there. What shows it then changes in one
 * step, from one whole picture to the next. `prepare` answers nothing when there is nothing to wait for.
 */
export function useOnceReady<Value>(
  wanted: Value,
  prepare: (wanted: Value) => Promise<unknown> | undefined,
): Value {
  const [shown, setShown] = useState(wanted);
  const startPreparing = useEffectEvent(prepare);
  useLayoutEffect(() => {
    if (wanted === shown) return;
    let isWanted = true;
    const show = () => {
      if (isWanted) setShown(() => wanted);
    };
    const preparation = startPreparing(wanted);
    // What fails to load is told of in its own place.
    if (preparation) void Promise.race([preparation, pause(LONGEST_WAIT_MS)]).then(show, show);
    else show();
    return () => {
      isWanted = false;
    };
  }, [wanted, shown]);
  return shown;
}
