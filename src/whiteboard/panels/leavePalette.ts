import type { DrawingApi } from '../scene/componentScene';
import { focusCanvas, PARTS } from './componentParts';

/** One choice is all that it is for, unless it only shows more of them. A palette of colours has their shades, too, and stays. */
const CHOICE = `${PARTS.popUp} .picker:not(:has(.picker-collapsible:hover))`;
const HELD_KEYS = /^(?:Alt|Control|Meta|Shift)$/;

/** For who has chosen something with the pointer: the next key is for the board, or for the text that is open there. */
export function leavePalette(container: HTMLElement): void {
  const press = new KeyboardEvent('keydown', { key: 'Escape', bubbles: true });
  container.querySelector(CHOICE)?.dispatchEvent(press);
  // A palette that hears of it takes the keyboard back.
  const hide = (event: FocusEvent) => event.stopPropagation();
  window.addEventListener('focusin', hide, true);
  focusCanvas(container);
  window.removeEventListener('focusin', hide, true);
}

/** A palette that was left so closes with the next key, and Escape does nothing but that. Answers how to end it. */
export function closePalettes(container: HTMLElement, api: DrawingApi): () => void {
  const hear = (event: KeyboardEvent) => {
    const { key, target } = event;
    const palette = container.querySelector(PARTS.popUp);
    if (!palette || !(target instanceof Element) || !container.contains(target) || HELD_KEYS.test(key))
      return;
    const isInside = palette.contains(target);
    if (!isInside) api.updateScene({ appState: { openPopup: null } });
    // The component would open a text on the shape instead of pressing the button.
    const isPress = isInside && key === 'Enter' && target.matches('button');
    if (isPress || (key === 'Escape' && !isInside)) event.stopPropagation();
  };
  // Before the palette itself hears of Escape.
  window.addEventListener('keydown', hear, true);
  return () => window.removeEventListener('keydown', hear, true);
}
