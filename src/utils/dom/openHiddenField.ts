import { translate } from '../../i18n/translate';
import { findFocusTrap } from './findFocusTrap';
import { isImeComposing } from './isImeComposing';
import { borrowFocus } from './rememberFocus';

export interface HiddenField {
  readonly area: HTMLTextAreaElement;
  readonly giveFocusBack: () => void;
}

/** Has the focus while the place is still being made for which the user types. */
export function openHiddenField(text = '', area = document.createElement('textarea')): HiddenField {
  area.setAttribute('aria-label', translate('common.startWriting'));
  if (text !== '') area.value = text;
  // Out of sight, but not `hidden`: that would take no keys.
  Object.assign(area.style, { position: 'fixed', top: '0', width: '1px', height: '1px', opacity: '0' });
  area.addEventListener('keydown', (event) => {
    if (event.key === 'Tab') event.preventDefault(); // It would lead to some button, and the next keys with it.
    if (event.key === 'Escape' && !isImeComposing(event)) giveFocusBack();
  });
  if (!area.isConnected) (findFocusTrap() ?? document.body).append(area);
  const giveFocusBack = borrowFocus(area);
  return { area, giveFocusBack };
}
