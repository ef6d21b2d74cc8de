import { findLayer } from './findFocusTrap';
import { isText } from './leftText';
import { rememberFocus } from './rememberFocus';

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
}
