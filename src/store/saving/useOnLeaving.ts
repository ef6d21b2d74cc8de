import { useEffect, useEffectEvent } from 'react';
import { registerEditorFlush } from './saveBarrier';
import { saveUntilStored } from './saveUntilStored';

/**
 * Saves what is still being typed when its form goes, the window closes or the program quits: a field that goes with the
 * focus in it is not told that it lost it. What `save` throws keeps the window open, or is told, and tried again.
 */
export function useOnLeaving(save: () => unknown): void {
  const leave = useEffectEvent(save);
  useEffect(() => {
    // A sync asks too, while the user goes on typing.
    const stop = registerEditorFlush(({ reason }) => reason === 'close' && leave());
    return () => {
      stop();
      void saveUntilStored(() => leave());
    };
  }, []);
}
