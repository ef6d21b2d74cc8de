import { findLayer } from './findFocusTrap';
import { findLeftText, isInSight, isText } from './leftText';
import { giveKeyboard, rememberFocus } from './rememberFocus';

/**
 * A dialog or a menu gives the focus back to what the event names that has brought it there: the button that was pressed, or
 * nothing. In its place they get one that leads on to the text in which the user was writing.
 */
export function returnFocus(): void {
  const entered = (event: FocusEvent) => {
    const { target, relatedTarget } = event;
    const layer = target instanceof Element ? findLayer(target) : null;
    const former = relatedTarget instanceof Element ? relatedTarget : null;
    if (!layer || layer.contains(former)) return;
    const giveBack = rememberFocus(former);
    const place = document.createElement('i');
    place.focus = () => {
      const present = document.activeElement;
      // What was chosen may have opened a field.
      if (!isText(present) || layer.contains(present)) giveBack();
    };
    Object.defineProperty(event, 'relatedTarget', { value: place });
  };
  window.addEventListener('focusin', entered, true);
  new MutationObserver(returnToUse).observe(document, { subtree: true, attributeFilter: ['inert'] });
}

/** A text that was out of use for a while, as in a folded sidebar, had to let the focus go. */
function returnToUse(changes: readonly MutationRecord[]): void {
  const present = document.activeElement ?? document.body;
  const text = findLeftText(present);
  if (!text || text === present || !isInSight(text) || findLayer(text) !== findLayer(present)) return;
  if (changes.some(({ target }) => target.contains(text))) giveKeyboard(text);
}
