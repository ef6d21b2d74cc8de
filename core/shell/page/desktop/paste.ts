import type { DesktopSignal } from './signal';

/**
 * By itself a page is given less than the keys bring, and none of the files that were copied: the desktop presses them for
 * it. Answers the function that asks for this, and that says whether a desktop hears.
 */
export function askForPaste(signal: DesktopSignal): () => boolean {
  let isWanted = false;
  // Frames may reach the signal too, but only the page can say yes.
  addEventListener('zezar-desktop-paste', (event) => {
    event.stopImmediatePropagation();
    if (isWanted) event.preventDefault();
    isWanted = false;
  });
  return () => {
    isWanted = signal({ type: 'paste' });
    return isWanted;
  };
}
