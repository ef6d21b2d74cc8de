import { findLayer } from './findFocusTrap';

/**
 * The first half of a double click can open a dialog with a field for what is typed next. The second half then falls into that
 * dialog, and would take the keyboard from the field, or beside it, and would close it. Where a place in the page has opened,
 * it falls on the same button, which would take the keyboard back.
 */
export function guardDoubleClicks(): void {
  let layer: Element | null = null;
  const pressed = (event: MouseEvent) => {
    const { target, detail } = event;
    const present = target instanceof Element ? findLayer(target) : null;
    if (detail < 2) layer = present;
    else if (present !== layer) {
      event.preventDefault();
      event.stopImmediatePropagation();
    } else if (target instanceof Element && target.closest('button')) event.preventDefault();
  };
  window.addEventListener('mousedown', pressed, true);
}
