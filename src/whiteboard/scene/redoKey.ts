/*
 * Replaces a plain Ctrl+Y by a synthetic Ctrl+Shift+Z keydown on the same target, except on a Mac,
 * while typing, or once another handler has prevented the event.
 */
import type { KeyboardEvent } from 'react';
import { isMac } from '../../store/main/isMac';
import { isTyping } from '../../utils/dom/isTyping';

/** Ctrl+Y, which the component knows only on Windows. Texts redo by it themselves. */
export function redoByY(event: KeyboardEvent): void {
  const { target, key, ctrlKey, shiftKey, altKey, metaKey } = event;
  const isRedo = key.toLowerCase() === 'y' && ctrlKey && !shiftKey && !altKey && !metaKey;
  if (!isRedo || isMac || event.isDefaultPrevented()) return;
  if (isTyping(target)) return;
  event.preventDefault();
  event.stopPropagation();
  // Its key is Z, so this handler lets it pass when it bubbles up here.
  const redo = { key: 'Z', code: 'KeyZ', ctrlKey: true, shiftKey: true, bubbles: true, cancelable: true };
  target.dispatchEvent(new window.KeyboardEvent('keydown', redo));
}
