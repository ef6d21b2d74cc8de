import { useEffect, useState } from 'react';
import { findBridge } from '../../api/bridge';

/** Whether windows can stay on top of others on this system. */
export const canPin = (): boolean => document.documentElement.dataset.pin !== 'none';

/** Whether the window stays on top of the others, also when something else changed that, and how to switch it. */
export function usePinned(isPinnedAtFirst = false): readonly [boolean, () => void] {
  const [isPinned, setPinned] = useState(isPinnedAtFirst);

  useEffect(() => {
    const bridge = findBridge()?.window;
    let isAnswerWanted = true;
    const unsubscribe = bridge?.onAlwaysOnTopChanged((isOnTop) => {
      isAnswerWanted = false; // The event tells something newer.
      setPinned(isOnTop);
    });
    bridge?.isAlwaysOnTop().then(
      (isOnTop) => isAnswerWanted && setPinned(isOnTop),
      () => {}, // The button then shows the usual state.
    );
    return () => {
      isAnswerWanted = false;
      unsubscribe?.();
    };
  }, []);

  const toggle = () => {
    findBridge()
      ?.window?.toggleAlwaysOnTop()
      .then(setPinned, (error) => console.error(error));
  };
  return [isPinned, toggle];
}
