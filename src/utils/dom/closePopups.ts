import { flushSync } from 'react-dom';
import { findPopup } from './findFocusTrap';

/** Closes menus, each in its own way, so that they have given the keyboard back before something else takes it. */
export function closePopups(): void {
  let last: Element | null = null;
  for (let popup = findPopup(); popup && popup !== last; popup = findPopup()) {
    last = popup;
    const press = new KeyboardEvent('keydown', { key: 'Escape', bubbles: true });
    flushSync(() => last?.dispatchEvent(press));
  }
}
