import { useEffect } from 'react';

/** With nothing left to undo in a field, the browser would undo the last edit elsewhere on the page, unseen. */
export function useUndoInPlace(): void {
  useEffect(() => {
    const keepInField = (event: InputEvent) => {
      if (!/^history(?:Undo|Redo)$/.test(event.inputType) || event.target === document.activeElement) return;
      event.preventDefault();
      event.stopImmediatePropagation();
    };
    document.addEventListener('beforeinput', keepInField, { capture: true });
    return () => document.removeEventListener('beforeinput', keepInField, { capture: true });
  }, []);
}
