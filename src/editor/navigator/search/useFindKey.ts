/*
 * Turns the find shortcut into a call of the caller's handler, in place of the browser's own
 * search.
 */
import { useEffect, useEffectEvent } from 'react';

/** Hears Ctrl+F and Cmd+F anywhere in the window. */
export function useFindKey(isHeard: boolean, onFind: () => void): void {
  // The listener calls the newest handler this way without being attached anew at each render.
  const find = useEffectEvent(onFind);
  useEffect(() => {
    if (!isHeard) return;
    const hear = (event: KeyboardEvent) => {
      const { key, ctrlKey, metaKey, shiftKey, altKey } = event;
      if (!(ctrlKey || metaKey) || shiftKey || altKey || key.toLowerCase() !== 'f') return;
      event.preventDefault();
      find();
    };
    window.addEventListener('keydown', hear);
    return () => window.removeEventListener('keydown', hear);
  }, [isHeard]);
}
