/*
 * Tells the Enter that sends from the one with Shift, and from the one that belongs to an input
 * method's composition.
 */
import type { KeyboardEvent } from 'react';
import { isImeComposing } from '../../utils/dom/isImeComposing';

export function isSendKey(event: KeyboardEvent): boolean {
  return event.key === 'Enter' && !event.shiftKey && !isImeComposing(event);
}
