/*
 * While `open` holds, Escape pressed anywhere in the window calls `onClose`, unless an input
 * method is composing.
 */
import { useEffect, useEffectEvent } from 'react';
import { isImeComposing } from '../utils/dom/isImeComposing';

/** Wherever the keyboard is. */
export function useCloseByEscape(open: boolean, onClose: () => void): void {
  // An effect event sees the latest `onClose` without the listener being attached anew.
  const press = useEffectEvent((event: KeyboardEvent) => {
    if (event.key === 'Escape' && !isImeComposing(event)) onClose();
  });
  useEffect(() => {
    if (!open) return;
    window.addEventListener('keydown', press);
    return () => window.removeEventListener('keydown', press);
  }, [open]);
}
