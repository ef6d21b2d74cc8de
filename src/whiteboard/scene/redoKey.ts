import type { KeyboardEvent } from 'react';
import { isMac } from '../../store/main/isMac';

/** Ctrl+Y, which the component knows only on Windows. Texts redo by it themselves. */
export function redoByY(event: KeyboardEvent): void {
  const { target, key, ctrlKey, shiftKey, altKey, metaKey } = event;
  const isRedo = key.toLowerCase() === 'y' && ctrlKey && !shiftKey && !altKey && !metaKey;
  if (!isRedo || isMac || event.isDefaultPrevented()) return;
  if (target instanceof Element && target.matches(':read-write')) return;
  event.preventDefault();
  event.stopPropagation();
  const redo = { key: 'Z', code: 'KeyZ', ctrlKey: true, shiftKey: true, bubbles: true, cancelable: true };
  target.dispatchEvent(new window.KeyboardEvent('keydown', redo));
}
