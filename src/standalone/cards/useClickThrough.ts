/*
 * Turns pointer reports from the bridge into a wish to take the mouse or let it through. Each
 * report is converted to a place in the page, and the element found there decides: the page
 * answers at once, an iframe is asked and answers later through `setFrameInteractive`. One
 * `MouseCapture` gathers both answers and sends only changes.
 */
import { type RefObject, useEffect, useState } from 'react';
import type { DesktopPointer } from '../../../common/types/widgets/desktopCard';
import type { WidgetFrameHandle } from '../../widgets/frame/frameTypes';
import { MouseCapture } from './MouseCapture';
import { toPagePoint } from './systemFrame';

/**
 * Tested with `closest`, so an icon inside a button counts as the button.
 */
const TAKES_MOUSE = [
  '[data-desktop-handle], .MuiModal-root, .MuiPopper-root',
  'button, a[href], input, textarea, select, label, [contenteditable="true"]',
  '[role="button"], [role="checkbox"], [role="switch"], [role="slider"]',
].join();

/** Follows the pointer as the core tells it, and asks for the mouse where the card has something to click. */
export function useClickThrough(isInForce: boolean, frame?: RefObject<WidgetFrameHandle | null>) {
  // Kept in state so that one instance, with its memory of the last wish, outlasts all renders.
  const [capture] = useState(
    () => new MouseCapture((wish) => appBridge.widgets.setDesktopMouseCapture(wish)),
  );
  const [isPointerInside, setPointerInside] = useState(false);

  useEffect(() => {
    if (!isInForce) return;
    const follow = (pointer: DesktopPointer) => {
      setPointerInside(pointer.inside);
      if (!pointer.inside) return capture.leave();
      const { x, y } = toPagePoint(pointer);
      const element = document.elementFromPoint(x, y);
      if (element instanceof HTMLIFrameElement) {
        capture.overFrame(() => frame?.current?.probePointer(x, y));
        // Beside the page there is only the title bar, by which the user moves the card.
      } else capture.overPage(!element || element.closest(TAKES_MOUSE) !== null);
    };
    const stopFollowing = appBridge.widgets.onDesktopPointer(follow);
    const listening = new AbortController();
    // The capture phase hears presses that an element stops from bubbling, as the drag handle
    // does. The signal removes all three listeners in one call.
    const options = { capture: true, signal: listening.signal };
    window.addEventListener('pointerdown', capture.press, options);
    window.addEventListener('pointerup', capture.release, options);
    window.addEventListener('pointercancel', capture.release, options);
    return () => {
      stopFollowing();
      listening.abort();
      // Resets the memory and the pointer state, as no further report will come to do so.
      follow({ inside: false });
    };
  }, [isInForce, capture, frame]);

  const setFrameInteractive = (isInteractive: boolean) => {
    // An answer may arrive after click-through has ended, and must not ask for the mouse then.
    if (isInForce) capture.frameAnswered(isInteractive);
  };
  return { isPointerInside, setFrameInteractive };
}
